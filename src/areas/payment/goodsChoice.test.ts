import { expect, test } from 'vitest'
import { chosenGoods, limitObstacle, type Variant } from './goodsChoice'

const STOCK = '商品库存不足,无法增加了哟!'
const LIMIT = '已达限购上限,不允许购买更多了哟!'

test.each([
  { store: 3, maxbuy: 0, wanted: 3, bought: 90, says: undefined },
  { store: 3, maxbuy: 0, wanted: 4, bought: 0, says: STOCK },
  { store: 9, maxbuy: 5, wanted: 2, bought: 3, says: undefined },
  { store: 9, maxbuy: 5, wanted: 3, bought: 3, says: LIMIT },
  { store: 9, maxbuy: 5, wanted: 5, bought: undefined, says: undefined },
  { store: 1, maxbuy: 1, wanted: 2, bought: 1, says: STOCK },
])(
  'buying $wanted of $store, limit $maxbuy, $bought bought before: $says',
  ({ wanted, bought, says, ...row }) => {
    expect(limitObstacle(row, wanted, bought)).toBe(says)
  },
)

test('the total uses current prices and is exact to the cent', () => {
  const goods = (id: number, price: number) => ({ id, price }) as Variant
  const { items, total, amount } = chosenGoods([goods(7, 9.95), goods(8, 5), goods(9, 100)], {
    7: 3,
    8: 1,
    9: 0,
    // No longer on sale.
    10: 4,
  })
  expect({ ids: items.map((item) => item.goods.id), total, amount }).toEqual({
    ids: [7, 8],
    total: 4,
    amount: 34.85,
  })
})
