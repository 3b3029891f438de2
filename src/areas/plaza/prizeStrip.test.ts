import { expect, test } from 'vitest'
import { BLANK, newStrip } from './prizeStrip'

test.each([
  [3, 35],
  [10, 35],
  [24, 36],
  [25, 38],
])('each of %i prizes appears once on a strip of %i', (count, length) => {
  const prizes = Array.from({ length: count }, (_, id) => ({ id, name: `${id}`, icon: '' }))
  const strip = newStrip(prizes)
  expect(strip).toHaveLength(length)
  const won = strip.filter((slot) => slot !== BLANK).map(({ id }) => id)
  expect(won.sort((one, other) => one - other)).toEqual(prizes.map(({ id }) => id))
})
