import type { Prize } from '@/state/squareRecord'

/** Strip of the prize machine, a random mix of prizes and blanks. */

export const BLANK: Prize = {
  id: -1,
  icon: '/static/image/index/plaza/noWin.png',
  name: '谢谢参与',
}

/** Index of the slot at which the machine stops. */
export const RESULT = 30

/** Minimum length for a full spin. */
const LEAST = 35

function shuffled<Item>(items: readonly Item[]): Item[] {
  const left = [...items]
  return items.map(() => left.splice(Math.floor(Math.random() * left.length), 1)[0]!)
}

/** Returns the prizes and at least half as many blanks, in random order. */
export function newStrip(prizes: readonly Prize[]): Prize[] {
  const length = Math.max(Math.ceil(prizes.length * 1.5), LEAST)
  return shuffled(Array.from({ length }, (_, place) => prizes[place] ?? BLANK))
}
