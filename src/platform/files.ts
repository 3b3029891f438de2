import { TIMEOUT } from './http'
import { randomId } from './ids'

const BOX = 'saved-files'
const SAVED = '/_saved/'

/** Files that the app keeps across restarts, each under a path of its own. */
function box() {
  return caches.open(BOX)
}

/**
 * Downloads an address and keeps it, under a name if one is given. Only an answer with status 200 and its
 * whole body is kept: the body is read to its end, which fails when the connection breaks, before anything is
 * stored.
 */
export async function saveDownload(url: string, name: string = randomId()): Promise<string> {
  // A page of pictures must not hold up the calls that come after it.
  const response = await fetch(url, { signal: AbortSignal.timeout(TIMEOUT), priority: 'low' })
  if (response.status !== 200) throw new Error(`download answered ${response.status}`)
  const body = await response.blob()
  if (!body.size) throw new Error('download is empty')
  const path = SAVED + name
  await (await box()).put(path, new Response(body))
  return path
}

/** The path of the file that was kept under a name. */
export async function savedFile(name: string): Promise<string | undefined> {
  return (await (await box()).match(SAVED + name)) && SAVED + name
}

export async function removeFile(path: string) {
  await (await box()).delete(path)
}

/** Removes the oldest files until so many are left. */
export async function keepNewest(count: number) {
  const files = await box()
  const all = await files.keys()
  const old = all.slice(0, Math.max(all.length - count, 0))
  await Promise.all(old.map((file) => files.delete(file)))
}

/** What is in a file of the phone. */
export async function readFile(path: string): Promise<Blob> {
  const file = path.startsWith(SAVED) ? await (await box()).match(path) : await fetch(path)
  if (!file) throw new Error('no such file')
  return file.blob()
}

/** An address under which a file of the phone can be shown, until `releaseFile`. */
export async function toUrl(path: string): Promise<string> {
  return path.startsWith(SAVED) ? URL.createObjectURL(await readFile(path)) : path
}
