import { expect, test } from 'vitest'
import { cardObstacle, cardTerms } from './cards'

test.each([
  ['any amount', { expire: 1000, lamount: 0 }, 0.01, undefined],
  ['in the last valid second', { expire: 999, lamount: 0 }, 50, undefined],
  ['a second after its expiry', { expire: 998, lamount: 0 }, 50, '已过期'],
  ['exactly the minimum amount', { expire: 1000, lamount: 50 }, 50, undefined],
  ['a cent below the minimum amount', { expire: 1000, lamount: 50 }, 49.99, '不可用'],
  ['expired and below the minimum amount', { expire: 0, lamount: 50 }, 10, '已过期'],
])('whether a card can be used: %s', (_, card, price, obstacle) => {
  expect(cardObstacle(card, price, 999)).toBe(obstacle)
})

test('the conditions of a card include only existing limits', () => {
  expect(cardTerms({ ustype: 0, lamount: 0, mamount: 0 })).toEqual(['通用'])
  expect(cardTerms({ ustype: 2, lamount: 50, mamount: 100 }, { 2: '应援资源' })).toEqual([
    '仅限应援资源使用',
    '满50元可用',
    '最多可抵扣100元',
  ])
})
