import { AsyncLocalStorage } from 'node:async_hooks'
import type { UserRecord } from './db'

/** A refusal: the code and text that the app gets instead of a payload. */
export class Refusal extends Error {
  constructor(
    readonly msg: string,
    readonly code = 1,
    /** What else the answer has. */
    readonly more: object = {},
  ) {
    super(msg)
  }
}

export const SIGNED_OUT = 99999

/** Refuses a call; nothing after it happens. */
export function refuse(msg: string, code?: number, more?: object): never {
  throw new Refusal(msg, code, more)
}

export type Body = Record<string, unknown>

export interface Call {
  body: Body
  /** Who sent the call, by its token; nobody when signed out. */
  user?: UserRecord
  /** The sender, for calls that need one: it refuses those of nobody. */
  me: UserRecord
  /** The sign-in token of the call. */
  token: string
  /** Address under which the app reaches the service. */
  origin: string
}

type Handler = (call: Call) => object | void | Promise<object | void>

/** Every handler of the service by its path. */
export const handlers: Record<string, Handler> = {}

/**
 * Puts up the handlers of one area by their path. A handler gives the payload of the reply, which goes
 * out with code 0, or refuses.
 */
export function area(own: Record<string, Handler>) {
  for (const [path, handler] of Object.entries(own)) {
    handlers[path] = (call) => calls.run(call, () => handler(call))
  }
}

const calls = new AsyncLocalStorage<Call>()

/** The user whose call is being answered; nobody while staff or time do something. */
export const caller = () => calls.getStore()?.user?.id

/* What comes over the wire is narrowed here, once. */

export const text = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

/**
 * What somebody has written, without the blanks around it. More than its field takes is refused, for what was
 * cut off would be missed.
 */
export function wordsOf(value: unknown, most = 500): string {
  const words = text(value).trim()
  // An emoticon is one character, as in the fields.
  return [...words].length <= most ? words : refuse(`内容不能超过${most}字`)
}

/** Letters are none, and so is what is larger than anything here: a time in milliseconds has 13 digits. */
export function number(value: unknown): number {
  const typed = Number(text(value))
  return Math.abs(typed) < 1e13 ? typed : 0
}

/** The records of a list. Whatever else stands in it counts as an empty one. */
export const rowsOf = (value: unknown): Body[] =>
  (Array.isArray(value) ? value : []).map((row: unknown) => ({ ...(row as Body) }))

/** What a table has under a key that was sent. `constructor` is in none. */
export const entryOf = <Entry>(table: Record<string, Entry>, key: unknown): Entry | undefined =>
  Object.hasOwn(table, text(key)) ? table[text(key)] : undefined

/** Whether a path leads to an upload or to a picture of the app, and not elsewhere. */
export const isOwnFile = (path: string) => /^\/(upfile|static)\//.test(path)

/**
 * The path of a picture or film that somebody has uploaded. Others' phones ask for it: one that lay elsewhere
 * would tell that place who looks.
 */
export const uploadOf = (value: unknown, refusal: string): string =>
  isOwnFile(text(value)) ? text(value) : refuse(refusal)

/** At most nine of them. */
export const uploadsOf = (value: unknown, refusal = '请重新上传图片'): string[] =>
  (Array.isArray(value) ? value : []).slice(0, 9).map((path) => uploadOf(path, refusal))

/** A time as the forms write it, such as `2026-12-24 18:30`, in seconds. The app's people live by Shanghai time. */
export function timeOf(value: unknown): number {
  const [typed, day] = /^(\d{4}-\d\d-\d\d)[ T]\d\d:\d\d/.exec(text(value)) ?? []
  const time = Date.parse(`${typed?.replace(' ', 'T')}:00+08:00`)
  // The 31st of February would be a day in March.
  const exists = time && new Date(`${day}T00:00Z`).toISOString().startsWith(day!)
  return exists ? time / 1000 : refuse('请填写正确的时间')
}

/** A whole number from 0 on, as it was typed; an empty one is 0. Anything else is refused, by its name. */
export function countOf(value: unknown, name: string): number {
  const typed = text(value).trim() || '0'
  return /^\d{1,9}$/.test(typed) ? Number(typed) : refuse(`${name}应为整数`)
}

/** A sum in yuan as it was typed, in whole cents; an empty one is 0. Anything else is refused, by its name. */
export function moneyOf(value: unknown, name = '金额'): number {
  const typed = text(value).trim() || '0'
  return /^\d{1,8}(\.\d{1,2})?$/.test(typed)
    ? Number(typed)
    : refuse(`${name}应为数字，最多两位小数`)
}

/** The rows of a page: from `offset` (or `start`) on, at most `limit`; all for a negative limit. */
export function page<Row>(rows: readonly Row[], { offset, start, limit }: Body): Row[] {
  const from = Math.max(number(offset ?? start), 0)
  const size = limit === undefined ? 20 : number(limit)
  return size < 0 ? rows.slice(from) : rows.slice(from, from + Math.min(size || 20, 100))
}
