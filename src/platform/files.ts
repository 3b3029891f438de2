import { TIMEOUT } from './http'

const BOX = 'saved-files'
const SAVED = '/_saved/'

/** Files that the app keeps across restarts, each under a path of its own. */
function box() {
  return caches.open(BOX)
}

/**
 * Downloads an address and keeps it. Only an answer with status 200 and its whole body is kept: the
 * body is read to its end, which fails when the connection breaks, before anything is stored.
 */
export async function saveDownload(url: string): Promise<string> {
  // A page of pictures must not hold up the calls that come after it.
  const response = await fetch(url, { signal: AbortSignal.timeout(TIMEOUT), priority: 'low' })
  if (response.status !== 200) throw new Error(`download answered ${response.status}`)
  const body = await response.blob()
  if (!body.size) throw new Error('download is empty')
  const path = SAVED + crypto.randomUUID()
  await (await box()).put(path, new Response(body))
  return path
}

export async function fileExists(path: string): Promise<boolean> {
  return (await (await box()).match(path)) !== undefined
}

export async function removeFile(path: string) {
  await (await box()).delete(path)
}

const shown = new Map<string, Promise<string>>()

/** The address under which a file of the phone can be shown, read or sent. */
export function toUrl(path: string): Promise<string> {
  if (!path.startsWith(SAVED)) return Promise.resolve(path)
  let url = shown.get(path)
  if (!url) {
    url = box()
      .then((files) => files.match(path))
      .then(async (response) => {
        if (!response) throw new Error('no such file')
        return URL.createObjectURL(await response.blob())
      })
    url.catch(() => shown.delete(path))
    shown.set(path, url)
  }
  return url
}
