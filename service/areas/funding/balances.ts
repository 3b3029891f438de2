import { BALANCE_DUE, KIND, PAID, REFUNDED } from '@/areas/order/orderRecord'
import { addMoney, priceText, timesMoney } from '@/libs/core/money'
import { area, refuse } from '../../core/area'
import {
  buildOrder,
  changeOrder,
  findOrder,
  closeReplacedOrder,
  newOrderId,
  onOrders,
  ordersOfKind,
  ownOrder,
  notify,
  type Order,
} from '../order/orders'
import { funding, projectOf, type StoredProject } from './projects'
import { paymentsFor } from './takings'

/**
 * Deposit goods. After the station has set the balance for each piece, every supporter pays it with a separate order
 * that belongs to the order of the deposit. Both are refunded together.
 */

const NONE = 0
const SETTLED = 2
const OPEN = 3

function balanceOf(order: Order) {
  const { goods } = projectOf(order.refid)
  const goodsOf = (itemid: number) => goods.find(({ id }) => id === itemid)
  const items = order.items.map((line) => ({ ...line, bprice: goodsOf(line.itemid)?.bprice ?? 0 }))
  const prepaidAmount = addMoney(...items.map(({ bprice, nums }) => timesMoney(bprice, nums)))
  const hasDeposit = items.some(({ itemid }) => goodsOf(itemid)?.isprepaid)
  const due = paymentsFor(order).length > 1 ? SETTLED : BALANCE_DUE
  return { items, prepaidAmount, isprepaid: !hasDeposit ? NONE : prepaidAmount ? due : OPEN }
}

/** Notifies the buyer of the balance, if one is due. */
function askForBalance(order: Order) {
  const { isprepaid, prepaidAmount } = balanceOf(order)
  if (isprepaid === BALANCE_DUE) notify(order, 'balanceDue', priceText(prepaidAmount))
}

/**
 * Notifies the buyers after the station has set the balances. Buyers with a pending refund request are notified when
 * the request ends and the order continues.
 */
export function askForBalances({ id }: StoredProject) {
  for (const order of ordersOfKind(KIND.FUNDING)) {
    if (order.refid === id && order.status === PAID && !order.unlisted) askForBalance(order)
  }
}

onOrders(KIND.FUNDING, {
  about: ({ unlisted }) => !unlisted,
  shown: balanceOf,
  // The balances may have been set before the purchase.
  paid: askForBalance,
  refunded(order) {
    const [, balance] = paymentsFor(order)
    if (balance) changeOrder(balance, { status: REFUNDED })
  },
  resumed: askForBalance,
})

onOrders(KIND.FUNDING, {
  about: ({ note }) => !!note?.deposit,
  requirePayable({ note }) {
    if (findOrder(Number(note!.deposit))?.status !== PAID) refuse('该订单无需补款')
  },
  paid({ note, amount }) {
    const join = funding.joins.find(({ orderid }) => orderid === note!.deposit)!
    join.money = addMoney(join.money, amount)
  },
  refunded: () => refuse('差价随定金一起退款，请在定金的订单中操作'),
})

area({
  '/idols/join/prepaid': (call) => {
    const order = ownOrder(call)
    if (order.optype !== KIND.FUNDING || order.status !== PAID) refuse('该订单无需补款')
    const { isprepaid, items } = balanceOf(order)
    if (isprepaid !== BALANCE_DUE) refuse('该订单无需补款')
    const former = findOrder(Number(order.note?.balance))
    const id = newOrderId()
    const answer = buildOrder(call, {
      id,
      optype: KIND.FUNDING,
      title: `${order.title}（差价）`,
      items: items
        .filter(({ bprice }) => bprice)
        .map((line) => ({ ...line, amount: timesMoney(line.bprice, line.nums) })),
      starid: order.starid,
      yyaid: order.refid,
      unlisted: true,
      note: { deposit: order.id },
    })
    // Only the newest payment can still succeed.
    if (former) closeReplacedOrder(former)
    changeOrder(order, { note: { ...order.note, balance: id } })
    return answer
  },
})
