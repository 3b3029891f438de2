import { expect, test } from 'vitest'
import { cardObstacle, cardTerms } from './cards'

test.each([
  ['any amount', { expire: 1000, lamount: 0 }, 0.01, undefined],
  ['in its last second', { expire: 999, lamount: 0 }, 50, undefined],
  ['a second later', { expire: 998, lamount: 0 }, 50, '已过期'],
  ['just enough', { expire: 1000, lamount: 50 }, 50, undefined],
  ['a cent too little', { expire: 1000, lamount: 50 }, 49.99, '不可用'],
  ['neither in time nor enough', { expire: 0, lamount: 50 }, 10, '已过期'],
])('whether a card can be used: %s', (_, card, price, obstacle) => {
  expect(cardObstacle(card, price, 999)).toBe(obstacle)
})

test('a card tells only the limits that it has', () => {
  expect(cardTerms({ ustype: 0, lamount: 0, mamount: 0 })).toEqual(['通用'])
  expect(cardTerms({ ustype: 2, lamount: 50, mamount: 100 }, { 2: '应援资源' })).toEqual([
    '仅限应援资源使用',
    '满50元可用',
    '最多可抵扣100元',
  ])
})
