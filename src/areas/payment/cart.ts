import { addMoney, formatPrice } from '@/libs/core'
import { getStorage, removeStorage, setStorage, type Stored } from '@/platform/storage'

/** Prices by the key of an entry. What is missing, or below zero, can't be ordered any more. */
export type Prices = Record<string, number | string | undefined>

interface Kind<Entry> {
  /** Where the phone keeps the cart, what of it is being paid for, and what is left out meanwhile. */
  kept: keyof Stored
  paying: keyof Stored
  others: keyof Stored
  keyOf: (entry: Entry) => number
  /** Whether an entry is still the one that was ordered; by its key if nothing else is said. */
  isSame?: (one: Entry, other: Entry) => boolean
  amountOf: (entry: Entry) => number
  withPrice: (entry: Entry, price: number) => Entry
  /** Asks what entries cost now; null when the answer does not come. */
  findPrices: (entries: Entry[]) => Promise<Prices | null>
  /** Counts the cart anew, for its badge. */
  count: () => void
}

/**
 * A cart, and the way out of it into an order. It lies in the phone's storage, and so does what is being
 * paid for: the payment may go on on another page.
 */
export function defineCart<Entry extends object>({
  kept,
  paying,
  others,
  keyOf,
  isSame = (one, other) => keyOf(one) === keyOf(other),
  amountOf,
  withPrice,
  findPrices,
  count,
}: Kind<Entry>) {
  const read = (key: keyof Stored) => {
    const entries = getStorage(key) as Entry[] | undefined
    return Array.isArray(entries) ? entries : []
  }

  function setEntries(entries: Entry[]) {
    setStorage(kept, entries as never)
    count()
  }

  function endCheckout() {
    removeStorage(paying)
    removeStorage(others)
  }

  const sumOf = (entries: Entry[]) => formatPrice(addMoney(...entries.map(amountOf)))

  /** Entries with their prices, without those that can't be ordered any more. */
  const priced = <Row extends Entry>(entries: Row[], prices: Prices) =>
    entries.flatMap((entry) => {
      const price = Number(prices[keyOf(entry)] ?? -1)
      return price < 0 ? [] : [withPrice(entry, price) as Row]
    })

  return {
    keyOf,
    sumOf,
    findPrices,
    priced,
    count,
    entries: () => read(kept),
    setEntries,
    endCheckout,

    /** Puts an entry behind the others, in the place of what was there of it. */
    add: (entry: Entry) =>
      setEntries([...read(kept).filter((other) => keyOf(other) !== keyOf(entry)), entry]),

    /** Something is being paid for. The others stay, with what was typed about them. */
    keepOthers: (entries: Entry[]) => setStorage(others, entries as never),

    /** Hands entries to the page that takes their payment, with what else it has to know. */
    handOver: (entries: Entry[], more?: object) =>
      setStorage(paying, { list: entries, price: sumOf(entries), ...more } as never),

    /** Entries at the prices of now, without those that can't be ordered any more; null without an answer. */
    async reprice(entries: Entry[]): Promise<Entry[] | null> {
      const prices = await findPrices(entries)
      return prices && priced(entries, prices)
    },

    /** An order has them: only what was left out, or came in meanwhile, stays in the cart. */
    leave(ordered: Entry[]) {
      const typed = read(others)
      endCheckout()
      const left = read(kept).filter((entry) => !ordered.some((one) => isSame(one, entry)))
      setEntries(left.map((entry) => typed.find((one) => isSame(one, entry)) ?? entry))
    },
  }
}

export type Cart<Entry extends object> = ReturnType<typeof defineCart<Entry>>
