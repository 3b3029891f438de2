import { IN_REVIEW, isStillPaid, MOST_REMARK, type OrderRecord } from '@/areas/order/orderRecord'
import { latestOrders, orderDetail } from '@/areas/order/orderService'
import { addMoney, formatPrice, getToken, timeStamp } from '@/libs/core'
import { lengthObstacle } from '@/libs/lengthObstacle'
import {
  getStorage,
  removeStorage,
  setStorage,
  watchStorage,
  type Stored,
} from '@/platform/storage'

/** Reason why an entry can't be ordered. */
export interface Obstacle {
  text: string
  /** Page where the user can choose again. Missing if the item is no longer sold. */
  page?: string
}

/** Current price and availability of an entry. Without a price, the entry keeps its old one. */
export interface EntryState {
  price?: number
  obstacle?: Obstacle
  /**
   * The service didn't tell whether the entry is available. An entry that has been checked before keeps its state,
   * because the service also checks the order. For others, the doubt is an obstacle.
   */
  doubt?: Obstacle
}

/** An entry that was checked with the service. */
export type Checked<Entry> = Entry & { obstacle?: Obstacle }

export const GONE: Obstacle = { text: '已下架' }

/**
 * An entry as the cart stores it. It may stay there until its order is paid, and then has the order's number. If the
 * response with the number was lost, it has the time (s) at which the app gave up.
 */
type Kept<Entry> = Entry & { ordersn?: string; lost?: number }

/** Longest time (s) between the creation of an order and the loss of its response. Requests end after a minute. */
const PATIENCE = 90

interface Kind<Entry> {
  /** Storage keys of the cart, of the entries that are being paid for, and of the entries that were not selected. */
  kept: keyof Stored
  paying: keyof Stored
  others: keyof Stored
  keyOf: (entry: Entry) => number
  /** Whether an entry is still the one that was ordered. Compares the keys by default. */
  isSame?: (one: Entry, other: Entry) => boolean
  amountOf: (entry: Entry) => number
  titleOf: (entry: Entry) => string
  remarkOf: (entry: Entry) => string | undefined
  withPrice: (entry: Entry, price: number) => Entry
  /**
   * Requests the current state of entries. Returns a function that gives the state of each requested entry, or null if
   * there was no response.
   */
  look: (entries: Entry[]) => Promise<((entry: Entry) => EntryState | undefined) | null>
  /** The kind of the orders. */
  optype: number
  /** Updates the number on the cart's badge. */
  count: () => void
}

