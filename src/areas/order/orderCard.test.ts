import { expect, test, vi } from 'vitest'
import { orderCard } from './orderCard'
import type { OrderLine, OrderRecord } from './orderRecord'

vi.mock('@/platform/pages', () => ({}))

const item: OrderLine = { itemid: 7, name: '小熊', ads: '/bear.png', nums: 3, amount: 30 }
const order = (optype: number, more: Partial<OrderRecord> = {}, line: Partial<OrderLine> = {}) =>
  orderCard({
    optype,
    status: 1,
    title: '一单',
    amount: 30,
    discount: 0,
    refid: 5,
    stime: 1767196800,
    items: [{ ...item, ...line }],
    ...more,
  } as OrderRecord)

test.each<[string, ReturnType<typeof order>, string[]]>([
  ['a plain line', order(1), ['购买数量：3', '购买总价：¥30']],
  [
    'an amount sent as text',
    order(1, {}, { amount: '30' as never }),
    ['购买数量：3', '购买总价：¥30'],
  ],
  [
    'a paid deposit',
    order(5, {}, { bprice: 9.9 }),
    ['购买数量：3', '已付定金：¥30', '需补差价：¥29.70'],
  ],
  [
    'a deposit with its balance',
    order(5, { isprepaid: 2 }, { bprice: 9.9 }),
    ['购买数量：3', '已付定金：¥30', '已补差价：¥29.70'],
  ],
  ['an unpaid deposit', order(5, { status: 0 }, { bprice: 9.9 }), ['购买数量：3', '购买总价：¥30']],
  [
    'merchandise',
    order(3, {}, { desc: '{"remark":"轻放"}' }),
    ['购买数量：3', '购买总价：¥30', '留言备注：轻放'],
  ],
  [
    'a market note',
    order(6, { remark: '' }, { desc: '{"remark":"<b>轻放"}' }),
    ['购买数量：3', '购买总价：¥30', '备注：<b>轻放'],
  ],
  [
    'a market note that was changed',
    order(6, { remark: '不急' }, { desc: '{"remark":"轻放"}' }),
    ['购买数量：3', '购买总价：¥30', '备注：不急'],
  ],
  [
    'a market note that is no JSON',
    order(6, {}, { desc: '轻放' }),
    ['购买数量：3', '购买总价：¥30', '备注：'],
  ],
  [
    'a placement',
    order(7, {}, { reserve: '2020/05/01~2020/05/03' }),
    ['投放时间：2020-05-01 ~ 2020-05-03', '投放数量：3', '投放总价：¥30'],
  ],
])('%s shows its details', (_, { lines }, facts) => {
  expect(lines[0]!.facts.map(({ label, value }) => label + value)).toEqual(facts)
})

test.each([
  [6, { isoptype: 1, isaward: 2 }, '/static/image/market/isWin2.png'],
  [6, { isoptype: 1, isaward: 0 }, undefined],
  [6, { isoptype: 2, isaward: 1 }, '/static/image/market/paysuc.png'],
  [6, { isoptype: 2, isaward: 2 }, undefined],
  [13, { ischeck: 0 }, '/static/image/activity/vov_ischeck0.png'],
  [13, { ischeck: 3 }, undefined],
])('an order of kind %i with %o has the stamp %s', (optype, more, stamp) => {
  expect(order(optype, more).stamp?.picture).toBe(stamp)
})

test.each([
  [2, { idstr: 'a&b' }, { path: '/pages/skill/detail_task', query: { idstr: 'a&b' } }],
  [6, {}, undefined],
  [3, { spuid: 7 }, { path: '/pages/market/custom', query: { spuid: 7 } }],
  [5, {}, { path: '/pages/idols/detail', query: { id: 5 } }],
  [12, { yyaid: 8 }, { path: '/pages/mall/detail', query: { id: 8 } }],
  [15, {}, undefined],
])('goods of kind %i with %o link to their page', (optype, line, goods) => {
  expect(order(optype, {}, line).lines[0]!.goods).toEqual(goods)
})

test('orders without lines, and orders of a kind without special rules', () => {
  expect(order(1, { items: [] })).toMatchObject({ lines: [], count: '共0件物品' })
  expect(order(14, { addtime: '2026-01-01 08:00:00', paytime: '' })).toMatchObject({
    page: '/pages/mine/order/kivbi',
    times: [{ label: '创建时间', value: expect.stringMatching(/01-01 08:00$/) }],
  })
})

test('the total includes additional costs, even if the amount is sent as text', () => {
  expect(order(15, { amount: '10' as never, premoney: 5 }).amount).toBe('¥15')
})
