import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import type { ResourceOrder } from '@/areas/order/resourceOrderService'
import { Storage } from '@/libs/config'
import { takeStorage } from '@/platform/storage'
import { fakeService } from '@/testing'
import { orderCheckout, resourceCart } from './checkout'
import { useResSrv } from './resSrv'
import type { ResourceCartEntry } from './resourceRecord'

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
])('total of the entries, case %#: %s', (entries, total) => {
  expect(resourceCart.sumOf(entries)).toBe(total)
})

test('a placement without a calendar cannot be ordered, and does not block the others', async () => {
  const days = [
    { symd: '20990501', istoday: 1 },
    { symd: '20990502', isreserve: 2 },
  ]
  const calendar = { code: 0, data: [{ list: days }] }
  const wanted = [
    { ...entry(1), title: '大屏', reserve: '2099/05/02~2099/05/03' },
    { ...entry(2), title: '公交', reserve: '2099/05/03~2099/05/03' },
  ]
  const find = async (price: number, busy: number[], entries = wanted) => {
    fakeService({
      '/resource/order/prices': { code: 0, prices: { 1: price, 2: 5 } },
      '/resource/reserve': ({ body }) =>
        busy.includes(Number(body.resourceid)) ? { code: 1, msg: '服务器忙' } : calendar,
    })
    return (await resourceCart.renew(entries))!
  }
  const { obstaclesOf } = resourceCart
  expect(obstaclesOf(await find(9, [1]))).toEqual(['「大屏」暂时无法确认档期'])
  expect(obstaclesOf(await find(-1, [1]))).toEqual(['「大屏」已下架'])
  const checked = await find(9, [])
  expect(obstaclesOf(checked)).toEqual(['「大屏」投放时间已被预订'])
  expect(await find(9, [1, 2], checked)).toEqual(checked)
  // The page that takes a transfer gets the entries from the storage.
  resourceCart.handOver(checked)
  const { list } = takeStorage(Storage.onPay)!
  expect(await find(9, [1, 2], list)).toEqual(checked)
})

test('a remark that is too long for an order is an obstacle', () => {
  const wordy = { ...entry(1), title: '大屏', remark: '长'.repeat(5001) }
  expect(resourceCart.obstaclesOf([wordy])).toEqual(['「大屏」的备注不能超过5000字'])
})

const BUILD = '/resource/order/build'
const order = { paytype: 6, channel: 'alipaygs', items: [entry(1)] } as ResourceOrder
const cart = () => resourceCart.entries().map(({ id }) => id)

test('entries leave the cart only after their order has been created', async () => {
  resourceCart.setEntries([entry(1), entry(2)])
  fakeService({ [BUILD]: { code: 1, msg: '已被预订' } })
  resourceCart.keepOthers([{ ...entry(2), remark: '朝东' }])
  expect(await orderCheckout(order)).toMatchObject({ msg: '已被预订' })
  expect(cart()).toEqual([1, 2])

  // While the order is being created, the user adds another placement, and the same one for other days.
  const later = { ...entry(1), reserve: '2026/05/01~2026/05/02' }
  fakeService({
    [BUILD]: () => {
      resourceCart.setEntries([entry(1), entry(2), entry(3), later])
      return { code: 0 }
    },
  })
  await orderCheckout(order)
  expect(cart()).toEqual([2, 3, 1])
  expect(resourceCart.entries()[0]).toMatchObject({ remark: '朝东' })
  expect(useResSrv().cart).toBe(3)

  // The cart page was opened while the order was being created, which has cleared the stored checkout.
  await orderCheckout({ ...order, items: [entry(2)] })
  expect(cart()).toEqual([1, 3, 1])
})
