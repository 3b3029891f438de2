import { KIND, REFUNDED, UNPAID, type OrderLine } from '@/areas/order/orderRecord'
import { addMoney } from '@/libs/core/money'
import { findOrder, ordersOfKind, type Order } from '../order/orders'
import { joinsOf, type StoredProject } from './projects'

/** What supporters have paid to a project, and what went back to them: the one answer for all who ask. */

interface Payment {
  amount: number
  items: Pick<OrderLine, 'itemid' | 'amount'>[]
}

/** What was paid for an order: itself, and the balance of its deposit. */
export function paymentsFor(order: Order): Order[] {
  const balance = findOrder(Number(order.note?.balance))
  return balance && balance.status > UNPAID ? [order, balance] : [order]
}

/** The payments that count for an order: a balance that went back alone is due again. */
export const standingFor = (order: Order): Order[] =>
  paymentsFor(order).filter(({ status }) => status !== REFUNDED || order.status === REFUNDED)

/** What a project got by an order. The guarantee is none of its business. */
export const paidFor = (order: Order): number =>
  addMoney(...standingFor(order).map(({ amount }) => amount))

/** The payments that stand. Fans without an account here have no orders, and bought one kind of goods. */
export const paidTo = (project: StoredProject): Payment[] =>
  joinsOf(project).flatMap(({ orderid, money, nums }): Payment[] => {
    const order = findOrder(orderid)
    if (order) return paymentsFor(order).filter(({ status }) => status !== REFUNDED)
    const [itemid] = Object.keys(nums).map(Number)
    return [{ amount: money, items: [{ itemid: itemid!, amount: money }] }]
  })

/** The payments that went back. */
export const paidBackBy = ({ id }: StoredProject): Payment[] =>
  ordersOfKind(KIND.FUNDING).filter(
    ({ status, refid, yyaid, note }) =>
      status === REFUNDED && (note?.deposit ? yyaid : refid) === id,
  )

export const sumOf = (payments: Payment[]): number =>
  addMoney(...payments.map(({ amount }) => amount))

/** How much of the payments was for some goods. */
export const sumFor = (itemid: number, payments: Payment[]): number =>
  addMoney(
    ...payments
      .flatMap(({ items }) => items)
      .filter((line) => line.itemid === itemid)
      .map(({ amount }) => amount),
  )

/** How much of it was for sending them. */
export const postageIn = (payments: Payment[]): number =>
  addMoney(sumOf(payments), ...payments.flatMap(({ items }) => items).map(({ amount }) => -amount))
