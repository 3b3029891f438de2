/*
 * Runs the wishing pool: users pay for a wish, and staff accept it, refuse it or ask for more
 * money. The state of a wish is spread over two records, the decision on the wish and the payment
 * on its order, so nearly everything here starts by matching one to the other. An additional
 * payment is found through prepaidorderid while it is open and through bkorderid once it is paid.
 * Refusal and expiry both end the order, and the order hooks then settle the additional payment.
 */
import {
  GRANTED,
  REFUSED,
  WAITING,
  wishRules,
  type Wish,
  type WishForm,
} from '@/areas/campaign/wishRecord'
import {
  CLOSED,
  isPaid,
  isStillPaid,
  KIND,
  MOST_REMARK,
  PAID,
  REFUNDED,
  type OrderRecord,
} from '@/areas/order/orderRecord'
import { DAY } from '@/libs/core/dates'
import { addMoney } from '@/libs/core/money'
import { VCheck, VError } from '@/libs/validator'
import { area, number, refuse, text, typedText, type Body, type Call } from '../../core/area'
import { onClockTick, seconds } from '../../core/clock'
import { art, publicProfile, nextId, onAccountDeletion, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { shipOrder } from '../order/afterSales'
import {
  buildOrder,
  endOrder,
  findOrder,
  findOrders,
  closeReplacedOrder,
  newOrderId,
  onOrders,
  ordersOfKind,
  ownOrder,
  type Order,
} from '../order/orders'
import { sendNotice } from '../user/notices'
import { sampleWishes } from './sampleWishes'

/**
 * The wishing pool. Each wish has an order. An expensive wish needs an additional payment, which is a separate order
 * that refers to the first one.
 */

const FEE = 9.9
/** A wish without a decision is refunded after this time. */
const TERM = 90 * DAY
/** Number of wishes shown in the pool. */
const SHOWN = 20

const kept = records(() => ({
  wishes: sampleWishes(ordersOfKind(KIND.WISH)),
}))

/** Deletes the contact data. The wish itself stays, because it is shown without a name. */
onAccountDeletion(({ id }) => {
  // A wish holds no user id, so the owner is found through its order.
  for (const wish of kept.wishes) {
    if (orderOf(wish)?.userid === id) Object.assign(wish, { phone: '', weixin: '' })
  }
})

const isExtra = ({ prepaidorderid }: Order) => !!prepaidorderid

/** Returns the wish that an order belongs to. */
const wishOf = ({ id, prepaidorderid }: Order) =>
  kept.wishes.find(({ orderid }) => orderid === (prepaidorderid || id))

const orderOf = ({ orderid }: Wish) => findOrder(orderid)

/** Returns the additional payments for a wish, paid or still open. */
const extrasOf = ({ orderid }: Wish) =>
  findOrders(({ prepaidorderid, status }) => prepaidorderid === orderid && status !== CLOSED)

/**
 * A granted wish reports isrefunds as 0, others as 1. An additional order shows the same wish as
 * the first one.
 */
function shown(order: Order): Partial<OrderRecord> {
  const wish = wishOf(order)
  if (!wish) return {}
  const { ischeck, remark } = wish
  return { wish, ischeck, remark, isrefunds: ischeck === GRANTED ? 0 : 1 }
}

onOrders(KIND.WISH, {
  shown,
  requirePayable({ prepaidorderid, amount }) {
    if (!prepaidorderid) return
    // Checked again at payment, since things may have changed after the order was made. If staff
    // raise the amount from 20 to 30, the open order for 20 is refused and a new one has to be
    // made.
    const { money } = wishWithExtra(findOrder(prepaidorderid))
    if (money !== amount) refuse('追加款项有变动，请重新付款')
  },
  paid(order) {
    // Setting bkorderid marks the amount as settled, so wishWithExtra refuses another payment.
    // First orders need nothing here.
    const wish = isExtra(order) && wishOf(order)
    if (wish) wish.bkorderid = order.id
  },
  /** A refunded wish also refunds its additional payment. */
  refunded(order) {
    const wish = wishOf(order)
    if (!wish) return
    // If the additional payment alone is refunded, it becomes due again. If the first order is
    // refunded, paid extras are refunded and open ones closed; these take the first branch when
    // they come through here, so the hook doesn't go round in circles.
    if (isExtra(order)) wish.bkorderid = 0
    else extrasOf(wish).forEach((extra) => endOrder(extra, isPaid(extra) ? REFUNDED : CLOSED))
  },
})

/**
 * The label is the name of the remark in error messages, which differs between making and changing
 * a wish.
 */
function wishForm(body: Body, label = '愿望描述'): WishForm {
  const form = {
    phone: text(body.phone).trim(),
    weixin: text(body.weixin).trim(),
    remark: typedText(body.remark, MOST_REMARK, label),
  }
  return VCheck(form, wishRules(label)) ? form : refuse(VError())
}

/**
 * Builds both kinds of order: a first one gets its id in advance, an additional one names the
 * first in prepaidorderid.
 */
const order = (call: Call, amount: number, more: { id?: number; prepaidorderid?: number }) => {
  const line = { itemid: 1, name: '许愿盒', ads: art('shooting-star'), nums: 1, amount }
  return buildOrder(call, { optype: KIND.WISH, title: '许愿盒', items: [line], ...more })
}

/** Returns the wish of an order if an additional payment is due. */
function wishWithExtra(first?: Order): Wish {
  // The first order must be exactly PAID, so a pending refund request blocks the additional
  // payment. An additional order can't have one of its own.
  const wish = first?.status === PAID && !isExtra(first) ? wishOf(first) : undefined
  return wish?.money && !wish.bkorderid ? wish : refuse('该愿望无需补款')
}

/** Creates the additional payment for the user's wish. */
function payExtra(call: Call) {
  // The amount comes from the wish, never from the request. ownOrder keeps users from paying for
  // the orders of others.
  const first = ownOrder(call, number(call.body.orderid))
  const wish = wishWithExtra(first)
  // Closes earlier unpaid attempts, so that nobody pays twice.
  extrasOf(wish).forEach(closeReplacedOrder)
  return order(call, wish.money, { prepaidorderid: first.id })
}

/**
 * A wish is stored as soon as it is ordered; this check keeps it out of the pool and the desk
 * until it is paid, and again after a refund.
 */
const isMade = (wish: Wish) => {
  const made = orderOf(wish)
  return !!made && isStillPaid(made)
}

area({
  '/wishs/stats': () => {
    const made = kept.wishes.filter(isMade)
    // Wishes that weren't granted are visible only to their authors, in their orders.
    const granted = made.filter(({ ischeck }) => ischeck === GRANTED)
    return {
      stats: made.length,
      amount: FEE,
      list: granted.slice(0, SHOWN).map(({ remark }) => remark),
    }
  },

  '/wishs/build': (call) => {
    if (number(call.body.orderid)) return payExtra(call)
    const form = wishForm(call.body)
    // The id is taken first so that the order and the wish can both carry it. The wish is stored
    // after buildOrder, so a failure there leaves no wish behind.
    const id = newOrderId()
    const charge = order(call, FEE, { id })
    kept.wishes.unshift({
      id: nextId('wish'),
      orderid: id,
      ischeck: WAITING,
      money: 0,
      bkorderid: 0,
      ...form,
    })
    return charge
  },

  '/wishs/dosave': ({ me, body }) => {
    const wish = kept.wishes.find(({ id }) => id === number(body.id))
    // Someone else's wish is reported as missing.
    if (!wish || orderOf(wish)?.userid !== me.id) refuse('愿望不存在')
    if (wish.ischeck === GRANTED) refuse('愿望已通过审核，无法修改')
    Object.assign(wish, wishForm(body, '备注'))
  },
})

/* Actions of staff. */

const states = { [WAITING]: '待审核', [GRANTED]: '已接受', [REFUSED]: '已拒绝' }

const madeWish = (id: unknown) =>
  kept.wishes.find((wish) => wish.id === number(id) && isMade(wish)) ?? refuse('愿望不存在')

function tell({ orderid, remark }: Wish, says: string) {
  const { userid, issegs } = findOrder(orderid)!
  sendNotice(userid, says, remark, `/pages/activity/vow_order?id=${orderid}&issegs=${issegs}`)
}

function decide(wish: Wish, ischeck: typeof GRANTED | typeof REFUSED) {
  const order = orderOf(wish)!
  // With a refund request open, neither decision is possible until the request is settled.
  if (order.status !== PAID) refuse('请先处理该订单的退款申请')
  wish.ischeck = ischeck
  // A refusal passes its message to endOrder; an acceptance leaves the order as it is and needs a
  // notice of its own.
  if (ischeck === REFUSED) endOrder(order, REFUNDED, '您的愿望未能实现')
  else tell(wish, `您的愿望${states[ischeck]}`)
}

onClockTick(() => {
  for (const wish of kept.wishes.filter(isMade)) {
    const order = orderOf(wish)!
    // The term runs from the order's stime and includes the last second. A refunded order no
    // longer passes isMade, so the wish isn't picked up again on the next tick.
    if (wish.ischeck === WAITING && order.stime + TERM <= seconds()) {
      endOrder(order, REFUNDED, '您的愿望90天内未能实现')
    }
  }
})

addDesk('wishes', {
  title: '许愿池',
  form: { id: '愿望编号', money: '追加金额' },
  rows: () =>
    kept.wishes.filter(isMade).map((wish) => ({
      id: wish.id,
      text: [
        `${wish.id} · ${publicProfile(orderOf(wish)?.userid ?? 0).nick}`,
        wish.remark,
        `${wish.phone} · ${wish.weixin}`,
        states[wish.ischeck],
        ...(wish.money ? [`追加 ¥${wish.money}${wish.bkorderid ? '（已补款）' : ''}`] : []),
      ].join(' · '),
      actions:
        wish.ischeck === WAITING ? ['接受', '拒绝'] : wish.ischeck === GRANTED ? ['发货'] : [],
    })),
  actions: {
    追加款项({ id, money }) {
      const wish = madeWish(id)
      // Written as a negation so that text that isn't a number is refused too.
      if (!(Number(money) > 0)) refuse('请填写追加金额')
      if (wish.bkorderid) refuse('该愿望已补款')
      // Replaces an earlier amount: 20 followed by 30 makes 30 due, not 50. This is possible until
      // the payment is made.
      wish.money = addMoney(money!)
      tell(wish, '您的愿望需要追加款项')
    },
    接受: ({ id }) => decide(madeWish(id), GRANTED),
    拒绝: ({ id }) => decide(madeWish(id), REFUSED),
    发货({ id }) {
      const order = orderOf(madeWish(id))!
      // Keeps the numbers of several parcels apart: the first has no suffix, the second ends in an
      // extra 1, the third in 2.
      const parcels = order.logistics?.length ?? 0
      shipOrder(order, 'shunfeng', `SF${order.ordersn.slice(-12)}${parcels || ''}`)
    },
  },
})
