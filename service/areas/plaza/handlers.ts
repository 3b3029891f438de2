/*
 * Answers the requests of the coin plaza: browsing offers and acts, exchanging, playing games, and
 * listing or addressing a user's own cards. Handlers look up the item or act and refuse unsuitable
 * requests, then leave the changes of coins, stock and cards to exchange() and draw(). Both games
 * go through the same draw(), so they share its prizes and its sequence of wins and losses.
 */
import { LOTTERY, type PlazaConfig } from '@/state/squareRecord'
import { area, number, page, refuse, text, type Body, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { config as shared } from '../../core/config'
import { editsOf } from '../../core/edits'
import { requireSameName } from '../order/basket'
import { labelOf, chosenAddress } from '../user/addresses'
import { cards, countUsable, freeCards, isFree, USAGE_NAMES } from './cards'
import { actOf, draw, exchange, plaza, prizes, type Offer } from './plaza'
import { addressThing } from './things'

const config: PlazaConfig = {
  shakeCoins: 5,
  ostype: { 1: '代金卡', 2: '折扣卡', 4: '实物' },
  ustype: USAGE_NAMES,
}

/** Returns a filter for the requested items. An empty field, or -1, matches all of them. */
function matching({ query, ostype, tagid, ustype, starid, mincoins, maxcoins, station }: Body) {
  const words = text(query).trim()
  const fits = (wanted: unknown, value: number) =>
    text(wanted) === '' || number(wanted) === -1 || number(wanted) === value
  // A thing counts as area -1 here, so a search for area 0 leaves it out even though its own
  // ustype is 0. A maxcoins of 0 sets no upper limit.
  return (item: Offer) =>
    item.name.includes(words) &&
    fits(ostype, item.ostype) &&
    fits(tagid, item.tagid) &&
    // Only cards belong to an area.
    fits(ustype, item.ostype === 4 ? -1 : item.ustype) &&
    (!number(starid) || item.starid === number(starid)) &&
    item.cashcoins >= number(mincoins) &&
    item.cashcoins <= (number(maxcoins) || Infinity) &&
    (!station || !!item.stationid)
}

const itemOf = ({ body }: Call) =>
  plaza.offers.find(({ id }) => id === number(body.id)) ?? refuse('该物品不存在')

area({
  '/square/index/main': () => ({
    config,
    nsize: plaza.offers.reduce((sum, { cnums }) => sum + cnums, 0),
    shakes: prizes(),
    acts: plaza.acts,
    cachs: Object.entries(shared.sqtags).map(([tagid, tag]) => ({
      tagid: Number(tagid),
      tag,
      list: plaza.offers.filter((item) => item.tagid === Number(tagid)).slice(0, 6),
    })),
  }),

  '/square/index/listCash': ({ body }) => ({
    cashs: page(plaza.offers.filter(matching(body)), body),
  }),

  '/square/index/cashDetail': (call) => {
    const item = itemOf(call)
    const edits = editsOf('plazaItem', item.id)
    // The detail sends attchs as JSON text, while the lists send it as an object. It must follow
    // the spread to replace the original.
    return { datas: { ...item, edits, attchs: JSON.stringify(item.attchs) } }
  },

  '/square/index/doCash': (call) => {
    const item = itemOf(call)
    // The station may have changed the item since the user opened it.
    const { name, payable = item.cashcoins } = call.body
    requireSameName(item.name, name)
    // Without payable in the request, the current price is assumed. If the user saw 100 and the
    // item now costs 80, the exchange is refused too: any difference needs a new confirmation.
    if (number(payable) !== item.cashcoins) refuse('价格有变动，请确认后重新兑换')
    exchange(call.me, item)
  },

  '/square/index/doShake': ({ me }) => ({ goods: draw(me, config.shakeCoins, 'Kiv币摇一摇') }),

  '/square/acts/listActs': ({ body }) => ({ list: page(plaza.acts, body) }),
  '/square/acts/detail': ({ body }) => ({ datas: actOf(body.id) }),
  '/square/acts/joinUser': () => ({ joins: [] }),

  '/square/acts/doLottery': ({ me, body }) => {
    const act = actOf(body.id)
    // An auction gets the same refusal as a lottery that hasn't started.
    if (act.ostype !== LOTTERY || act.start > seconds()) refuse('活动尚未开始')
    // The second of expire itself still counts as open, unlike in bid(), which refuses from that
    // second on.
    if (act.expire < seconds()) refuse('活动已过期')
    const goods = draw(me, act.price, act.title)
    // draw() throws if the coins can't be debited, so joins counts paid games, won or lost.
    act.joins++
    return { goods }
  },

  '/square/mine/vcards': ({ me, body }) => {
    // With an area, the list holds the free discount cards valid there, including general ones.
    // Without one, it holds everything the user owns, also used cards and things.
    const own = text(body.ustype)
      ? freeCards(me.id, number(body.ustype))
      : cards.held.filter(({ userid }) => userid === me.id)
    // A card reserved by an unpaid order that can still be cancelled is shown as unused. The
    // change is made on copies, so the stored reservation stays.
    const held = own.map((card) => ({ ...card, isuse: isFree(card) ? 0 : 1 }))
    const isuse = number(body.isuse)
    // A negative isuse asks for used and unused cards together.
    return { mcards: page(isuse < 0 ? held : held.filter((card) => card.isuse === isuse), body) }
  },

  '/square/mine/unUseCards': ({ user, body }) => ({
    mcards: user
      ? countUsable(user.id, number(body.ustype), text(body.price) ? number(body.price) : undefined)
      : 0,
  }),

  '/square/mine/setVcardShip': ({ me, body }) => {
    // Matching the owner as well makes another user's card look like one that doesn't exist.
    const thing = cards.held.find(({ id, userid }) => id === number(body.id) && userid === me.id)
    if (!thing || thing.ostype !== 4) refuse('该物品不存在')
    // Once logistics is set the parcel is on its way, so the address is fixed.
    if (thing.attchs?.logistics) refuse('物品已发货,无法修改地址')
    addressThing(thing, labelOf(chosenAddress({ me, body })))
  },

  '/square/vcard/nsize': ({ body }) => ({
    nsize: plaza.offers.filter(({ starid }) => starid === number(body.starid)).length,
  }),
})
