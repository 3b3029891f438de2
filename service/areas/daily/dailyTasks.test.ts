import { DAY } from '@/libs/core/dates'
import { beforeEach, expect, test } from 'vitest'
import { moveClock, resetClock } from '../../core/clock'
import { db, resetRecords } from '../../core/db'
import { walletOf } from '../user/wallet'
import { claimDailyTask, countDailyTask, dailyTasksOf } from './dailyTasks'

beforeEach(() => {
  resetClock()
  resetRecords()
})

const [me, friend] = db.users.map(({ id }) => id) as [number, number]
const VIDEO = 6
const video = (userid = me) => {
  const { csize, wsize } = dailyTasksOf(userid).find(({ taskid }) => taskid === VIDEO)!
  return [csize, wsize]
}

test('a task is paid up to its daily limit, separately for each user and day', () => {
  const before = walletOf(me).last_coin
  countDailyTask(me, 'video')
  expect(claimDailyTask(me, VIDEO)).toBe(2)
  for (let times = 0; times < 5; times++) countDailyTask(me, 'video')
  expect([video(), video(friend)]).toEqual([
    [3, 2],
    [0, 0],
  ])
  expect(claimDailyTask(me, VIDEO)).toBe(4)
  expect(() => claimDailyTask(me, VIDEO)).toThrow()
  expect(walletOf(me).last_coin).toBe(before + 6)

  moveClock(DAY)
  expect(video()).toEqual([0, 0])
})

test('a check-in is paid at once and leaves nothing to claim', () => {
  countDailyTask(me, 'checkIn')
  expect(() => claimDailyTask(me, 5)).toThrow()
})
