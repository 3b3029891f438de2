/** Key-value storage of the phone: JSON values that outlive a restart. */

export function getStorage<T>(key: string): T | undefined {
  const text = localStorage.getItem(key)
  if (text === null) return undefined
  try {
    return JSON.parse(text) as T
  } catch {
    return undefined
  }
}

export function setStorage(key: string, value: unknown) {
  if (value === undefined) localStorage.removeItem(key)
  else localStorage.setItem(key, JSON.stringify(value))
}

export function removeStorage(key: string) {
  localStorage.removeItem(key)
}

/** Reads a value once: what one page hands to the next must not be found a second time. */
export function takeStorage<T>(key: string): T | undefined {
  const value = getStorage<T>(key)
  removeStorage(key)
  return value
}