/** Defines a cart and its checkout. The phone's storage keeps both, because another page may take the payment. */
export function defineCart<Entry extends object>({
  kept,
  paying,
  others,
  keyOf,
  isSame = (one, other) => keyOf(one) === keyOf(other),
  amountOf,
  titleOf,
  remarkOf,
  withPrice,
  look,
  optype,
  count,
}: Kind<Entry>) {
  const read = (key: keyof Stored) => {
    const entries = getStorage(key) as Kept<Entry>[] | undefined
    return Array.isArray(entries) ? entries : []
  }

  function setEntries(entries: Entry[]) {
    setStorage(kept, entries as never)
    count()
  }

  watchStorage(kept, count)

  const without = (entry: Entry) => read(kept).filter((other) => keyOf(other) !== keyOf(entry))

  function endCheckout() {
    removeStorage(paying)
    removeStorage(others)
  }

  const note = (ordered: Entry[], order: { ordersn?: string; lost?: number }) =>
    setEntries(
      read(kept).map((entry) =>
        ordered.some((one) => isSame(one, entry)) ? { ...entry, ...order } : entry,
      ),
    )

  /** Looks for orders whose response was lost. The user may have paid for them on the page of the order. */
  async function findLost() {
    const entries = read(kept).filter(({ lost }) => lost)
    const orders = entries.length && (await latestOrders(optype))
    if (!orders) return
    for (const entry of entries) {
      const lost = entry.lost!
      // The newest order comes first. It has replaced the others.
      const order = orders.find(
        ({ stime, items }) =>
          Math.abs(lost - stime) < PATIENCE && items.some(({ itemid }) => itemid === keyOf(entry)),
      )
      // After this time, the request can't have reached the service.
      const isOver = timeStamp() - lost > PATIENCE
      if (order || isOver)
        note([entry], { ordersn: order?.ordersn ?? entry.ordersn, lost: undefined })
    }
  }

  const sumOf = (entries: Entry[]) => formatPrice(addMoney(...entries.map(amountOf)))

  /**
   * Requests the current state of entries. Returns a function that updates an entry, or null if there was no response.
   */
  async function check(entries: Entry[]) {
    const standingOf = await look(entries)
    return (
      standingOf &&
      (<Row extends Entry>(entry: Checked<Row>): Checked<Row> => {
        const standing = standingOf(entry)
        if (!standing) return entry
        const { price, obstacle, doubt } = standing
        const priced = price === undefined ? entry : (withPrice(entry, price) as Row)
        const found = doubt && 'obstacle' in entry ? entry.obstacle : (obstacle ?? doubt)
        return { ...priced, obstacle: found ?? undefined }
      })
    )
  }

  return {
    keyOf,
    sumOf,
    check,
    count,
    setEntries,
    endCheckout,

    /** Returns the entries without the numbers of their orders: an unpaid order doesn't change an entry. */
    entries: () => read(kept).map(({ ordersn: _, lost: __, ...entry }) => entry as Entry),

    /** Whether the cart still contains all these entries. */
    hasAll: (entries: Entry[]) =>
      entries.every((entry) => read(kept).some((one) => isSame(one, entry))),

    /** Appends an entry. Replaces the earlier one with the same key. */
    add: (entry: Entry) => setEntries([...without(entry), entry]),
    remove: (entry: Entry) => setEntries(without(entry)),

    /** Stores the entries that are not part of the payment, including remarks typed for them. */
    keepOthers: (entries: Entry[]) => setStorage(others, entries as never),

    /**
     * Stores the entries for the page that takes their payment, with further data for that page. The storage would drop an
     * `obstacle` that is undefined, and with it the fact that the entry has been checked.
     */
    handOver(entries: Checked<Entry>[], more?: object) {
      const list = entries.map((entry) => ({ ...entry, obstacle: entry.obstacle ?? null }))
      setStorage(paying, { list, price: sumOf(entries), ...more } as never)
    },

    /** Returns updated entries, or null if there was no response. */
    async renew(entries: Entry[]): Promise<Checked<Entry>[] | null> {
      const update = await check(entries)
      return update && entries.map(update)
    },

    /**
     * Returns a message with title and reason for each entry that can't be ordered. A remark that is too long counts
     * only here: its entry has no `obstacle`, so it stays selected and the user can shorten the remark.
     */
    obstaclesOf: (entries: Checked<Entry>[]) =>
      entries.flatMap((entry) => {
        const reason =
          entry.obstacle?.text ?? lengthObstacle(remarkOf(entry) ?? '', MOST_REMARK, '的备注')
        return reason ? `「${titleOf(entry)}」${reason}` : []
      }),

    /** Notes the order of entries that stay in the cart until it is paid. After a lost response, its number is unknown. */
    noteOrder: (ordered: Entry[], ordersn?: string) =>
      note(ordered, ordersn ? { ordersn, lost: undefined } : { lost: timeStamp() }),

    /**
     * Removes entries whose order has been paid since: before the app was restarted, on the page of the order, or on
     * another phone. The screenshot of a transfer counts as a payment, although staff still have to review it.
     */
    async removePaid() {
      if (!getToken()) return
      await findLost()
      const numbers = new Set(read(kept).flatMap(({ ordersn }) => ordersn ?? []))
      const orders = await Promise.all([...numbers].map(orderDetail))
      const isSettled = (order: OrderRecord) => isStillPaid(order) || order.status === IN_REVIEW
      const paid = orders.flatMap((order) => (order && isSettled(order) ? order.ordersn : []))
      if (paid.length) setEntries(read(kept).filter(({ ordersn }) => !paid.includes(ordersn ?? '')))
    },

    /** Removes ordered entries from the cart. Keeps the entries that were not selected or were added meanwhile. */
    removeOrdered(ordered: Entry[]) {
      const typed = read(others)
      endCheckout()
      const left = read(kept).filter((entry) => !ordered.some((one) => isSame(one, entry)))
      setEntries(left.map((entry) => ({ ...entry, ...typed.find((one) => isSame(one, entry)) })))
    },
  }
}

export type Cart<Entry extends object> = ReturnType<typeof defineCart<Entry>>
