import { timesMoney } from '@/libs/core/money'
import { records } from './db'
import { addDesk } from './operator'

/** Areas list their goods here, so that the operator can raise a price while a user is about to pay. */

interface Ware {
  price: number
}

const shelves: (() => { name: string; ware: Ware }[])[] = []

/** Adds an area's goods to the operator page, by name. `wares` returns the area's own records. */
export const addToPriceDesk = <Record extends Ware>(
  wares: () => readonly Record[],
  nameOf: (ware: Record) => string,
) => void shelves.push(() => wares().map((ware) => ({ name: nameOf(ware), ware })))

const wares = () => shelves.flatMap((shelf) => shelf())

const before = new Map<Ware, number>()
// A reset restores all prices, also those of records that aren't created again.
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
