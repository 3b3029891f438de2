import { KIND, REFUNDED, UNPAID, type OrderLine } from '@/areas/order/orderRecord'
import { addMoney } from '@/libs/core/money'
import { findOrder, ordersOfKind, type Order } from '../order/orders'
import { joinsOf, type StoredProject } from './projects'

/** Payments to a project and refunds from it. All pages derive their amounts from these functions. */

interface Payment {
  amount: number
  items: Pick<OrderLine, 'itemid' | 'amount'>[]
}

/** Returns the payments for an order: the order itself, and the balance of its deposit. */
export function paymentsFor(order: Order): Order[] {
  const balance = findOrder(Number(order.note?.balance))
  return balance && balance.status > UNPAID ? [order, balance] : [order]
}

/** Returns the project's income from an order. The guarantee isn't part of it. */
export const paidFor = (order: Order): number =>
  addMoney(...paymentsFor(order).map(({ amount }) => amount))

/**
 * Returns the payments that weren't refunded. Fans without an account have no orders, and bought one kind of goods
 * each.
 */
export const paidTo = (project: StoredProject): Payment[] =>
  joinsOf(project).flatMap(({ orderid, money, nums }): Payment[] => {
    const order = findOrder(orderid)
    if (order) return paymentsFor(order)
    const [itemid] = Object.keys(nums).map(Number)
    return [{ amount: money, items: [{ itemid: itemid!, amount: money }] }]
  })

/** Returns the refunded payments. */
export const paidBackBy = ({ id }: StoredProject): Payment[] =>
  ordersOfKind(KIND.FUNDING).filter(
    ({ status, refid, yyaid, note }) =>
      status === REFUNDED && (note?.deposit ? yyaid : refid) === id,
  )

export const sumOf = (payments: Payment[]): number =>
  addMoney(...payments.map(({ amount }) => amount))

/** Returns the part of the payments that was for certain goods. */
export const sumFor = (itemid: number, payments: Payment[]): number =>
  addMoney(
    ...payments
      .flatMap(({ items }) => items)
      .filter((line) => line.itemid === itemid)
      .map(({ amount }) => amount),
  )

/** Returns the part of the payments that was for postage. */
export const postageIn = (payments: Payment[]): number =>
  addMoney(sumOf(payments), ...payments.flatMap(({ items }) => items).map(({ amount }) => -amount))
