import { now } from '@/platform/clock'

const two = (value: number) => String(value).padStart(2, '0')
const SECOND = 1000

/* In seconds, like all times of the service. */
const MINUTE = 60
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR
const CHINA = 8 * HOUR

/** Reads a date text as a time in China. All browsers understand this format. */
const dateInChina = (text: string) => new Date(`${text.replaceAll('-', '/')} GMT+0800`)

/**
 * Converts seconds, milliseconds or a date text into a date. The number of digits tells seconds from milliseconds.
 * Without a time it returns the current one.
 */
function toDate(time?: number | string | null): Date {
  if (!time) return new Date(now())
  const text = String(time)
  if (/^\d+(\.\d+)?$/.test(text)) return new Date(text.length <= 10 ? +text * SECOND : +text)
  // Texts with a time, such as 2020-05-01 07:08:00, come from the service. A day without a time is the same everywhere.
  if (text.includes(' ')) return dateInChina(text)
  // A date without a time would otherwise be midnight in UTC, not in the local time zone.
  return new Date(/^\d{4}-\d\d-\d\d$/.test(text) ? `${text}T00:00` : text)
}

/** Formats a time. The letters Y y m d h i s are replaced, all other characters stay. */
export function dateStr(time?: number | string | null, format = 'Y-m-d'): string {
  const date = toDate(time)
  const year = String(date.getFullYear())
  const parts: Record<string, string> = {
    Y: year,
    y: year.slice(-2),
    m: two(date.getMonth() + 1),
    d: two(date.getDate()),
    h: two(date.getHours()),
    i: two(date.getMinutes()),
    s: two(date.getSeconds()),
  }
  return format.replace(/[Yymdhis]/g, (letter) => parts[letter]!)
}

/** Matches seconds, milliseconds and dates like 2026-12-01. */
const TIME = /^\d{9,}(\.\d+)?$|^\d{4}[-/]\d\d?/

/** Whether the service has already put a time into words, such as "3天前". */
const isInWords = (time?: number | string | null): time is string =>
  typeof time === 'string' && time !== '' && !TIME.test(time)

/**
 * Formats a day for display: 05-01, or 2020-05-01 in another year. A missing time is empty, not today. Use `dateStr` for
 * form fields and requests.
 */
export function dayText(time?: number | string | null): string {
  if (!time) return ''
  if (isInWords(time)) return time
  return dateStr(time, toDate(time).getFullYear() === toDate().getFullYear() ? 'm-d' : 'Y-m-d')
}

/** Formats a day and time for display: 05-01 07:08. */
export function minuteText(time?: number | string | null): string {
  if (!time || isInWords(time)) return dayText(time)
  return `${dayText(time)} ${dateStr(time, 'h:i')}`
}

/** Formats the days of a booking (2020/05/01~2020/05/03) for display. Any other text stays unchanged. */
export const spanText = (days = ''): string =>
  days.replace(/\d{4}\/\d\d\/\d\d/g, (day) => dayText(day)).replace('~', ' ~ ')

/**
 * Formats how long ago a time was: seconds, or a text like 2020-05-01 07:08:00. Returns the day for future days and
 * after 30 days.
 */
export function momentFormatTime(time?: number | string | null): string {
  if (!time || isInWords(time)) return dayText(time)
  const seconds = Number(time)
  const start = Number.isNaN(seconds) ? dateInChina(String(time)).getTime() / SECOND : seconds
  const passed = now() / SECOND - start
  const days = Math.trunc(passed / DAY)
  const hours = Math.trunc(passed / HOUR)
  const minutes = Math.trunc(passed / MINUTE)
  if (days < 0 || days >= 30) return dayText(time)
  if (days > 1) return `${days}天前`
  if (days === 1) return '昨天'
  if (hours >= 1) return `${hours}小时前`
  if (minutes >= 5) return `${minutes}分钟前`
  return '刚刚'
}

/** Returns today as 2020-05-01. */
export const curDate = () => dateStr()

/** Returns the day `daysBack` days before a date, or before today, as 20200501. */
export function getSymd(daysBack = 0, base?: string | number | Date): string {
  const start = base === undefined ? now() : new Date(base).getTime()
  return dateStr(start - daysBack * DAY * SECOND, 'Ymd')
}

/**
 * Returns today, or a later day, as 20200501 in China's time zone. The service uses it for check-ins and bookings, even
 * if the phone is abroad.
 */
export const dayInChina = (ahead = 0) =>
  new Date(now() + (CHINA + ahead * DAY) * SECOND).toISOString().slice(0, 10).replaceAll('-', '')

/** Returns the end of a day in China in milliseconds, by default of today. */
export const midnightInChina = (time?: number | string) =>
  (Math.floor((toDate(time).getTime() / SECOND + CHINA) / DAY + 1) * DAY - CHINA) * SECOND

/** Formats the last minute of a day in China for display, on the same day or some days later: 05-01 23:59. */
export const lastMinuteText = (time: number | string, daysLater = 0) =>
  minuteText(midnightInChina(time) + (daysLater * DAY - MINUTE) * SECOND)

/** Converts a picked local time, such as 2027-03-08 10:05, into China's time zone, which the service expects. */
export const minuteInChina = (picked: string) =>
  new Date(new Date(picked).getTime() + CHINA * SECOND).toISOString().slice(0, 16).replace('T', ' ')

/**
 * Converts a time of the service into the phone's time zone: 2027-03-08 10:05, with or without seconds. Any other text
 * stays unchanged.
 */
export const timeHere = (text: string) =>
  /^\d{4}-\d\d-\d\d \d\d:\d\d(:\d\d)?$/.test(text)
    ? dateStr(text, 'Y-m-d h:i:s').slice(0, text.length)
    : text

/** Formats 20200501 as 2020-05-01. Any other text stays unchanged. */
export function formatDate(value: string | number): string {
  return String(value).replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3')
}

/** Returns the current time in whole seconds. */
export const timeStamp = () => Math.floor(now() / SECOND)

/** Returns the age in whole years from an 18-digit ID number, today or on another day (20200501). */
export function idnoAge(idno: string, today = dateStr(null, 'Ymd')): number {
  const birthday = idno.slice(6, 14)
  const years = Number(today.slice(0, 4)) - Number(birthday.slice(0, 4))
  return today.slice(4) < birthday.slice(4) ? years - 1 : years
}
