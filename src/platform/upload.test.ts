import { expect, test, vi } from 'vitest'
import { upload } from './upload'

const MEGABYTE = 1_000_000
/** Bytes per ms. */
const MEGABIT = 125

test.each([
  ['the largest video of a form', 10, 0.3 * MEGABIT],
  ['an original photo', 13, MEGABIT],
  ['the largest file that the service takes', 50, MEGABIT],
])('%s has the time to arrive on a slow connection', async (_, size, speed) => {
  const limit = vi.spyOn(AbortSignal, 'timeout')
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('stored')))
  const send = async (content: Blob) => {
    await upload({ url: 'https://zelvo.example/upfile/media', field: 'upfile', content })
    return limit.mock.lastCall![0]
  }
  const bytes = size * MEGABYTE
  expect(await send(new Blob([new Uint8Array(bytes)]))).toBeGreaterThan(bytes / speed)
  // The limit of a small file shows after a minute that the service doesn't respond.
  expect(await send(new Blob(['small']))).toBeLessThan(61_000)
})
