import type { Prize } from '@/state/squareRecord'

/** The strip of the shake machine, on which prizes stand among blanks. */

export const BLANK: Prize = {
  id: -1,
  icon: '/static/image/index/plaza/noWin.png',
  name: '谢谢参与',
}

/** The place at which the machine stops. */
export const RESULT = 30

/** Long enough for a whole spin. */
const LEAST = 35

function shuffled<Item>(items: readonly Item[]): Item[] {
  const left = [...items]
  return items.map(() => left.splice(Math.floor(Math.random() * left.length), 1)[0]!)
}

/** The prizes and half as many blanks, or more, in any order. */
export function newStrip(prizes: readonly Prize[]): Prize[] {
  const length = Math.max(Math.ceil(prizes.length * 1.5), LEAST)
  return shuffled(Array.from({ length }, (_, place) => prizes[place] ?? BLANK))
}
