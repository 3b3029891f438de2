/** Values that the phone can't store, because its storage is full or disabled. They last until the app is closed. */
const unkept = new Map<string, string>()

/**
 * Keys with the types of their values. An area adds its own where it defines them:
 *
 *     declare module '@/platform/storage' { interface Stored { … } }
 */
export interface Stored {
  /** Id of this installation. */
  _UUID_: string
}

function read(key: string): string | null {
  try {
    return unkept.get(key) ?? localStorage.getItem(key)
  } catch {
    return null
  }
}

export function getStorage<Key extends keyof Stored>(key: Key): Stored[Key] | undefined {
  const text = read(key)
  if (text === null) return undefined
  try {
    return JSON.parse(text) as Stored[Key]
  } catch {
    return undefined
  }
}

/** Copies of responses that the app can load again. If the storage is full, they make room for other values. */
const SPARE: keyof Stored = '_CACHED_'

function write(key: string, text: string) {
  try {
    localStorage.setItem(key, text)
  } catch {
    localStorage.removeItem(SPARE)
    localStorage.setItem(key, text)
  }
}

export function setStorage<Key extends keyof Stored>(key: Key, value: Stored[Key] | undefined) {
  if (value === undefined) return removeStorage(key)
  const text = JSON.stringify(value)
  try {
    write(key, text)
    unkept.delete(key)
  } catch {
    // The old value must not reappear at the next start.
    removeStorage(key)
    unkept.set(key, text)
  }
}

export function removeStorage(key: string) {
  unkept.delete(key)
  try {
    localStorage.removeItem(key)
  } catch {
    // Without storage there is nothing to remove.
  }
}

/** Removes all keys except `kept`. */
export function clearStorage(kept: readonly (keyof Stored)[]) {
  const keys = [...unkept.keys()]
  try {
    keys.push(...Object.keys(localStorage))
  } catch {
    // Without storage there is nothing to remove.
  }
  for (const key of keys) if (!kept.some((other) => other === key)) removeStorage(key)
}

/** Reads a value and removes it. A page must not receive the same data from another page twice. */
export function takeStorage<Key extends keyof Stored>(key: Key): Stored[Key] | undefined {
  const value = getStorage(key)
  removeStorage(key)
  return value
}

/*
 * Values that the open pages need again after a reload: one record for each page, from bottom to top. They are in the
 * session's storage, because each window of the app has its own pages.
 */

const PAGES = '_PAGES_'
type PageValues = Record<string, unknown>

function readPages(): (PageValues | null)[] {
  try {
    return JSON.parse(sessionStorage.getItem(PAGES) ?? '[]') as (PageValues | null)[]
  } catch {
    return []
  }
}

function writePages(pages: (PageValues | null)[]) {
  try {
    sessionStorage.setItem(PAGES, JSON.stringify(pages))
  } catch {
    // Without storage, a reload loses the values.
  }
}

/** Returns the values of the page at this depth. */
export const pageValues = (depth: number): PageValues => readPages()[depth] ?? {}

export function setPageValue(depth: number, name: string, value: unknown) {
  const pages = readPages()
  pages[depth] = { ...pages[depth], [name]: value }
  writePages(pages)
}

/** Removes the values of all pages from this depth upwards. */
export function dropPageValues(depth: number) {
  const pages = readPages()
  if (pages.length > depth) writePages(pages.slice(0, depth))
}

/** Reports when another window of the app has changed a value. All windows share the storage. */
export function watchStorage(key: string, changed: () => void) {
  addEventListener('storage', (event) => event.key === key && changed())
  // Not every browser reports changes to a page that it keeps in its history.
  addEventListener('pageshow', (event) => event.persisted && changed())
}
