import { expect, test } from 'vitest'
import { fakeService } from '@/testing'
import { buildOrder, getByIds, loadPrices, type ResourceOrder } from './resourceOrderService'

const lost = () => {
  throw new TypeError('Failed to fetch')
}
const prices = () => loadPrices({ resourceids: '12,40' })
const records = () => getByIds([3, 8])
const build = () => buildOrder({ items: [] } as unknown as ResourceOrder)
const refusal = { code: 7, msg: '已下架' }

test.each<[string, () => Promise<unknown>, object, unknown]>([
  ['/resource/order/prices', prices, { code: 0, prices: { 12: 5, 40: -1 } }, { 12: 5, 40: -1 }],
  ['/resource/order/prices', prices, refusal, null],
  [
    '/resource/getitemsbyids',
    records,
    { code: 0, maper: { 3: { unit: '天' } } },
    { 3: { unit: '天' } },
  ],
  ['/resource/getitemsbyids', records, lost, {}],
  ['/resource/order/build', build, refusal, refusal],
  ['/resource/order/build', build, lost, null],
])('%s, %o: the response %o gives %o', async (path, send, answer, result) => {
  const sent = fakeService({ [path]: answer })
  expect(await send()).toEqual(result)
  if (send === records) expect(sent[0]!.body.ids).toBe('3,8')
})
