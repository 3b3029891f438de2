import { AUCTION, type AuctionPrice, type Bidder } from '@/state/squareRecord'
import { area, number, refuse } from '../../core/area'
import { onClockTick, seconds } from '../../core/clock'
import { publicProfile, idOf, onAccountDeletion, records } from '../../core/db'
import { sendNotice } from '../user/notices'
import { creditCoins, debitCoins } from '../user/wallet'
import { give } from './cards'
import { actOf, plaza, type Act } from './plaza'

/** Coin auctions. The bids of each user add up, and the users with the highest sums win. */

/** A bid within this time (s) before the end extends the auction by the same time. */
const OVERTIME = 300

interface Bid {
  actid: number
  userid: number
  coins: number
}

const [FRIEND, STATION_HEAD] = [idOf('一只栗子'), idOf('林夏应援站')]
/** The sample coin ledgers of these two users contain the same amounts. */
const SAMPLES = [
  [FRIEND, 50],
  [STATION_HEAD, 50],
  [FRIEND, 60],
  [STATION_HEAD, 40],
  [FRIEND, 70],
] as const

const auctions = records(() => ({
  /** Oldest first. */
  bids: SAMPLES.map(([userid, coins]): Bid => ({ actid: 62, userid, coins })),
  /** Ids of auctions whose prizes have been given out. */
  settled: new Set<number>(),
}))

onAccountDeletion(({ id }) => {
  auctions.bids = auctions.bids.filter(({ userid }) => userid !== id)
})

/** Highest bidder first. Of equal bidders, the one who reached the sum first leads. */
export function biddersOf({ id }: Act): Bidder[] {
  const totals = new Map<number, number>()
  for (const { userid, coins } of auctions.bids.filter(({ actid }) => actid === id)) {
    const total = (totals.get(userid) ?? 0) + coins
    // Insert the bidder again at the end: they rank below those who reached the same sum earlier.
    totals.delete(userid)
    totals.set(userid, total)
  }
  return [...totals]
    .map(([userid, amount]) => ({ userid, avatar: publicProfile(userid).avatar, amount }))
    .sort((one, other) => other.amount - one.amount)
}

/** The sum that a user has bid so far, and the minimum for their next bid. */
export function termsFor(act: Act, userid: number): AuctionPrice {
  const paiedCoins = biddersOf(act).find((row) => row.userid === userid)?.amount ?? 0
  return { coins: paiedCoins ? act.incre : act.price, paiedCoins }
}

export function bid(act: Act, userid: number, coins: number) {
  if (act.ostype !== AUCTION || act.start > seconds()) refuse('活动尚未开始')
  if (act.expire <= seconds()) refuse('活动已结束.')
  const least = termsFor(act, userid).coins
  if (!Number.isSafeInteger(coins) || coins < least) refuse(`当前出价不能少于${least}个Kiv币`)
  debitCoins(userid, coins, `竞拍「${act.title}」`)
  auctions.bids.push({ actid: act.id, userid, coins })
  act.joins++
  if (act.expire - seconds() > OVERTIME) return
  act.expire += OVERTIME
  act.step++
}

const CARDS = '/pages/index/plaza/myCard'

function settle(act: Act) {
  auctions.settled.add(act.id)
  biddersOf(act).forEach(({ userid, amount }, index) => {
    if (index < act.nsize) {
      give(userid, act.goods!)
      return sendNotice(userid, '竞拍成功', `您拍得了「${act.title}」，请填写收货地址`, CARDS)
    }
    const coins = act.isrefunds ? Math.floor((amount * act.refundRatio) / 100) : 0
    if (coins) creditCoins(userid, coins, `竞拍「${act.title}」未中标退还`)
    const refund = coins ? `，已退还${coins}个Kiv币` : ''
    sendNotice(userid, '竞拍结束', `您未拍得「${act.title}」${refund}`)
  })
}

onClockTick(() =>
  plaza.acts
    .filter(({ ostype, expire }) => ostype === AUCTION && expire <= seconds())
    .filter(({ id }) => !auctions.settled.has(id))
    .forEach(settle),
)

area({
  '/square/acts/auctionStats': ({ body }) => ({ list: biddersOf(actOf(body.id)) }),
  '/square/acts/minPrice': ({ me, body }) => ({ ...termsFor(actOf(body.id), me.id) }),
  '/square/acts/doAuction': ({ me, body }) => bid(actOf(body.id), me.id, number(body.coins)),
})
