/*
 * Sends requests through the registered handlers as different users, to check who may see and ship
 * the items that a fan station has sold. The imports without names register those handlers, so the
 * calls depend on them. The file doesn't reset records itself: the first test ships an exchange
 * and the last one changes the status of the station.
 */
import { expect, test } from 'vitest'
import type { Exchange, StationStats } from '@/state/squareRecord'
import { handlers, type Call } from '../../core/area'
import { db } from '../../core/db'
import { FINANCE, FRIEND, HEAD, OTHER_HEAD, PLANNER } from '../../testing'
import { stationOfUser } from '../station/stations'
import './handlers'
import './publishing'
import './welfare'

const call = (who: number, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[`/square${path}`]!({ me, user: me, body } as Call)
}
const exchanges = () => (call(HEAD, '/vcard/snitem') as { list: Exchange[] }).list
/**
 * Counts sold items without logistics, so it falls by one for each shipment.
 */
const waiting = () => (call(HEAD, '/vcard/stats') as { stats: StationStats }).stats.dsize
const parcel = { express: 'shunfeng', trackno: 'SF20261223' }

test('a member with the right ships an item once its owner has entered an address', () => {
  const [withoutAddress] = exchanges()
  const ship = () => call(PLANNER, '/vcard/doship', { ...parcel, id: withoutAddress!.id })
  expect(ship).toThrow('用户还未填写收货地址')
  call(FRIEND, '/mine/setVcardShip', { id: withoutAddress!.id, address: { id: 403 } })
  // Read after the address is set, which shows that only the shipment changes the count.
  const before = waiting()
  ship()
  expect(waiting()).toBe(before - 1)
  expect(exchanges()[0]!.attchs).toMatchObject({
    address: { citykey: '西藏', city: '拉萨市城关区' },
    logistics: { express: '顺丰速运', trackno: parcel.trackno },
  })
  expect(ship).toThrow('物品已发货')
})

test.each([
  ['by a member without the right', FINANCE, {}, '您暂无权限'],
  ['by another station', OTHER_HEAD, {}, '该物品不存在'],
  ['without a courier', HEAD, { express: '' }, '请选择快递公司'],
  ['without a tracking number', HEAD, { trackno: ' ' }, '请输入快递单号'],
])("an item can't be shipped %s", (_, who, fields, says) => {
  // The first test ships exchange 0, and the check below needs an item without logistics.
  const { id } = exchanges()[1]!
  expect(() => call(who, '/vcard/doship', { ...parcel, id, ...fields })).toThrow(says)
  expect(exchanges()[1]!.attchs.logistics).toBeUndefined()
})

test('only members with the right can read addresses', () => {
  expect(() => call(FINANCE, '/vcard/snitem')).toThrow('您暂无权限')
})

test.each([
  ['in review', 0],
  ['refused', 2],
])("a station that is %s can't publish items or read addresses", (_, status) => {
  stationOfUser(HEAD)!.status = status
  // This request works for a station without certification, so it can still supply an id.
  const [item] = (call(HEAD, '/vcard/mine') as { list: { id: number }[] }).list
  // The certification check comes before the lookup of the item, so an offer's id will do here.
  for (const path of ['/vcard/apply', '/vcard/snitem', '/vcard/doship'])
    expect(() => call(HEAD, path, { ...parcel, id: item!.id }), path).toThrow('通过认证后')
})
