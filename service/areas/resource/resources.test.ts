import { beforeEach, expect, test } from 'vitest'
import { selectedDays } from '@/areas/resource/booking'
import { getSymd } from '@/libs/core/dates'
import { db, resetRecords } from '../../core/db'
import { priceEntry, releaseDays, resources, takeDays } from './resources'

beforeEach(resetRecords)

const [fan, , head] = db.users
const find = (title: string) => resources.list.find((row) => row.title.includes(title))!

test('only certified stations pay the partner price, exact to the cent', () => {
  const { id, price, hzprice } = find('回民街')
  expect([price, hzprice]).toEqual([0.7, 0.58])
  expect([undefined, fan, head].map((user) => priceEntry(id, 3, 429, user))).toEqual([
    900.9, 900.9, 746.46,
  ])
})

test('withdrawn and negotiable placements have no price', () => {
  const offered = find('人民广场站')
  expect(priceEntry(offered.id, 2, 1)).toBe(9600)
  offered.withdrawn = true
  for (const { id } of [offered, find('黄浦江畔'), { id: 0 }]) expect(priceEntry(id, 2, 1)).toBe(-1)
})

const span = (first: number, last = first) =>
  selectedDays(Number(getSymd(-first)), Number(getSymd(-last))).select

test('a day has one buyer until their order releases it', () => {
  const { id } = find('户外大屏')
  expect(takeDays(id, span(3, 5), 1, 1)).toBe(3)
  expect(() => takeDays(id, span(5, 6), 1, 2)).toThrow()
  expect(takeDays(id, span(6), 1, 2)).toBe(1)
  releaseDays(1)
  expect(takeDays(id, span(4), 1, 3)).toBe(1)
})

test('placements sold by quantity have many buyers a day, each with a minimum quantity', () => {
  const { id, minsize } = find('咖啡杯套')
  expect(takeDays(id, span(3), minsize, 1)).toBe(1)
  expect(takeDays(id, span(3), minsize, 2)).toBe(1)
  expect(() => takeDays(id, span(3), minsize - 1, 3)).toThrow()
  expect(() => takeDays(id, span(0, 3), minsize, 3)).toThrow()
})
