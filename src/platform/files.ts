import { fileTimeout, TIMEOUT } from './http'

const BOX = 'saved-files'
const SAVED = '/_saved/'

/** Files that the app keeps across restarts, each with its own path. */
function box() {
  return caches.open(BOX)
}

/** Downloads a file. Only a complete response with status 200 counts. */
export async function downloadFile(url: string): Promise<Blob> {
  // The browser would download the app's own page.
  if (!url) throw new Error('download has no address')
  const limit = new AbortController()
  const silence = setTimeout(() => limit.abort(), TIMEOUT)
  // Many picture downloads at once must not delay the requests after them.
  const response = await fetch(url, { signal: limit.signal, priority: 'low' })
  clearTimeout(silence)
  // Only the response tells how large the file is.
  setTimeout(() => limit.abort(), fileTimeout(Number(response.headers.get('Content-Length'))))
  if (response.status !== 200) throw new Error(`download answered ${response.status}`)
  const file = await response.blob()
  if (!file.size) throw new Error('download is empty')
  return file
}

/** Downloads a file and saves it under a name. Returns its path. */
export async function saveDownload(url: string, name: string): Promise<string> {
  const path = SAVED + name
  await (await box()).put(path, new Response(await downloadFile(url)))
  return path
}

/** Returns the path of the file saved under a name, if there is one. */
export async function savedFile(name: string): Promise<string | undefined> {
  return (await (await box()).match(SAVED + name)) && SAVED + name
}

export async function removeFile(path: string) {
  await (await box()).delete(path)
}

/** Deletes the oldest files until `count` are left. */
export async function keepNewest(count: number) {
  const files = await box()
  const all = await files.keys()
  const old = all.slice(0, Math.max(all.length - count, 0))
  await Promise.all(old.map((file) => files.delete(file)))
}

/** Reads the content of a local file. */
export async function readFile(path: string): Promise<Blob> {
  const file = path.startsWith(SAVED) ? await (await box()).match(path) : await fetch(path)
  if (!file) throw new Error('no such file')
  return file.blob()
}

/** Returns an address that can display a local file, until `releaseFile`. */
export async function toUrl(path: string): Promise<string> {
  return path.startsWith(SAVED) ? URL.createObjectURL(await readFile(path)) : path
}
