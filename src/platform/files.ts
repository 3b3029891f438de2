import { fileTimeout, TIMEOUT } from './http'

/**
 * Downloads a file. Only a complete response with status 200 counts. By default the browser stores no copy, because lists
 * contain names and addresses.
 */
export async function downloadFile(url: string, cache: RequestCache = 'no-store'): Promise<Blob> {
  // The browser would download the app's own page.
  if (!url) throw new Error('download has no address')
  const limit = new AbortController()
  const silence = setTimeout(() => limit.abort(), TIMEOUT)
  // Many picture downloads at once must not delay the requests after them.
  const response = await fetch(url, { cache, signal: limit.signal, priority: 'low' })
  clearTimeout(silence)
  // Only the response tells how large the file is.
  setTimeout(() => limit.abort(), fileTimeout(Number(response.headers.get('Content-Length'))))
  if (response.status !== 200) throw new Error(`download answered ${response.status}`)
  const file = await response.blob()
  // The service may refuse a request with status 200. The app never downloads JSON.
  if (!file.size || file.type.startsWith('application/json')) throw new Error('download is no file')
  return file
}

/** Reads a local file, such as one that the user has picked. */
export const readFile = async (path: string): Promise<Blob> => (await fetch(path)).blob()

/* Files that the app keeps across restarts, by name. */

const saved = () => caches.open('saved-files')
const placeOf = (name: string) => `/_saved/${name}`

/** Returns the file saved under a name, if there is one. */
export async function savedFile(name: string): Promise<Blob | undefined> {
  const found = await (await saved()).match(placeOf(name))
  return found?.blob()
}

export async function saveFile(name: string, file: Blob) {
  await (await saved()).put(placeOf(name), new Response(file))
}

export async function removeFile(name: string) {
  await (await saved()).delete(placeOf(name))
}

/** Deletes the oldest saved files until `count` are left. */
export async function keepNewest(count: number) {
  const files = await saved()
  const all = await files.keys()
  const old = all.slice(0, Math.max(all.length - count, 0))
  await Promise.all(old.map((file) => files.delete(file)))
}
