import { expect, test, vi } from 'vitest'
import { fakeService } from '@/testing'
import { loadImage } from './pictureCopies'

const SAVED = new Map<string, Response>()
vi.stubGlobal('caches', {
  open: () =>
    Promise.resolve({
      put: (path: string, response: Response) => void SAVED.set(path, response),
      match: (path: string) => Promise.resolve(SAVED.get(path)?.clone()),
      delete: (path: string) => Promise.resolve(SAVED.delete(path)),
    }),
})

test('a picture is downloaded once, and kept only when it came whole', async () => {
  let answer = () => new Response('', { status: 404 })
  const sent = fakeService({ 'https://img.example/a.png': () => answer() })
  const load = () => loadImage('https://img.example/a.png')
  await expect(load()).rejects.toBe('downloadFile File Error')
  answer = () => new Response(new ReadableStream({ start: (body) => body.error(new Error('cut')) }))
  await expect(load()).rejects.toBe('downloadFile File Error')
  expect(SAVED.size).toBe(0)

  answer = () => new Response('picture')
  const [first, second] = await Promise.all([load(), load()])
  expect([second, await load()]).toEqual([first, first])
  expect(sent).toHaveLength(3)
  SAVED.clear()
  await load()
  expect(sent).toHaveLength(4)
})
