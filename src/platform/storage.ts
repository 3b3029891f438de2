/**
 * Key-value storage of the phone: JSON values that outlive a restart. What the phone refuses to keep,
 * because the storage is full or switched off, lasts until the app ends.
 */
const unkept = new Map<string, string>()

function read(key: string): string | null {
  try {
    return unkept.get(key) ?? localStorage.getItem(key)
  } catch {
    return null
  }
}

export function getStorage<T>(key: string): T | undefined {
  const text = read(key)
  if (text === null) return undefined
  try {
    return JSON.parse(text) as T
  } catch {
    return undefined
  }
}

export function setStorage(key: string, value: unknown) {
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

/** Reads a value once: what one page hands to the next must not be found a second time. */
export function takeStorage<T>(key: string): T | undefined {
  const value = getStorage<T>(key)
  removeStorage(key)
  return value
}

/** Calls when another window of the app has changed a value: the windows share the storage. */
export function watchStorage(key: string, changed: () => void) {
  addEventListener('storage', (event) => event.key === key && changed())
}
