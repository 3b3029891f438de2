import { expect, test } from 'vitest'
import { repriced } from './checkoutBasket'
import { AUCTION, GOODS, type Project } from './projectRecord'

const item = { id: 7, nums: 2, name: '手幅', icon: '', price: 10, remark: '' }
const goods = { id: 7, name: '手幅', price: 12.5, store: 2 }

test.each<[string, object, string | undefined]>([
  ['costs more', {}, '25.00'],
  ['has ended', { ltime: 0 }, undefined],
  ['has one piece left', { goods: [{ ...goods, store: 1 }] }, undefined],
  ['does not sell it any more', { goods: [] }, undefined],
  ['has a higher bid', { ostype: AUCTION }, undefined],
])('what is paid for when the project %s meanwhile', (_, now, price) => {
  const project = { ostype: GOODS, ltime: 60, goods: [goods], ...now } as Project
  expect(repriced({ items: [item], price: 20 }, project)?.price).toBe(price)
})
