/**
 * Key-value storage of the phone: JSON values that outlive a restart. What the phone refuses to keep,
 * because the storage is full or switched off, lasts until the app ends.
 */
const unkept = new Map<string, string>()

/**
 * The keys and what each holds. An area adds its own where it defines them:
 * `declare module '@/platform/storage' { interface Stored { … } }`.
 */
export interface Stored {
  /** The number of this installation. */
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

export function setStorage<Key extends keyof Stored>(key: Key, value: Stored[Key] | undefined) {
  if (value === undefined) return removeStorage(key)
  const text = JSON.stringify(value)
  try {
    localStorage.setItem(key, text)
    unkept.delete(key)
  } catch {
    // The value from before must not come back at the next start.
    removeStorage(key)
    unkept.set(key, text)
  }
}

export function removeStorage(key: string) {
  unkept.delete(key)
  try {
    localStorage.removeItem(key)
  } catch {
    // Where nothing is kept, there is nothing to remove.
  }
}

/** Removes all but some keys. */
export function clearStorage(kept: readonly (keyof Stored)[]) {
  const keys = [...unkept.keys()]
  try {
    keys.push(...Object.keys(localStorage))
  } catch {
    // Where nothing is kept, there is nothing to remove.
  }
  for (const key of keys) if (!kept.some((other) => other === key)) removeStorage(key)
}

/** Reads a value once: what one page hands to the next must not be found a second time. */
export function takeStorage<Key extends keyof Stored>(key: Key): Stored[Key] | undefined {
  const value = getStorage(key)
  removeStorage(key)
  return value
}

/** Calls when another window of the app has changed a value: the windows share the storage. */
export function watchStorage(key: string, changed: () => void) {
  addEventListener('storage', (event) => event.key === key && changed())
}
