/*
 * Checks that leaving a star and coming back neither loses check-ins nor gets around the daily
 * limit.
 */
import { beforeEach, expect, test } from 'vitest'
import { db, resetRecords } from '../../core/db'
import { checkIn, checkInsOf, joinedBy, joinStars } from './stars'

beforeEach(resetRecords)

const { id } = db.users[0]!

test('joining a star again restores the membership and allows no second check-in', () => {
  const [linxia] = joinedBy(id)
  checkIn(id, 1)
  joinStars(id, [2, 5])
  expect(checkInsOf(id, 1)).toEqual([])
  expect(() => checkIn(id, 1)).toThrow('还没有加入')
  checkIn(id, 2)
  checkIn(id, 5)

  joinStars(id, [1, 7])
  expect(joinedBy(id)[0]).toMatchObject({ id: linxia!.id, signeds: Number(linxia!.signeds) + 1 })
  // The restored check-ins still begin with today, so this is refused before the limit of three is
  // counted.
  expect(() => checkIn(id, 1)).toThrow('已经签到过')
  // Switching stars must not allow more check-ins per day.
  expect(() => checkIn(id, 7)).toThrow('每天最多为3位明星签到')
})
