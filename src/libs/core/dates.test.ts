/*
 * Checks the date helpers against a clock that stands still at noon on 20 May 2026, so that
 * "today" and "ago" have constant results. The hooks set this clock before a test and undo it
 * afterwards, together with any time zone that the test has stubbed. Tests that stub `TZ` show
 * which results move with the phone's zone and which stay tied to China.
 */
import { DAY, HOUR } from '@/libs/core/dates'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  dateStr,
  dayText,
  dayInChina,
  formatDate,
  getSymd,
  idnoAge,
  lastMinuteText,
  midnightInChina,
  minuteInChina,
  minuteText,
  momentFormatTime,
  timeHere,
} from './dates'

/**
 * Months count from 0, so 4 is May. This is noon in the zone in which the tests start, and it must
 * be UTC+8: `2026-05-20 11:00:00` is read as China time and expected to be one hour ago.
 */
const NOW = new Date(2026, 4, 20, 12, 0, 0)
const seconds = (date: Date) => date.getTime() / 1000

beforeEach(() => vi.useFakeTimers({ now: NOW }))
afterEach(() => {
  vi.useRealTimers()
  // Without this, a stubbed `TZ` would stay in force for the tests that follow.
  vi.unstubAllEnvs()
})

test.each([
  [seconds(new Date(2020, 4, 1, 7, 8, 9)), 'y/m/d h:i:s', '20/05/01 07:08:09'],
  [new Date(2020, 4, 1).getTime(), 'Y-m-d', '2020-05-01'],
  ['2020-05-01', 'Y-m-d h:i', '2020-05-01 00:00'],
  [0, 'Ymd', '20260520'],
])('%s in the format %s is %s', (time, format, text) => {
  // Up to ten digits are read as seconds, more as milliseconds. 0 counts as no time, so it gives
  // the current day.
  expect(dateStr(time, format)).toBe(text)
})

test('the year is shown only if it is not the current one', () => {
  expect(minuteText('2026-05-01 07:08:09')).toBe('05-01 07:08')
  expect(minuteText(seconds(new Date(2025, 11, 31, 23, 59)))).toBe('2025-12-31 23:59')
})

test.each(['3天前', '12月1日', '昨天 07:08'])(
  'a time that is already in words stays unchanged: %s',
  (time) => {
    const written = [dayText, minuteText, momentFormatTime, timeHere].map((write) => write(time))
    expect(written).toEqual([time, time, time, time])
  },
)

test('a missing time is not shown as today', () => {
  expect([dayText(null), minuteText(0), momentFormatTime(0), momentFormatTime()]).toEqual([
    '',
    '',
    '',
    '',
  ])
})

const MINUTE = 60

test.each([
  [4 * MINUTE, '刚刚'],
  [5 * MINUTE, '5分钟前'],
  [23 * HOUR, '23小时前'],
  [24 * HOUR, '昨天'],
  [47 * HOUR, '昨天'],
  [2 * DAY, '2天前'],
  [29 * DAY, '29天前'],
  [30 * DAY, '04-20'],
  [-1 * HOUR, '刚刚'],
  [-2 * DAY, '05-22'],
  [365 * DAY, '2025-05-20'],
])('%i seconds ago is shown as %s', (passed, text) => {
  // Whole days are cut towards zero: 47 hours make 1 day, hence 昨天. One hour ahead gives -0 days,
  // which is not below 0, and so ends at 刚刚, while two days ahead gives -2 and shows the day.
  expect(momentFormatTime(seconds(NOW) - passed)).toBe(text)
})

test.each([
  ['Asia/Shanghai', '2026-05-20 02:30:45', '05-20 02:30', '2026-05-20 02:30:45'],
  ['Asia/Tokyo', '2026-05-20 23:30', '05-21 00:30', '2026-05-21 00:30'],
  ['Europe/London', '2026-01-01 07:08', '2025-12-31 23:08', '2025-12-31 23:08'],
  ['America/Los_Angeles', '2026-05-20 02:30:45', '05-19 11:30', '2026-05-19 11:30:45'],
  // On this day the clocks there skip the hour after 2:00.
  ['America/Los_Angeles', '2027-03-14 02:30', '2027-03-13 10:30', '2027-03-13 10:30'],
])('in %s, the service’s time %s is shown as %s', (zone, time, text, long) => {
  vi.stubEnv('TZ', zone)
  // `timeHere` cuts its result to the length of the input, so seconds appear only if the input had
  // them.
  expect([minuteText(time), timeHere(time)]).toEqual([text, long])
})

test.each([
  ['Asia/Shanghai', '05-23 23:59'],
  ['Asia/Tokyo', '05-24 00:59'],
  ['Europe/London', '05-23 16:59'],
  ['America/Los_Angeles', '05-23 08:59'],
])('in %s, days and picked times stay the same', (zone, lastMinute) => {
  vi.stubEnv('TZ', zone)
  expect([dayText('2026-05-18'), dayText('2026/05/18')]).toEqual(['05-18', '05-18'])
  expect(timeHere(minuteInChina('2026-12-31 20:15'))).toBe('2026-12-31 20:15')
  // The day ends at 05-21 00:00 in China; three days more and one minute less give 05-23 23:59
  // there, which is 00:59 on 05-24 in Tokyo.
  expect(lastMinuteText('2026-05-20 00:30', 3)).toBe(lastMinute)
  const times = ['2026-05-20 11:00:00', '2026/05/20 11:55', '2026/05/18']
  expect(times.map((time) => momentFormatTime(time))).toEqual(['1小时前', '5分钟前', '2天前'])
})

test('counting back days crosses the end of a month', () => {
  expect(getSymd(1, '2020-03-01')).toBe('20200229')
  expect(getSymd()).toBe('20260520')
})

test.each([
  ['2026-12-31T15:59:59Z', '20261231', '20270101'],
  ['2026-12-31T16:00:00Z', '20270101', '20270102'],
  ['2028-02-28T12:00:00Z', '20280228', '20280229'],
])('at %s it is %s in China', (time, today, tomorrow) => {
  vi.setSystemTime(time)
  expect([dayInChina(), dayInChina(1)]).toEqual([today, tomorrow])
  // The end of a day is already the first moment of the next one, so moving the clock there must
  // change the date.
  vi.setSystemTime(midnightInChina())
  expect(dayInChina()).toBe(tomorrow)
})

test('only eight digits are formatted as a day', () => {
  expect(formatDate(20200501)).toBe('2020-05-01')
  expect(formatDate('2020-05-01')).toBe('2020-05-01')
})

test('the age increases on the birthday', () => {
  // Characters 7 to 14 hold the birthday. 0520 is not before 0520, so the year counts; with 0521
  // it does not yet.
  expect(idnoAge('110101200005201234')).toBe(26)
  expect(idnoAge('110101200005211234')).toBe(25)
})
