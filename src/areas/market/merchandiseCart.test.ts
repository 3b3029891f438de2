/*
 * Drives the cart through its public methods while a fake service supplies the replies. One part
 * renews entries with current prices and collects the reasons why they can't be ordered. The other
 * notes an order, changes the cart, and then lets the cart look up whether that order was paid.
 * Each test activates a new Pinia before it touches the cart.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setToken, timeStamp } from '@/libs/core'
import { fakeService, type Sent } from '@/testing'
import type { CartEntry } from './merchandise'
import { merchandiseCart } from './merchandiseCart'

/**
 * The cast allows entries with only the fields used here. `spuid` may be missing, as in entries
 * stored by older versions of the app.
 */
const entry = (skuid: number, nums: number, spuid?: number, remark = '') =>
  ({
    args: { price: 2, nums, remark },
    sku: { skuid, spuid, title: `手幅${skuid}` },
  }) as CartEntry

test('entries get their current price, or the reason why they are unavailable', async () => {
  setActivePinia(createPinia())
  const skus = [
    { id: 1, price: 3, minbuys: 5 },
    { id: 2, price: 0, minbuys: 0 },
  ]
  fakeService({ '/market/custom/dosku': { code: 0, skus } })
  // In turn: exactly the minimum of 5, one piece too few, a price still to be agreed, a variant
  // missing from the reply, and an entry without a product id.
  const entries = [entry(1, 5, 7), entry(1, 4, 7), entry(2, 1, 7), entry(3, 1, 7), entry(4, 1)]
  const found = (await merchandiseCart.renew(entries))!
  // Only variant 1 has a new price to take over. The others keep their stored 2 yuan.
  expect(found.map(({ args }) => args.price)).toEqual([3, 3, 2, 2, 2])
  expect(merchandiseCart.obstaclesOf(found)).toEqual([
    '「手幅1」购买数量不能低于最低购买量哟.',
    '「手幅2」待协商价格物品不允许添加购物车哟.',
    '「手幅3」已下架',
  ])

  fakeService({ '/market/custom/dosku': { code: 1, msg: '服务器忙' } })
  // When the request fails, the entry renewed before stays available, while the one never checked
  // carries the service's message.
  const [available, unchecked] = (await merchandiseCart.renew([found[0]!, entry(1, 5, 7)]))!
  expect([available!.obstacle, unchecked!.obstacle]).toEqual([undefined, { text: '服务器忙' }])

  fakeService({ '/market/custom/dosku': { code: 0, skus } })
  // The entry itself stays available, so that the user can shorten its remark.
  const [wordy] = (await merchandiseCart.renew([entry(1, 5, 7, '字'.repeat(5001))]))!
  expect(wordy!.obstacle).toBeUndefined()
  // 5001 characters are one too many. The remark is only reported when the obstacles are
  // collected.
  expect(merchandiseCart.obstaclesOf([wordy!])).toEqual(['「手幅1」的备注不能超过5000字'])
})

test.each([
  ['', '7'],
  [' whose response was lost', undefined],
])(
  'an entry leaves the cart when its order%s is paid, also if others were ordered in between',
  async (_, ordersn) => {
    setActivePinia(createPinia())
    setToken('a token')
    const [first, second] = [entry(1, 5), entry(2, 5)]
    merchandiseCart.setEntries([first, second])
    // In the second case no order number is known, so the order has to be recognised by other
    // means.
    merchandiseCart.noteOrder([first], ordersn)
    // The remark is edited after the order was noted. The entry must still be removed later,
    // although it no longer equals the ordered one.
    merchandiseCart.keepOthers([entry(1, 5, undefined, '加急')])
    merchandiseCart.removeOrdered([second])
    expect(merchandiseCart.entries()).toMatchObject([{ args: { remark: '加急' } }])
    const items = [{ itemid: 1 }]
    const order = { ordersn: '7', status: 1, channel: 'alipaygs', stime: timeStamp() - 50, items }
    // Order 6 has the same items but status -1, and its details can't be loaded. Only order 7 can
    // settle the entry.
    fakeService({
      '/user/order': { code: 0, list: [order, { ...order, ordersn: '6', status: -1 }] },
      '/user/order/detail': ({ body }: Sent) => (body.s === '7' ? { code: 0, order } : { code: 1 }),
    })
    await merchandiseCart.removePaid()
    expect(merchandiseCart.entries()).toEqual([])
  },
)

test('the cart stops looking for an order that never reached the service', async () => {
  // Only the date is faked, so promises and timers still run normally.
  vi.useFakeTimers({ toFake: ['Date'] })
  setActivePinia(createPinia())
  setToken('a token')
  merchandiseCart.setEntries([entry(1, 5)])
  merchandiseCart.noteOrder([entry(1, 5)])
  const sent = fakeService({ '/user/order': { code: 0, list: [] } })
  // Expected number of requests after each call, with 100 seconds in between: the second call
  // still asks, the third sends nothing.
  for (const lookups of [1, 2, 2]) {
    await merchandiseCart.removePaid()
    expect(sent).toHaveLength(lookups)
    vi.setSystemTime(Date.now() + 100_000)
  }
  // Giving up the search leaves the entry in the cart, because no payment was found.
  expect(merchandiseCart.entries()).toEqual([entry(1, 5)])
})
