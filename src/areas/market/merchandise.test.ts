/*
 * Follows the choice of a variant from the initial selection through taps to the variant that it
 * names, and checks when pieces may go into the cart. The product in these cases lacks some
 * combinations, so a choice can be valid as text and still have no variant. The tables pass their
 * values straight to the rules, without a service or a store.
 */
import { expect, test } from 'vitest'
import {
  cartObstacle,
  chooseValue,
  choiceText,
  firstChoice,
  variantOf,
  type Merchandise,
} from './merchandise'

const [SIZE, COLOUR] = [1, 2]
const [SMALL, LARGE, HUGE, RED, BLUE] = [11, 12, 13, 21, 22]
/**
 * `skus` must match the variants listed below, because the initial choice skips values where it is
 * 0, such as the first size.
 */
const value = (id: number, name: string, skus: number) => ({ id, name, skus })
const variant = (id: number, size: number, colour: number) => ({
  id,
  title: '',
  ads: '',
  desc: '',
  price: 3,
  minbuys: 0,
  attrs: { [SIZE]: [size], [COLOUR]: [colour] },
})

/** There is no variant that is both large and red. */
const banner: Merchandise = {
  spu: { name: '手幅', unit: '条', ads: '', sharetext: '' },
  attrs: [
    {
      id: SIZE,
      name: '尺寸',
      skus: 3,
      items: [value(HUGE, '特大', 0), value(SMALL, '小', 2), value(LARGE, '大', 1)],
    },
    { id: COLOUR, name: '颜色', skus: 3, items: [value(RED, '红', 1), value(BLUE, '蓝', 2)] },
  ],
  skus: [variant(1, SMALL, RED), variant(2, SMALL, BLUE), variant(3, LARGE, BLUE)],
}

test.each([
  ['the initial choice is the first value with a variant', [], '小/红', 1],
  ['choosing a colour keeps the size', [[COLOUR, BLUE]], '小/蓝', 2],
  ['choosing a size also selects a matching colour', [[SIZE, LARGE]], '大/蓝', 3],
  [
    'an unavailable combination has no variant',
    [
      [SIZE, LARGE],
      [COLOUR, RED],
    ],
    '大/红',
    undefined,
  ],
  ['a size without variants can be chosen', [[SIZE, HUGE]], '特大/红', undefined],
])('%s', (_, taps, text, id) => {
  // Replays the taps on the initial choice 小/红. Tapping 大 first gives 大/红, then copies the values
  // of variant 3, which makes it 大/蓝.
  const choice = (taps as [number, number][]).reduce(
    (made, [attribute, tapped]) => chooseValue(banner, made, attribute, tapped),
    firstChoice(banner),
  )
  // Number-like keys are sorted in ascending order, so the size comes before the colour whatever
  // was tapped last.
  expect(choiceText(choice)).toBe(text)
  expect(variantOf(banner, choice)?.id).toBe(id)
})

// An empty choice would otherwise match the first variant, since `every` is true for an empty
// list.
test('a product without attributes has no variant', () => {
  const plain = { ...banner, attrs: [] }
  expect(variantOf(plain, firstChoice(plain))).toBeUndefined()
})

// The number of pieces is checked before the price, and the minimum last. NaN fails the first
// comparison.
test.each([
  [NaN, 3, 0, '请填写数量'],
  [0, 3, 0, '请填写数量'],
  [5, 0, 0, '待协商价格物品不允许添加购物车哟.'],
  [3, 3, 5, '购买数量不能低于最低购买量哟.'],
  [5, 3, 5, undefined],
  [100_000, 3, 5, '一次最多购买99999件'],
])('%d pieces at %d yuan with a minimum of %d: %s', (nums, price, minbuys, obstacle) => {
  expect(cartObstacle({ price, minbuys }, nums)).toBe(obstacle)
})
