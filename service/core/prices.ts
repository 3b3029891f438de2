import { timesMoney } from '@/libs/core/money'
import { records } from './db'
import { addDesk } from './operator'

/** Areas lay out what they sell, and staff make it dearer while somebody is about to pay. */

interface Ware {
  price: number
}

const shelves: (() => { name: string; ware: Ware }[])[] = []

/** Puts what an area sells on the desk: its own records, by name. */
export const sell = <Record extends Ware>(
  wares: () => readonly Record[],
  nameOf: (ware: Record) => string,
) => void shelves.push(() => wares().map((ware) => ({ name: nameOf(ware), ware })))

const wares = () => shelves.flatMap((shelf) => shelf())

const before = new Map<Ware, number>()
// Also what no area makes anew costs again what it did.
records(() => {
  before.forEach((price, ware) => (ware.price = price))
  before.clear()
  return {}
})

addDesk('prices', {
  title: '价格',
  rows: () => wares().map(({ name, ware: { price } }, id) => ({ id, text: `${name} ¥${price}` })),
  actions: {
    涨价({ id }) {
      const { ware } = wares()[Number(id)]!
      if (!before.has(ware)) before.set(ware, ware.price)
      ware.price = timesMoney(ware.price, 1.5)
    },
  },
})
