import { TIMEOUT } from './http'

/**
 * The parts of the app that come later. A browser imports a file once: when it did not arrive, every further try
 * fails as well, until the app starts anew and all that was typed is gone. So the files of a part are fetched first,
 * as often as it takes, and imported once all of them are here.
 */

/** The files that are here or on their way, those that the document names itself among them. */
const files = new Map<string, Promise<unknown>>()
for (const place of document.querySelectorAll<HTMLElement>('link[href], script[src]')) {
  const { href, src } = place as HTMLLinkElement & HTMLScriptElement
  files.set(href || src, Promise.resolve())
}

/** Perhaps no further try brings it: a newer version has taken its place, or the browser has given it up. */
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

/** Each `import()` of the built app goes this way, with the names of the files that it needs. */
export async function importPart<Part>(load: () => Promise<Part>, names: string[] = []) {
  await Promise.all(names.map(arrive))
  return load().catch((error) => {
    throw new PartGone(String(error))
  })
}

/** In seconds. */
const PAUSE = 10

/** For what nobody asks for by a tap: goes on trying until it is here. */
export async function retryUntilDone<Part>(load: () => Promise<Part>): Promise<Part> {
  for (;;) {
    try {
      return await load()
    } catch {
      await new Promise((over) => setTimeout(over, PAUSE * 1000))
    }
  }
}
