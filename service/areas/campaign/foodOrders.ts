/*
 * Prices a fan's choice of pet food from a fixed table and turns it into the content of an order.
 * `foodOrder` takes the amount from `config`, not from the request, and stores the grams in the
 * order's note. `weightOf` reads those grams back, and `isFood` uses them to tell food orders from
 * other orders of the same kind.
 */
import { KIND } from '@/areas/order/orderRecord'
import type { FoodChoice, FoodConfig } from '@/areas/campaign/petFoodRecord'
import { entryOf, number, refuse } from '../../core/area'
import { art } from '../../core/db'
import { organizations } from '../charity/catalogue'
import type { Order } from '../order/orders'

/** The pet food on offer, and the orders for it. */

/** The organization that looks after the pets. */
export const RESCUERS = organizations.find(({ title }) => title.includes('流浪动物'))!

export const config: FoodConfig = {
  days: { 1: '3天', 2: '10天', 3: '30天' },
  ftype: { 1: '猫粮', 2: '狗粮' },
  datas: {
    1: {
      1: { amount: 15, weight: 600 },
      2: { amount: 48, weight: 2000 },
      3: { amount: 138, weight: 6000 },
    },
    2: {
      1: { amount: 20, weight: 1000 },
      2: { amount: 58, weight: 3000 },
      3: { amount: 168, weight: 9000 },
    },
  },
  fratio: 5,
  sratio: 2,
}

const PICTURES: Record<string, string> = { 1: art('cat-face'), 2: art('dog-face') }

/** Returns the content of an order for pet food. */
export function foodOrder({ ftype, days }: FoodChoice, starid: number, email = '') {
  // An unknown type falls back to an empty table, so a wrong type and a wrong period end in the
  // same refusal. Type 1 with days 2 gives 48 and 2000 grams.
  const { amount, weight } =
    entryOf(entryOf(config.datas, ftype) ?? {}, days) ?? refuse('请选择要捐赠的口粮')
  const name = `${config.ftype[ftype]} ${config.days[days]}`
  const line = { itemid: number(ftype), name, ads: PICTURES[ftype]!, nums: 1, amount }
  return {
    optype: KIND.PETS,
    title: '毛孩子的一餐',
    items: [line],
    starid,
    note: { weight, email },
  }
}

/**
 * An order without a note or a weight counts as 0 grams, which makes `isFood` false for it.
 */
export const weightOf = ({ note }: Order) => Number(note?.weight ?? 0)
export const isFood = (order: Order) => weightOf(order) > 0
