import { expect, test } from 'vitest'
import { repriced } from './checkoutBasket'
import { AUCTION, GOODS, type Project } from './projectRecord'

const item = { id: 7, nums: 2, name: '手幅', icon: '', price: 10, remark: '' }
const goods = { id: 7, name: '手幅', price: 12.5, store: 2 }

test.each<[string, object, string | undefined]>([
  ['costs more', {}, '25.00'],
  ['has ended', { ltime: 0 }, undefined],
  ['has one piece left', { goods: [{ ...goods, store: 1 }] }, undefined],
  ['no longer sells the goods', { goods: [] }, undefined],
  ['has a higher bid', { ostype: AUCTION }, undefined],
  [
    'has new questions for bidders',
    { ostype: AUCTION, isremark: 1, remarks: [{ name: '尺码', isempty: 0 }] },
    '20',
  ],
])('the basket is updated if the project %s meanwhile', (_, now, price) => {
  const before = { ostype: GOODS, ltime: 60, goods: [goods] } as Project
  const basket = { items: [item], price: '20', project: before }
  expect(repriced(basket, { ...before, ...now })?.price).toBe(price)
})
