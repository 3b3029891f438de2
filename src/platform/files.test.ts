import { expect, test, vi } from 'vitest'
import { downloadFile } from './files'

/** Sends a response with this size after some seconds, and its body after some more. */
const serve = (size: number, begin: number, end: number) =>
  vi.stubGlobal('fetch', async (_: string, { signal }: { signal: AbortSignal }) => {
    const after = (seconds: number) =>
      new Promise<void>((arrived, failed) => {
        setTimeout(arrived, seconds * 1000)
        signal.addEventListener('abort', () => failed(new Error('too late')))
      })
    await after(begin)
    const headers = new Headers({ 'Content-Length': String(size) })
    const blob = () => after(end).then(() => new Blob(['content']))
    return { status: 200, headers, blob }
  })

test.each([
  ['an original photo at 1 Mbit/s', 13_000_000, 1, 104, 'complete'],
  ['a service that does not respond', 1000, 70, 0, 'too late'],
  ['a small file that stops arriving', 1000, 1, 70, 'too late'],
])('a download has the time that its size needs: %s', async (_, size, begin, end, result) => {
  vi.useFakeTimers()
  serve(size, begin, end)
  const download = downloadFile('https://zelvo.example/photo.jpg').then(
    () => 'complete',
    ({ message }: Error) => message,
  )
  await vi.advanceTimersByTimeAsync(200_000)
  expect(await download).toBe(result)
})

test.each([
  ['an empty response', new Response('')],
  ['an error page', new Response('down for maintenance', { status: 500 })],
  ['a refusal with status 200', Response.json({ code: 99999, msg: '登录已失效' })],
])('%s is no file', async (_, response) => {
  vi.stubGlobal('fetch', () => Promise.resolve(response))
  await expect(downloadFile('https://zelvo.example/list')).rejects.toThrow()
})
