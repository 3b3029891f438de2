import { afterEach, expect, test, vi } from 'vitest'
import { missedCard } from './cardBoard'

afterEach(() => vi.restoreAllMocks())

test.each([
  [0, 0, 1],
  [5, 5 / 11, 4],
  [11, 0.999, 10],
  [3, 0.999, 11],
])('the missed prize is never under the turned card %i', (turned, random, card) => {
  vi.spyOn(Math, 'random').mockReturnValue(random)
  expect(missedCard(turned)).toBe(card)
})
