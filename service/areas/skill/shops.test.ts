/*
 * Tests how a seller opens and edits a shop and how a buyer orders from it. The handlers run
 * directly from the table that the imported modules fill, so a refusal surfaces as a thrown error.
 * Staff approval goes through the operator's routes, and redeem stands for the payment of a
 * charge. The tests share the helpers below, and the records are reset before each test, when the
 * seller has no shop.
 */
import { beforeEach, expect, test } from 'vitest'
import type { ServiceRow, ServiceShop, SkillOrder } from '@/areas/skill/skillRecord'
import { handlers, type Call } from '../../core/area'
import { resetClock } from '../../core/clock'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import { redeem } from '../order/orders'
import './handlers'
import './ownJobs'
import './purchases'
import './shops'

// The sample shops take their times from the clock, so it is reset before the records.
beforeEach(() => {
  resetClock()
  resetRecords()
})

const [BUYER, SELLER] = [0, 1]

/**
 * The number in who is a position in db.users, not a user id. Without it, the seller is calling.
 */
const call = <Reply = object>(path: string, body: object = {}, who = SELLER) => {
  const me = db.users[who]!
  return handlers[path]!({ body, me, user: me, origin: '' } as Call) as Reply
}

/**
 * The price is a string, as a form may send it. The row has no id, so every save that contains it
 * adds another service.
 */
const retouching = { title: '栗子调光', ostype: 1, price: '19.9', desc: '按张计价', status: 1 }
const form = { id: 0, title: '栗子修图', ads: '/upfile/a.png', services: [retouching] }

const save = (fields: object = {}) =>
  call<{ status: number }>('/skill/doMerchant', { ...form, ...fields })
const ownShop = () => call<{ datas: ServiceShop }>('/skill/getServiceDetail').datas
const onMarket = (query: string) =>
  call<{ list: ServiceRow[] }>('/skill/getServicesv2', { query }).list.map(({ title }) => title)

/**
 * The desk acts only on a waiting shop. The shop is read again after the request, so that callers
 * get its state after approval.
 */
async function approve() {
  const { id } = ownShop()
  const body = JSON.stringify({ id })
  await operator.request(`/skillShops/${encodeURIComponent('上架')}`, { method: 'POST', body })
  return ownShop()
}
const open = () => {
  save()
  return approve()
}

test('a new shop needs approval by staff, later changes are visible at once', async () => {
  expect(() => ownShop()).toThrow(expect.objectContaining({ code: 30001 }))
  expect(save()).toMatchObject({ status: 0 })
  expect(onMarket('栗子调光')).toEqual([])
  expect(() => save()).toThrow('您已有技能店铺')

  const { id, services } = await approve()
  const second = { ...retouching, title: '栗子排版', ostype: 3, price: 5 }
  // The services read from the shop carry their ids and are updated in place, while the second one
  // has none and is added. That makes 5 the lowest of the prices 19.9 and 5.
  expect(save({ id, services: [...services, second] })).toMatchObject({ status: 1 })
  expect(onMarket('栗子')).toEqual(['栗子调光', '栗子排版'])
  expect(ownShop()).toMatchObject({ minprice: 5, ostypes: [1, 3] })

  call('/skill/service/status', { merchantid: id, status: 2 })
  expect(onMarket('栗子')).toEqual([])
  // Saving a shop that its owner took down lists it again, without another approval.
  expect(save({ id, services: ownShop().services })).toMatchObject({ status: 1 })
})

test('the description of a service has a single limit', () => {
  const describe = (length: number) => () =>
    save({ services: [{ ...retouching, desc: '长'.repeat(length) }] })
  expect(describe(5001)).toThrow('「栗子调光」的服务描述不能超过5000字')
  // The refused save must leave no shop behind: this one also sends id 0 and would otherwise fail
  // because the seller has a shop already.
  expect(describe(5000)).not.toThrow()
})

test('a service stays in its shop until it is deleted explicitly', async () => {
  const { id, services } = await open()
  save({ id, services: [{ ...retouching, title: '栗子排版' }] })
  expect(ownShop().services).toHaveLength(2)
  expect(() => call('/skill/delService', { merchantid: id, id: services[0]!.id }, BUYER)).toThrow()
  call('/skill/delService', { merchantid: id, id: services[0]!.id })
  expect(onMarket('栗子')).toEqual(['栗子排版'])
})

/**
 * Fields in item replace those read from the shop, so a test can falsify a single one. The result
 * is a charge that is still unpaid.
 */
const order = (shop: ServiceShop, item: object = {}, who = BUYER) => {
  const way = { paytype: 1, channel: 'alipay', merchantid: shop.id, remark: '暖一点' }
  const { id, price } = shop.services[0]!
  const bought = { id, nums: 3, price, ...item }
  return call<{ charge: string }>('/skill/service/build', { ...way, item: bought }, who).charge
}
const jobsOf = (who: number) => call<{ list: SkillOrder[] }>('/skill/mines/tasks', {}, who).list

test('a paid purchase creates a job for the seller, at the price of the shop', async () => {
  const shop = await open()
  const charge = order(shop)
  expect(jobsOf(SELLER).map(({ title }) => title)).not.toContain('栗子调光')
  // The job appears only now. Its amount is 3 pieces at 19.9, which makes 59.7.
  redeem(charge)
  const job = {
    original: 1,
    amount: 59.7,
    idstr: shop.idstr,
    desc: '暖一点',
    user: { nick: '小满' },
  }
  expect(jobsOf(SELLER)[0]).toMatchObject(job)
  expect(jobsOf(BUYER)[0]).toMatchObject(job)
})

test.each<[string, object, string, number?]>([
  ['their own service', {}, '不能购买自己的服务', SELLER],
  ['zero pieces', { nums: 0 }, '请选择购买数量'],
  ['a fraction of a piece', { nums: 1.5 }, '请选择购买数量'],
  ['at an outdated price', { price: 9.9 }, '价格有变动'],
  ['a service that has been replaced', { title: '栗子排版' }, '内容有变动'],
  ['a service of another shop', { id: 8501 }, '该服务未上架'],
])("a user can't buy %s", async (_, item, says, who) => {
  // Rows without a fourth value leave who undefined, so the default buyer places the order.
  const shop = await open()
  expect(() => order(shop, item, who)).toThrow(says)
})

test.each([{ status: 0 }, { title: '栗子排版' }])(
  "an order can't be paid after the shop has changed the service to %o",
  async (now) => {
    const { id, ...shop } = await open()
    const [service] = shop.services
    const charge = order({ id, ...shop }, { title: service!.title })
    // The id in the spread service makes this an update of the ordered service. Without it, a
    // second service would be added and the ordered one would stay unchanged.
    save({ id, services: [{ ...service, ...now }] })
    expect(redeem(charge)).toBe(false)
  },
)

test("a paused service can't be bought, and only its owner sees it", async () => {
  const { id, ...shop } = await open()
  const [service] = shop.services
  save({ id, services: [{ ...service, status: 0 }] })
  const { idstr } = ownShop()
  const seen = call<{ datas: ServiceShop }>('/skill/getServiceDetail', { idstr }, BUYER).datas
  expect([ownShop(), seen].map(({ services }) => services.length)).toEqual([1, 0])
  expect(() => order({ id, ...shop })).toThrow('该服务未上架')
  call('/skill/service/status', { merchantid: id, status: 2 })
  // The service is still paused, so the different message shows that the state of the shop is
  // checked before that of the service.
  expect(() => order({ id, ...shop })).toThrow('该店铺未上架')
})
