import { md5 } from 'js-md5'
import { normalize } from './normalize'

/** Returns a deep copy. */
export function clone<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(clone) as T
  return Object.fromEntries(Object.entries(value).map(([key, part]) => [key, clone(part)])) as T
}

/**
 * Parses the attachments of a record, which are JSON text. Returns an empty record for invalid text. Some services send
 * them parsed.
 */
export function parseAttachments<Parts extends object>(sent?: string | object): Partial<Parts> {
  if (sent && typeof sent === 'object') return sent as Parts
  try {
    const parts: unknown = JSON.parse(sent || '{}')
    normalize(parts)
    return parts && typeof parts === 'object' ? parts : {}
  } catch {
    return {}
  }
}

/** Parses a list of records, which is JSON text. Returns an empty list for invalid text. */
export function parseRows<Row extends object>(text?: string): Row[] {
  const rows: unknown = parseAttachments(text)
  return Array.isArray(rows) ? rows.filter(Boolean) : []
}

/** Parses a list of keys from a page address. Users can edit the address, so invalid text gives an empty list. */
export function parseList(text = '[]'): string[] {
  try {
    const list: unknown = JSON.parse(text)
    return Array.isArray(list) ? list.map(String) : []
  } catch {
    return []
  }
}

/** Encodes a record as a query string. */
export function queryStr(record: Record<string, unknown>): string {
  return Object.entries(record)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
    .join('&')
}

const CHARACTERS = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ'

/**
 * Returns a random text of digits and letters. Some of these texts are secrets, so it uses the cryptographic generator.
 */
export function randStr(length: number): string {
  const numbers = crypto.getRandomValues(new Uint32Array(length))
  return Array.from(numbers, (number) => CHARACTERS[number % CHARACTERS.length]).join('')
}

export const md5Str = (text: string): string => md5(text)

export function sleep(seconds: number): Promise<{ code: 0 }> {
  return new Promise((resolve) => setTimeout(() => resolve({ code: 0 }), seconds * 1000))
}
