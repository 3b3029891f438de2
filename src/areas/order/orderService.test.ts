import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/testing'
import { getStorage } from '@/platform/storage'
import * as service from './orderService'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
const { showText } = await import('@/platform/notice')
vi.mock('@/platform/pages', async (original) => ({
  ...(await original<typeof import('@/platform/pages')>()),
  replacePage: vi.fn(),
  openPage: vi.fn(),
}))
const { openPage } = await import('@/platform/pages')

beforeEach(() => void vi.clearAllMocks())

const lost = () => {
  throw new TypeError('Failed to fetch')
}
const way = { paytype: 6, channel: 'alipaygs' }
const edit = () => service.editAddress({ id: 1, address: {} as never })
const withdraw = () => service.walletDeposit({ amount: 5, remark: '自主提现申请', vcardid: 0 })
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
  ['/skill/wallet/deposit', withdraw, silent, false, '网络抖动了一下,请重试.'],
  ['/skill/wallet/deposit', withdraw, lost, false],
  ['/paycenter/conpay', pay, lost, false, '网络发送抖动,请重试.'],
  ['/payment/build', coins, refusal, refusal],
  ['/payment/build', coins, lost, null],
  ['/user/order/delete', remove, refusal, false],
  ['/user/order/myorder', read, refusal, false],
])('%s, %o: %o gives %o and says "%s"', async (path, send, answer, result, said) => {
  fakeService({ [path]: answer })
  expect(await send()).toEqual(result)
  expect(vi.mocked(showText).mock.calls.map(([text]) => text)).toEqual(said ? [said] : [])
})

const item = { userid: 9, id: 4, idstr: 'x/1', title: '海报', ads: '/a.png', price: 80, amount: 0 }
test.each([
  [1, item, '预付款￥80', '/pages/skill/detail_task?idstr=x%2F1'],
  [1, { ...item, amount: '12.5' }, '预付款￥12.5', '/pages/skill/detail_task?idstr=x%2F1'],
  [2, { userid: 9, id: 4, title: '海报', ads: '/a.png' }, '', ''],
  [3, item, '价格￥0', '/pages/market/detail?idstr=x%2F1'],
])('a chat of kind %i hands over its goods', async (reftype, about, price, link) => {
  fakeService({ '/skill/webim/touser': lost })
  await service.go2Chat(reftype, about)
  expect(getStorage('dzChat')).toEqual({
    userid: 9,
    touser: null,
    reftype,
    refid: 4,
    goods: { title: '海报', ads: '/a.png', price, link, reftype },
  })
  expect(openPage).toHaveBeenCalledWith('/pages/chat/detail')
})

test('a chat with somebody known asks for nobody, and one about nothing has no goods', async () => {
  const sent = fakeService({})
  await service.go2Chat(0, item, { nick: '栗子' })
  expect(sent).toEqual([])
  expect(getStorage('dzChat')).toEqual({
    userid: 9,
    touser: { nick: '栗子' },
    reftype: 0,
    refid: 4,
  })
})
