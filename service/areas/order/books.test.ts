/*
 * Drives the service through its handlers and staff desks and checks that the money adds up. The
 * first test mixes several ways of paying for one order, and the second compares sales pages,
 * wallet and notices after each random step. Steps are drawn from a seeded generator and run
 * through `attempt`, which swallows refusals, so a step may come at a moment when it doesn't
 * apply. Both tests work on the shared records and clock without resetting them, so expectations
 * are built from differences to a starting point or from records with the test's own title.
 */
import { expect, test } from 'vitest'
import type { RefundRow, Sales } from '@/areas/funding/consoleRecord'
import { DRAW, FIXED_PRICE, PUBLISHED } from '@/areas/market/marketRecord'
import { isPaid, PAID, REFUNDED, type OrderCharge } from '@/areas/order/orderRecord'
import { dateStr, DAY } from '@/libs/core/dates'
import { addMoney, timesMoney } from '@/libs/core/money'
import type { SiteNotice } from '@/state/userRecord'
import { handlers, Refusal, type Call } from '../../core/area'
import { catchUp, moveClock, seconds } from '../../core/clock'
import { db } from '../../core/db'
import { operator } from '../../core/operator'
import '../../core/server'
import { at, FAN, FINANCE, FRIEND, goods, HEAD, launch } from '../../testing'
import { donationOf, projectOf, soldOf } from '../funding/projects'
import { isOver, market, ON_SALE, paymentsFor, SOLD, type Goods } from '../market/goods'
import { proceedsOf } from '../market/sales'
import { cards, discountCard, give } from '../plaza/cards'
import { resources } from '../resource/resources'
import { walletOf } from '../user/wallet'
import { endOrder, findOrders, orderLink, paidSum, redeem, statusOf } from './orders'

/** Every payment is counted exactly once, and all pages show the same amounts, after any sequence of actions. */

const BOOK = '只翻过一次的画册'
/**
 * Both postage fields of the project get this amount, so each standing order adds 6 to the raised
 * sum, whichever address it has.
 */
const POSTAGE = 6

/**
 * Calls a handler directly as the given user, so a refusal arrives as a thrown `Refusal` and not
 * as a response. The type of the reply is asserted, not checked.
 */
const call = <Reply = object>(who: number, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[path]!({ body, me, user: me, origin: '' } as Call) as Reply
}

const ordersFor = (wanted: string) => findOrders(({ title }) => title === wanted)

/**
 * The action names are Chinese and part of the path, so they have to be encoded. Callers ignore
 * the response, so the effect of an action shows only in the records.
 */
const operate = (desk: string, action: string, id: number) =>
  operator.request(`/${desk}/${encodeURIComponent(action)}`, {
    method: 'POST',
    body: JSON.stringify({ id }),
  })

/** A random generator with a seed, so that each run has the same steps. */
function chance(seed: number) {
  let state = seed
  // The product stays below 2^53, so the arithmetic is exact. From seed 11 the state becomes
  // 184877, and `roll(4)` returns 1. A seed of 0 would stay 0 forever.
  const roll = (below: number) => (state = (state * 16807) % 2147483647) % below
  // An empty list gives undefined, because a remainder by 0 is NaN. Steps that pick from a list
  // that may be empty test for this.
  return { roll, pick: <Row>(rows: readonly Row[]) => rows[roll(rows.length)] }
}

/** Runs a step. The service may refuse it. */
async function attempt(step: () => unknown) {
  try {
    await step()
  } catch (refusal) {
    // Any other error is a defect in the service and has to fail the test.
    if (!(refusal instanceof Refusal)) throw refusal
  }
}

test('an order is paid only once, even if two phones and staff act at the same time', async () => {
  const { pick } = chance(44)
  const [wall] = resources.list.filter(({ iscdate, price }) => !iscdate && price)
  const day = dateStr(seconds() + 9 * DAY, 'Y/m/d')
  const items = [{ id: wall!.id, reserve: `${day}~${day}`, nums: 2 }]
  const transfer = { paytype: 4, channel: 'transfer', eftimg: '/a.png', serialno: '1' }
  const provider = { paytype: 1, channel: 'alipay' }
  for (let count = 0; count < 40; count++) {
    const way = pick([transfer, provider])
    const { charge } = call<OrderCharge>(FAN, '/resource/order/build', { items, ...way })
    // Collects the charges issued for this order, so that `comeBack` can also redeem an older one,
    // or the same one again.
    const sheets = [charge]
    // Relies on the newest order coming first. The record is read again after the steps to see its
    // current status.
    const order = findOrders(() => true)[0]!
    const { id } = order
    // Holds the payments that took effect: the redeemed charge, or 'transfer' if staff confirmed
    // the order.
    const ways = new Set<string>()
    const steps = [
      () => call(FAN, '/user/order/etfpay', { ...transfer, id }),
      () => {
        const body = { ...provider, orderid: id }
        sheets.push(call<OrderCharge>(FAN, '/paycenter/conpay', body).charge)
      },
      function comeBack() {
        const sheet = pick(sheets)!
        if (redeem(sheet)) ways.add(sheet)
      },
      async function look() {
        // Staff actions may leave the order as it was, so only a change to `PAID` counts as a
        // payment.
        const before = order.status
        await operate('orders', pick(['通过', '退回', '到账'])!, id)
        if (before !== PAID && order.status === PAID) ways.add('transfer')
      },
    ]
    for (let step = 0; step < 12; step++) await attempt(pick(steps)!)
    // A paid order must have exactly one successful payment, and an order in another status none.
    expect(ways.size).toBe(Number(order.status === PAID))
  }
})

