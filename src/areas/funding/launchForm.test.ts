import { expect, test } from 'vitest'
import {
  goodsObstacle,
  newForm,
  newGoods,
  remarksObstacle,
  sentGoods,
  type GoodsForm,
} from './launchForm'

const PRICE = '价格应在0.01-99999之间'
const STOCK = '库存数量应在1-99999之间'
const row = (fields: Partial<GoodsForm>): GoodsForm => ({
  ...newGoods(),
  name: '礼包A',
  store: '3',
  price: '12.5',
  icon: '/upfile/a.png',
  ...fields,
})
const codes = (data: string, store = '3') => row({ isvirtual: 1, data, store })

test.each<[Partial<GoodsForm>, string | undefined]>([
  [row({}), undefined],
  [row({ price: '0.01' }), undefined],
  [row({ price: 99999 }), undefined],
  [row({ price: '0.009' }), PRICE],
  [row({ price: '100000' }), PRICE],
  [row({ price: '.5' }), PRICE],
  [row({ price: '1e2' }), PRICE],
  [row({ price: '' }), PRICE],
  [row({ store: 0 }), STOCK],
  [row({ name: '', price: '' }), '寄卖商品名称不能为空'],
  [row({ icon: '' }), '请上传寄卖物品图片哟'],
  [codes('A\n B\n\nC '), undefined],
  [codes('A\nA\nB'), '商品激活码序列不能有相同的行哟.'],
  [codes('A\nB'), '商品数量与虚拟商品激活码行数不一致！'],
  [codes(''), '请输入虚拟商品信息'],
  [row({ isvirtual: 1, isonlyone: 1, store: 99999, data: '网盘链接' }), undefined],
])('goods %o: %s', (goods, says) => {
  expect(goodsObstacle([row({}), goods as GoodsForm])?.error).toBe(says)
})

test('codes are sent one per line, without blanks', () => {
  expect(sentGoods([codes('A\n B\n\nC ')])[0]!.data).toBe('A\nB\nC')
})

test('the first question without a name is reported, if questions are switched on', () => {
  const remarks = [
    { name: '微博ID', isempty: 0 },
    { name: '', isempty: 1 },
  ]
  expect(remarksObstacle({ isremark: 1, remarks })?.error).toBe('自定义备注2未填写备注名称')
  expect(remarksObstacle({ isremark: 0, remarks })).toBeUndefined()
})

test('a new project runs for a week from the current minute, and has its own code', () => {
  const now = new Date(2027, 2, 1, 10, 5, 40).getTime()
  expect(newForm(now)).toMatchObject({ start: '2027-03-01 10:05', expire: '2027-03-08 10:05' })
  expect(newForm(now).cryptcode).toMatch(/^\w{8}$/)
})
