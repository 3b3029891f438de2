import { isDeepStrictEqual } from 'node:util'
import type { Shipping } from '@/state/squareRecord'
import { refuse } from '../../core/area'
import { publicProfile } from '../../core/db'
import { addDesk } from '../../core/operator'
import { sendParcel } from '../../core/parcels'
import { notifyUsers, NOTICES } from '../order/news'
import { findStation, usersWithRight } from '../station/stations'
import { sendNotice } from '../user/notices'
import { cards, type HeldCard } from './cards'
import { plaza } from './plaza'

/** Shipment of physical items to the users who won or exchanged them. */

export const isWaiting = ({ ostype, attchs }: HeldCard) => ostype === 4 && !attchs?.logistics

/** The station that offers an item, or `undefined` for the plaza's own items. */
const stationOffering = ({ vcardid }: HeldCard) =>
  findStation(plaza.offers.find(({ id }) => id === vcardid)?.stationid ?? 0)

/** Sets or changes the address for an item, and notifies the station that ships it. */
export function addressThing(thing: HeldCard, address: Shipping['address']) {
  const before = thing.attchs?.address
  if (isDeepStrictEqual(before, address)) return
  const event = before ? 'moved' : 'exchanged'
  thing.attchs = { address }
  const station = stationOffering(thing)
  if (!station) return
  const order = `${publicProfile(thing.userid).nick}兑换的「${thing.name}」`
  const page = '/pages/mine/station/square/express'
  notifyUsers(NOTICES[event].assignees, usersWithRight('F004', station), {
    order,
    task: '发货',
    page,
  })
}

/** Ships an item with a courier, given by its code, and notifies the recipient. */
export function shipThing(thing: HeldCard, code: string, trackno: string) {
  if (!thing.attchs?.address) refuse('用户还未填写收货地址')
  if (!isWaiting(thing)) refuse('物品已发货')
  thing.attchs.logistics = { express: sendParcel(code, trackno), trackno }
  const msg = `「${thing.name}」已由${thing.attchs.logistics.express}揽收`
  sendNotice(thing.userid, '物品已发货', msg, '/pages/index/plaza/myCard')
}

addDesk('things', {
  title: 'Kiv币广场发货',
  rows: () =>
    cards.held
      .filter((thing) => isWaiting(thing) && !stationOffering(thing))
      .map(({ id, name, userid, attchs }) => ({
        id,
        text: `${name} · ${publicProfile(userid).nick} · ${attchs?.address ? '待发货' : '待填写地址'}`,
        actions: attchs?.address ? ['发货'] : [],
      })),
  actions: {
    发货: ({ id }) => {
      const thing = cards.held.find((held) => held.id === Number(id))
      if (thing) shipThing(thing, 'zhongtong', `ZT${800_000_000 + thing.id}`)
    },
  },
})
