import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ResourceOrder } from '@/areas/order/resourceOrderService'
import { getStorage, setStorage } from '@/platform/storage'
import { fakeService, later } from '@/testing'
import { cartAmount, checkOut, orderCheckout } from './checkout'
import { useResSrv, type ResourceCartEntry } from './resSrv'

vi.mock('@/platform/pages', () => ({ replacePage: vi.fn() }))

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
})

const entry = (id: number, price: unknown = 1, days: unknown = 1, nums: unknown = 1) =>
  ({ id, price, days, nums }) as ResourceCartEntry

test.each([
  [[entry(1, 100, 3, 2), entry(2, 50.5)], '650.50'],
  [[entry(1, '10', '2', '3'), entry(2, 5)], '65.00'],
  [[entry(1, 0.07, 3), entry(2, 0.1), entry(3, 0.2)], '0.51'],
  [[], '0.00'],
])('entries cost %#: %s', (entries, total) => {
  expect(cartAmount(entries)).toBe(total)
})

const BUILD = '/resource/order/build'
const order = { paytype: 6, channel: 'alipaygs', items: [] as ResourceCartEntry[] } as ResourceOrder
const cart = () =>
  useResSrv()
    .getEntries()
    .map(({ id }) => id)

test('entries leave the cart when their order exists, and only then', async () => {
  useResSrv().setEntries([entry(1), entry(2)])
  fakeService({ [BUILD]: { code: 1, msg: '已被预订' } })
  checkOut([entry(1)], [entry(2)])
  expect(await orderCheckout(order)).toMatchObject({ msg: '已被预订' })
  expect(cart()).toEqual([1, 2])

  fakeService({ [BUILD]: { code: 0 } })
  await orderCheckout(order)
  expect(cart()).toEqual([2])
  expect(useResSrv().cart).toBe(1)
  expect(getStorage('dzPay')).toBeUndefined()

  // Without word of what was left out, nothing is taken away.
  setStorage('dzPay', { list: [entry(2)] })
  await orderCheckout(order)
  expect(cart()).toEqual([2])
})

test('a second order waits for the first one', async () => {
  const first = later()
  const sent = fakeService({ [BUILD]: first.reply })
  const orders = [orderCheckout(order), orderCheckout(order)]
  expect(await orders[1]).toMatchObject({ msg: '订单提交中...' })
  first.answer({ code: 0 })
  expect(await orders[0]).toMatchObject({ code: 0 })
  expect(sent).toHaveLength(1)
})
