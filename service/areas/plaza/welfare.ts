/*
 * Answers a station's requests about its own offers and the cards that users hold from them. Each
 * request first resolves the caller's station, then narrows the plaza's offers and held cards to
 * that station, so no handler accepts a station id from the request. Shipping itself is left to
 * shipThing.
 */
import type { Exchange, StationStats } from '@/state/squareRecord'
import { area, number, page, refuse, text, typedText } from '../../core/area'
import { requireCertifiedStation, requireStation } from '../station/stations'
import { cards } from './cards'
import { plaza } from './plaza'
import { isWaiting, shipThing } from './things'

/** Items that a fan station offers for coins, and the exchanges that it has to ship. */

const offersOf = (sid: number) => plaza.offers.filter(({ stationid }) => stationid === sid)

const soldBy = (sid: number) => {
  const ids = new Set(offersOf(sid).map(({ id }) => id))
  // A held card without a vcardid is looked up as 0, so it counts only if the station has an offer
  // with that id.
  return cards.held.filter(({ vcardid }) => ids.has(vcardid ?? 0))
}

area({
  '/square/vcard/stats': ({ me }) => {
    const { id } = requireStation(me.id)
    const [offers, sold] = [offersOf(id), soldBy(id)]
    // Two waiting exchanges by one user give usize 1 but dsize 2.
    const stats: StationStats = {
      nsize: offers.filter(({ isexpire }) => !isexpire).length,
      vsize: offers.reduce((sum, { cnums }) => sum + cnums, 0),
      usize: new Set(sold.map(({ userid }) => userid)).size,
      dsize: sold.filter(isWaiting).length,
    }
    return { stats }
  },

  '/square/vcard/mine': ({ me, body }) => ({
    list: page(offersOf(requireStation(me.id).id), body),
  }),

  // The next two requests involve the addresses of users, so they need a right.
  '/square/vcard/snitem': ({ me, body }) => {
    const sold = soldBy(requireCertifiedStation(me.id, 'F004').id)
    const list = page(sold, body).map(
      ({ id, vcardid = 0, name, icon, ostype, stime, attchs = {} }): Exchange => ({
        id,
        vcardid,
        name,
        icon,
        ostype,
        stime,
        attchs,
        nums: 1,
      }),
    )
    return { list }
  },

  '/square/vcard/doship': ({ me, body }) => {
    const sold = soldBy(requireCertifiedStation(me.id, 'F004').id)
    // Searching only the station's sold items makes another station's item look as if it didn't
    // exist.
    const thing = sold.find(({ id }) => id === number(body.id)) ?? refuse('该物品不存在')
    shipThing(thing, text(body.express), typedText(body.trackno, 40))
  },
})
