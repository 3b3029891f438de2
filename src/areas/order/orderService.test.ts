import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/testing'
import * as service from './orderService'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
const { showText } = await import('@/platform/notice')

beforeEach(() => void vi.clearAllMocks())

const lost = () => {
  throw new TypeError('Failed to fetch')
}
const way = { paytype: 6, channel: 'alipaygs', payable: 5 }
const edit = () => service.editAddress({ id: 1, address: {} as never })
const pay = () => service.doContinuePay({ ...way, orderid: 1 })
const coins = () => service.buildOrder({ ...way, remark: '', goodsid: 0, nsize: 1 })
const remove = () => service.doDelete({ s: '1;2;0;' })
const read = () => service.myOrder({ id: 1, issegs: 0 })

const refusal = { code: 7, msg: '已发货' }
const silent = { code: 7, msg: '' }
test.each<[string, () => Promise<unknown>, object, unknown, string?]>([
  ['/user/order/editaddress', edit, { code: 0 }, true, '订单配送地址编辑成功!'],
  ['/user/order/editaddress', edit, refusal, false, '已发货'],
  ['/user/order/editaddress', edit, silent, false, '网络抖了一下,请重试.'],
  ['/user/order/editaddress', edit, lost, false, '网络抖了一下,请重试.'],
  ['/paycenter/conpay', pay, lost, false, '网络发送抖动,请重试.'],
  ['/payment/build', coins, refusal, refusal],
  ['/payment/build', coins, lost, null],
  ['/user/order/delete', remove, refusal, false, '已发货'],
  ['/user/order/myorder', read, refusal, false],
])('%s, %o: the response %o gives %o and shows "%s"', async (path, send, answer, result, said) => {
  fakeService({ [path]: answer })
  expect(await send()).toEqual(result)
  expect(vi.mocked(showText).mock.calls.map(([text]) => text)).toEqual(said ? [said] : [])
})
