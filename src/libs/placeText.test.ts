import { expect, test } from 'vitest'
import { joinPlaces, placeText } from './placeText'

test.each([
  [['浙江省', '杭州市', '西湖区'], '浙江省杭州市西湖区'],
  [['上海市', '上海市', '浦东新区', undefined], '上海市浦东新区'],
  [[undefined, undefined], ''],
])('the names %j are joined to one place', (names, place) => {
  expect(joinPlaces(...names)).toBe(place)
})

test('an address names a municipality once', () => {
  const address = { citykey: '310000', city: '上海市浦东新区', address: '锦绣路 1 号' }
  expect(placeText(address, { 310000: '上海' })).toBe('上海市浦东新区 锦绣路 1 号')
})
