import { expect, test, vi } from 'vitest'
import { fakeService } from '@/testing'
import { forgetImages, loadImage } from './pictureCopies'

const SAVED = new Map<string, Response>()
vi.stubGlobal('caches', {
  open: () =>
    Promise.resolve({
      keys: () => Promise.resolve([...SAVED.keys()]),
      put: (path: string, response: Response) => void SAVED.set(path, response),
      match: (path: string) => Promise.resolve(SAVED.get(path)?.clone()),
      delete: (path: string) => Promise.resolve(SAVED.delete(path)),
    }),
})

let paths = 0
URL.createObjectURL = () => `blob:${++paths}`

test('a picture is downloaded once, and kept only if the download is complete', async () => {
  let answer = () => new Response('', { status: 404 })
  const sent = fakeService({ 'https://img.example/a.png': () => answer() })
  const load = () => loadImage('https://img.example/a.png')
  await expect(load()).rejects.toBe('downloadFile File Error')
  answer = () => new Response(new ReadableStream({ start: (body) => body.error(new Error('cut')) }))
  await expect(load()).rejects.toBe('downloadFile File Error')
  expect(SAVED.size).toBe(0)

  answer = () => new Response('picture')
  // Each caller releases its own path.
  expect(new Set([...(await Promise.all([load(), load()])), await load()]).size).toBe(3)
  expect(sent).toHaveLength(3)
  SAVED.clear()
  await load()
  expect(sent).toHaveLength(4)
})

test('only the newest copies are kept, and clearing deletes them all', async () => {
  const addresses = Array.from({ length: 400 }, (_, number) => `https://img.example/${number}.png`)
  const sent = fakeService(
    Object.fromEntries(addresses.map((address) => [address, () => new Response('picture')])),
  )
  for (const address of addresses) await loadImage(address)
  expect(SAVED.size).toBeLessThanOrEqual(350)
  await loadImage(addresses.at(-1)!)
  expect(sent).toHaveLength(400)
  await forgetImages()
  expect(SAVED.size).toBe(0)
})
