import { TIMEOUT } from './http'

/**
 * Loads the parts of the app that are not in the first files. A browser imports each file only once: if the download
 * fails, every further import of it fails as well until the app is reloaded, which loses all typed text. So the files
 * of a part are fetched first, with retries, and imported when all of them have arrived.
 */

/** Files that are loaded or loading, including those in the document itself. */
const files = new Map<string, Promise<unknown>>()
for (const place of document.querySelectorAll<HTMLElement>('link[href], script[src]')) {
  const { href, src } = place as HTMLLinkElement & HTMLScriptElement
  files.set(href || src, Promise.resolve())
}

/** Only a reload of the app may help: a newer version has replaced the file, or the browser no longer imports it. */
export class PartGone extends Error {}

async function fetchFile(address: string) {
  const answer = await fetch(address, { signal: AbortSignal.timeout(TIMEOUT) })
  if (answer.status === 404) throw new PartGone(address)
  if (!answer.ok) throw new Error(`${answer.status} ${address}`)
  await answer.arrayBuffer()
}

function arrive(name: string) {
  const address = new URL(import.meta.env.BASE_URL + name, location.origin).href
  const file = files.get(address) ?? fetchFile(address)
  files.set(address, file)
  file.catch(() => files.delete(address))
  return file
}

/** Imports a part of the app after fetching its files. The build replaces each `import()` with this function. */
export async function importPart<Part>(load: () => Promise<Part>, names: string[] = []) {
  await Promise.all(names.map(arrive))
  return load().catch((error) => {
    throw new PartGone(String(error))
  })
}

/** Seconds between two attempts. */
const PAUSE = 10

/** Repeats a load until it succeeds. For parts that the user has not requested with a tap. */
export async function retryUntilDone<Part>(load: () => Promise<Part>): Promise<Part> {
  for (;;) {
    try {
      return await load()
    } catch {
      await new Promise((over) => setTimeout(over, PAUSE * 1000))
    }
  }
}
