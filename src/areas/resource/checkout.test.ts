import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ResourceOrder } from '@/areas/order/resourceOrderService'
import { getStorage, setStorage } from '@/platform/storage'
import { fakeService } from '@/testing'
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
const order = { paytype: 6, channel: 'alipaygs', items: [entry(1)] } as ResourceOrder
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

  // Meanwhile another one comes into the cart, and the same placement for other days.
  const later = { ...entry(1), reserve: '2026/05/01~2026/05/02' }
  fakeService({
    [BUILD]: () => {
      useResSrv().setEntries([entry(1), entry(2), entry(3), later])
      return { code: 0 }
    },
  })
  await orderCheckout(order)
  expect(cart()).toEqual([2, 3, 1])
  expect(useResSrv().cart).toBe(3)
  expect(getStorage('dzPay')).toBeUndefined()

  // Without word of what was left out, nothing is taken away.
  setStorage('dzPay', { list: [entry(2)], price: '' })
  await orderCheckout(order)
  expect(cart()).toEqual([1, 2, 3, 1])
})
