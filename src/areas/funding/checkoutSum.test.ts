import { expect, test } from 'vitest'
import { guaranteeOf, postageOf } from './checkoutSum'

test.each([
  { isaddress: 1, isRemote: false, costs: 6 },
  { isaddress: 1, isRemote: true, costs: 15 },
  { isaddress: 0, isRemote: true, costs: 0 },
])('isaddress $isaddress, remote $isRemote: postage $costs', ({ isaddress, isRemote, costs }) => {
  expect(postageOf({ isaddress, postage: 6, remtepostage: 15 }, isRemote)).toBe(costs)
})

test.each([
  { price: 40, saferatio: 0.05, reserve: 0, costs: 2 },
  { price: 1.8, saferatio: 0.05, reserve: 0, costs: 0 },
  { price: 2, saferatio: 0.05, reserve: 0, costs: 0.1 },
  { price: 40, saferatio: 0.05, reserve: 20270313, costs: 0 },
  { price: 40, saferatio: 0, reserve: 0, costs: 0 },
])('the guarantee of $saferatio for $price costs $costs', ({ price, costs, ...project }) => {
  expect(guaranteeOf(project, price)).toBe(costs)
})
