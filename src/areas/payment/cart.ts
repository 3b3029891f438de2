import { addMoney, formatPrice } from '@/libs/core'
import { getStorage, removeStorage, setStorage, type Stored } from '@/platform/storage'

/** Why an entry can't be ordered as it stands. */
export interface Obstacle {
  text: string
  /** The page on which it can be chosen anew; none for what nobody can have any more. */
  page?: string
}

/** How an entry stands now. What is gone keeps the price it had. */
export interface Standing {
  price?: number
  obstacle?: Obstacle
}

/** An entry of which the service has told how it stands. */
export type Checked<Entry> = Entry & { obstacle?: Obstacle }

export const GONE: Obstacle = { text: '已下架' }

interface Kind<Entry> {
  /** Where the phone keeps the cart, what of it is being paid for, and what is left out meanwhile. */
  kept: keyof Stored
  paying: keyof Stored
  others: keyof Stored
  keyOf: (entry: Entry) => number
  /** Whether an entry is still the one that was ordered; by its key if nothing else is said. */
  isSame?: (one: Entry, other: Entry) => boolean
  amountOf: (entry: Entry) => number
  titleOf: (entry: Entry) => string
  withPrice: (entry: Entry, price: number) => Entry
  /**
   * Asks how entries stand now, and gives what tells it of each; it knows nothing of those that were not
   * asked about. Null when an answer does not come.
   */
  look: (entries: Entry[]) => Promise<((entry: Entry) => Standing | undefined) | null>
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
  titleOf,
  withPrice,
  look,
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

  const without = (entry: Entry) => read(kept).filter((other) => keyOf(other) !== keyOf(entry))

  function endCheckout() {
    removeStorage(paying)
    removeStorage(others)
  }

  const sumOf = (entries: Entry[]) => formatPrice(addMoney(...entries.map(amountOf)))

  /** Asks how entries stand now, and gives what brings each up to date; null without an answer. */
  async function check(entries: Entry[]) {
    const standingOf = await look(entries)
    return (
      standingOf &&
      (<Row extends Entry>(entry: Row): Checked<Row> => {
        const standing = standingOf(entry)
        if (!standing) return entry
        const { price, obstacle } = standing
        return { ...(price === undefined ? entry : (withPrice(entry, price) as Row)), obstacle }
      })
    )
  }

  return {
    keyOf,
    sumOf,
    check,
    count,
    entries: () => read(kept),
    setEntries,
    endCheckout,

    /** Puts an entry behind the others, in the place of what was there of it. */
    add: (entry: Entry) => setEntries([...without(entry), entry]),
    remove: (entry: Entry) => setEntries(without(entry)),

    /** Something is being paid for. The others stay, with what was typed about them. */
    keepOthers: (entries: Entry[]) => setStorage(others, entries as never),

    /** Hands entries to the page that takes their payment, with what else it has to know. */
    handOver: (entries: Entry[], more?: object) =>
      setStorage(paying, { list: entries, price: sumOf(entries), ...more } as never),

    /** Entries as they stand now; null without an answer. */
    async renew(entries: Entry[]): Promise<Checked<Entry>[] | null> {
      const update = await check(entries)
      return update && entries.map(update)
    },

    /** What of some entries can't be ordered as it stands, by name. */
    obstaclesOf: (entries: Checked<Entry>[]) =>
      entries.flatMap((entry) =>
        entry.obstacle ? `「${titleOf(entry)}」${entry.obstacle.text}` : [],
      ),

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