test.each([11, 22, 33])(
  'all pages show the same amounts after each step of a random sequence (seed %i)',
  async (seed) => {
    const { roll, pick } = chance(seed)
    // After this time all sales of the sample data have ended and been settled.
    for (const days of [30, 30]) {
      // Time passes in two parts with a catch-up after each, so deadlines set during the first can
      // pass before the second.
      moveClock(days * DAY)
      catchUp()
    }

    const ware = { ...goods, store: '40', maxbuy: '' }
    const id = await launch({
      issurpass: 1,
      expire: at(24 * 365),
      postfee: POSTAGE,
      remtepostage: POSTAGE,
      goods: [ware, { ...ware, price: '3' }],
    })
    const project = projectOf(id)
    // Read afresh on each call, because steps add and change goods. The title keeps the sample
    // data out.
    const books = () => market.goods.filter(({ title }) => title === BOOK)
    const balance = () => walletOf(HEAD).last_amount
    // The wallet may already hold money, so later checks compare only the growth since this point.
    const before = balance()

    const noticesOf = (who: number) =>
      call<{ list: SiteNotice[] }>(who, '/user/sitemsg', { limit: -1 }).list
    // Remembers how many notices everybody had before the steps. `told` cuts that many off the
    // end, where the oldest are: with 3 old notices among 8, it keeps the first 5. With none,
    // `-read` is -0, which would cut off everything, so undefined takes its place.
    const readers = [FAN, FRIEND, HEAD, FINANCE].map((who) => ({
      who,
      read: noticesOf(who).length,
    }))
    /** Returns recipient and link of each new notice with this title. */
    const told = (title: string) =>
      readers.flatMap(({ who, read }) =>
        noticesOf(who)
          .slice(0, -read || undefined)
          .filter((notice) => notice.title === title)
          .map(({ link }) => `${who} ${link}`),
      )
    const refunds = [HEAD, FINANCE].map((who) => `${who} /pages/idols/refund?id=${id}`)
    let asked = 0

    /** Places an order with a discount card. In one of four cases the payment isn't completed. */
    function pay(path: string, body: object) {
      const [who, address] = pick([
        [FAN, 401],
        [FRIEND, 403],
      ] as const)!
      give(who, discountCard('全场三元卡', 1, 3))
      // Relies on the card just given being the first of those held.
      const way = { paytype: 1, channel: 'alipay', vcardid: cards.held[0]!.id }
      const order = { ...way, address: { id: address }, ...body }
      const { charge } = call<{ charge: string }>(who, path, order)
      if (roll(4)) redeem(charge)
    }
    /** Returns the draws without a winner that are still running, or those that are over. */
    const draws = (areOver: boolean) =>
      books().filter(
        (book) => book.optype === DRAW && book.status === ON_SALE && isOver(book) === areOver,
      )
    function takeShares() {
      // A refusal ends the loop, so the remaining draws get no share in this step.
      for (const { id } of draws(false)) {
        pay('/market/mine/build', { goodsid: id, nsize: 1 + roll(3) })
      }
    }
    async function offer(fields: object) {
      const book = { categoryid: 5, title: BOOK, desc: BOOK, ads: '/upfile/a.png' }
      // The fields come last, so `offerAgain` can pass a whole existing record, whose values
      // replace the defaults.
      call(HEAD, '/market/apply', { ...book, ...fields })
      await approve()
    }
    /** Approves all goods as staff. */
    async function approve() {
      for (const { id, ischeck } of books()) {
        if (ischeck !== PUBLISHED) await operate('market', '通过', id)
      }
    }
    const steps = [
      function support() {
        const items = [{ id: pick(project.goods)!.id, nums: 1 + roll(3) }]
        pay('/idols/join/build', { yyaid: id, security: roll(2), items })
      },
      async function sell() {
        await offer({ optype: FIXED_PRICE, amount: 1 + roll(90), postfee: roll(9) })
        // Buys the goods just offered, which relies on new goods coming first.
        pay('/market/mine/build', { goodsid: market.goods[0]!.id })
      },
      async function raffle() {
        await offer({ optype: DRAW, amount: 1 + roll(6) })
        takeShares()
      },
      takeShares,
      function decide() {
        const draw = pick(draws(true))
        if (draw) call(HEAD, '/market/mine/sentSatus', { goodsid: draw.id, status: 1 + roll(2) })
      },
      async function offerAgain() {
        const draw = pick(draws(true))
        if (draw) await offer({ ...draw })
        takeShares()
      },
      async function copy() {
        const book = pick(books())
        if (book) call(HEAD, '/market/index/cpgoods', { id: book.id })
        await approve()
        takeShares()
      },
      function wait() {
        // Moves one to eight days, so the 15 days for shipping checked below take at least two
        // waits to pass.
        moveClock((1 + roll(8)) * DAY)
        catchUp()
      },
      function receive() {
        const book = pick(books().filter(({ buyerid }) => buyerid))
        if (book) call(book.buyerid, '/market/mine/status', { goodsid: book.id, status: 2 })
      },
      function askBack() {
        const order = pick(ordersFor(project.title).filter(({ status }) => status === PAID))
        if (!order) return
        call(order.userid, '/idols/refund/apply', { id: order.id, remark: '不想要了' })
        // Reached only if the request wasn't refused, so refused requests don't raise the expected
        // number of notices.
        asked++
      },
      function giveBack() {
        const order = pick([...ordersFor(project.title), ...ordersFor(BOOK)].filter(isPaid))
        // Calls `endOrder` directly, without the checks of a handler or desk, so the refund can
        // hit a paid order at any stage.
        if (order) endOrder(order, REFUNDED)
      },
    ]
    for (let step = 0; step < 150; step++) {
      // The checks below also run after a refused step, so a refusal that left half a change
      // behind would show.
      await attempt(pick(steps)!)

      const { sales } = call<{ sales: Sales }>(HEAD, '/idols/mine/sales', { actid: id })
      const { list } = call<{ list: RefundRow[] }>(HEAD, '/idols/refund/orders', { id, limit: -1 })
      const standing = list.filter(({ status }) => status !== REFUNDED)
      const sold = soldOf(project)
      const worth = project.goods.map((row) => timesMoney(row.price, sold[row.id] ?? 0))
      // Full item prices plus postage, without a deduction for discount cards. Three pieces at 3
      // in two standing orders give 9 + 12 = 21.
      const raised = addMoney(...worth, POSTAGE * standing.length)
      expect([
        donationOf(project),
        sales.stats.amount,
        addMoney(...sales.goods.map(({ amount }) => amount)),
        addMoney(...standing.map(({ amount }) => amount)),
      ]).toEqual([raised, raised, raised, raised])

      const earned = books()
        .filter(({ received }) => received)
        .flatMap(proceedsOf)
      const postage = earned.map(({ shipfee = 0 }) => shipfee)
      // Only goods marked as received have paid out. Their proceeds and shipping fees must explain
      // the whole growth of the wallet.
      expect(addMoney(balance(), -before)).toBe(addMoney(paidSum(earned), ...postage))

      const isFull = (draw: Goods) => paidSum(paymentsFor(draw)) >= draw.amount
      // A draw that is over without a winner must have fallen short of its amount, otherwise it
      // should have been drawn.
      expect(draws(true).filter(isFull)).toEqual([])

      // Each refund, sale and payout is notified exactly once, to the buyer and to everybody who has to decide, ship or
      // stop working.
      const back = [...ordersFor(project.title), ...ordersFor(BOOK)].filter(
        (order) => statusOf(order) === REFUNDED,
      )
      // Goes by the stored status, while `back` goes by `statusOf`. A refunded project order thus
      // expects three notices: one to the buyer and one each to `HEAD` and `FINANCE`.
      const stopped = ordersFor(project.title).filter(({ status }) => status === REFUNDED)
      const toSend = books().filter(({ status, isreject }) => status === SOLD && isreject !== 2)
      const isGone = (book: Goods) => book.status === SOLD && !proceedsOf(book).length
      const shop = `${HEAD} /pages/mine/market`
      const heard = told('订单已退款')
      // Sorted, because the order of the notices doesn't matter here. Duplicates remain, so a
      // notice sent twice fails the test.
      expect(heard.filter((row) => row !== shop).sort()).toEqual(
        [
          ...back.map((order) => `${order.userid} ${orderLink(order)}`),
          ...stopped.flatMap(() => refunds),
        ].sort(),
      )
      // Notices add up while `isGone` sees only the present state of the goods, so their number is
      // a lower bound.
      expect(heard.filter((row) => row === shop).length).toBeGreaterThanOrEqual(
        books().filter(isGone).length,
      )
      expect(told('宝贝已售出')).toEqual(toSend.map(() => shop))
      expect(told('货款已到账')).toHaveLength(books().filter(({ received }) => received).length)
      // Three accepted requests, for example, must give six notices, one to each of the two
      // recipients.
      expect(told('买家申请退款')).toHaveLength(asked * refunds.length)

      const forgotten = findOrders(({ ended }) => ended === '卖家超时未发货')
      // No order may end for late shipping before 15 full days have passed since its `stime`.
      expect(forgotten.filter(({ stime }) => stime + 15 * DAY > seconds())).toEqual([])
    }
  },
)
