/*
 * Runs one item through exchange, address and shipment, and checks that shipThing refuses both
 * before an address is set and after the parcel is recorded.
 */
import { beforeEach, expect, test } from 'vitest'
import { db, resetRecords } from '../../core/db'
import { sampleAddress } from '../user/addresses'
import { cards } from './cards'
import { exchange, plaza } from './plaza'
import { shipThing } from './things'

beforeEach(resetRecords)

test('an item is shipped only once, and not before its owner has entered an address', () => {
  const me = db.users[0]!
  exchange(
    me,
    plaza.offers.find(({ name }) => name === '追星手账本')!,
  )
  const thing = cards.held[0]!
  expect(() => shipThing(thing, 'shunfeng', 'SF1001')).toThrow('还未填写收货地址')
  // Setting the address directly skips addressThing, so this step sends no notice to a station.
  thing.attchs = { address: sampleAddress(me.id) }
  shipThing(thing, 'shunfeng', 'SF1001')
  expect(thing.attchs.logistics).toMatchObject({ express: '顺丰速运', trackno: 'SF1001' })
  expect(() => shipThing(thing, 'shunfeng', 'SF1002')).toThrow('已发货')
})
