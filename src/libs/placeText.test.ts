import { expect, test } from 'vitest'
import { joinPlaces, placeText } from './placeText'

test.each([
  [['浙江省', '杭州市', '西湖区'], '浙江省杭州市西湖区'],
  [['上海市', '上海市', '浦东新区', undefined], '上海市浦东新区'],
  [[undefined, undefined], ''],
])('the names %j are joined to one place', (names, place) => {
  expect(joinPlaces(...names)).toBe(place)
})

test.each([
  [{ citykey: '310000', city: '上海市浦东新区' }, '上海市浦东新区 锦绣路 1 号'],
  [{ citykey: '西藏', city: '拉萨市' }, '西藏拉萨市 锦绣路 1 号'],
  [{ citykey: 0 as unknown as string, city: '杭州市' }, '杭州市 锦绣路 1 号'],
  [{}, ' 锦绣路 1 号'],
])('the place of the address %j is %s', (region, place) => {
  expect(placeText({ ...region, address: '锦绣路 1 号' }, { 310000: '上海' })).toBe(place)
})
