import { AsyncLocalStorage } from 'node:async_hooks'
import { lengthObstacle } from '@/libs/lengthObstacle'
import type { UserRecord } from './db'

/** A refusal: the response has this code and text instead of a payload. */
export class Refusal extends Error {
  constructor(
    readonly msg: string,
    readonly code = 1,
    /** Additional fields of the response. */
    readonly more: object = {},
  ) {
    super(msg)
  }
}

export const SIGNED_OUT = 99999

/** Refuses the current request by throwing a `Refusal`. */
export function refuse(msg: string, code?: number, more?: object): never {
  throw new Refusal(msg, code, more)
}

export type Body = Record<string, unknown>

/**
 * Refuses a user who may not see or change the record. After this code, the app also removes what it still shows of the
 * record.
 */
export function refuseAccess(msg = '您暂无权限'): never {
  throw new Refusal(msg, 30999)
}

export interface Call {
  body: Body
  /** The user of the sign-in token. Undefined when signed out. */
  user?: UserRecord
  /** The signed-in user. Reading it refuses the request when nobody is signed in. */
  me: UserRecord
  token: string
  /** The address under which the app reaches the service. */
  origin: string
}

type Handler = (call: Call) => object | void | Promise<object | void>

/** All handlers of the service by path. */
export const handlers: Record<string, Handler> = {}

/**
 * Registers the handlers of an area by path. A handler returns the payload of the response, which is sent with code 0,
 * or refuses the request.
 */
export function area(own: Record<string, Handler>) {
  for (const [path, handler] of Object.entries(own)) {
    handlers[path] = (call) => calls.run(call, () => handler(call))
  }
}

const calls = new AsyncLocalStorage<Call>()

/** The user whose request is being handled. Undefined while staff or the clock trigger a change. */
export const currentUserId = () => calls.getStore()?.user?.id

/* These functions narrow the values of a request to the expected types. */

export const text = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

/**
 * Returns a typed text without surrounding blanks. Refuses a text that is too long, because cutting it would lose
 * content. If its form has several texts, `name` tells the user which one to shorten.
 */
export function typedText(value: unknown, most = 500, name = '内容'): string {
  const words = text(value).trim()
  const obstacle = lengthObstacle(words, most, name)
  return obstacle ? refuse(obstacle) : words
}

/**
 * Returns 0 for anything that is not a number or is too large. The largest valid values are times in milliseconds, with
 * 13 digits.
 */
export function number(value: unknown): number {
  const typed = Number(text(value))
  return Math.abs(typed) < 1e13 ? typed : 0
}

/** Returns the records of a list. Any other entry becomes an empty record. */
export const rowsOf = (value: unknown): Body[] =>
  (Array.isArray(value) ? value : []).map((row: unknown) => ({ ...(row as Body) }))

/** Looks up a key from a request. Inherited properties such as `constructor` are not found. */
export const entryOf = <Entry>(table: Record<string, Entry>, key: unknown): Entry | undefined =>
  Object.hasOwn(table, text(key)) ? table[text(key)] : undefined

/** Whether a path leads to an upload or to one of the app's own pictures. */
export const isOwnFile = (path: string) => /^\/(upfile|static)\//.test(path)

/**
 * Returns the path of an uploaded picture or video. Refuses other addresses: the phones of other users load the file,
 * and a foreign server would learn who views it.
 */
export const uploadOf = (value: unknown, refusal: string): string =>
  isOwnFile(text(value)) ? text(value) : refuse(refusal)

/** Returns the paths of up to nine uploads. */
export const uploadsOf = (value: unknown, refusal = '请重新上传图片'): string[] =>
  (Array.isArray(value) ? value : []).slice(0, 9).map((path) => uploadOf(path, refusal))

/** Converts a time from a form, such as `2026-12-24 18:30`, to seconds. Forms use Shanghai time. */
export function timeOf(value: unknown): number {
  const [typed, day] = /^(\d{4}-\d\d-\d\d)[ T]\d\d:\d\d/.exec(text(value)) ?? []
  const time = Date.parse(`${typed?.replace(' ', 'T')}:00+08:00`)
  // `Date` turns the 31st of February into a day in March.
  const exists = time && new Date(`${day}T00:00Z`).toISOString().startsWith(day!)
  return exists ? time / 1000 : refuse('请填写正确的时间')
}

/** Returns a typed whole number, with 0 for an empty field. Refuses anything else and names the field. */
export function countOf(value: unknown, name: string): number {
  const typed = text(value).trim() || '0'
  return /^\d{1,9}$/.test(typed) ? Number(typed) : refuse(`${name}应为整数`)
}

/**
 * Returns a typed amount in yuan with at most two decimals, and 0 for an empty field. Refuses anything else and names
 * the field.
 */
export function moneyOf(value: unknown, name = '金额'): number {
  const typed = text(value).trim() || '0'
  return /^\d{1,8}(\.\d{1,2})?$/.test(typed)
    ? Number(typed)
    : refuse(`${name}应为数字，最多两位小数`)
}

/**
 * Returns one page of a list: up to `limit` rows from `offset` (or `start`) on. A negative limit returns all of them.
 */
export function page<Row>(rows: readonly Row[], { offset, start, limit }: Body): Row[] {
  const from = Math.max(number(offset ?? start), 0)
  const size = limit === undefined ? 20 : number(limit)
  return size < 0 ? rows.slice(from) : rows.slice(from, from + Math.min(size || 20, 100))
}
