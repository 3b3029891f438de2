import { expect, test } from 'vitest'
import { art, poster } from './db'
import { clipAt, tuneAt } from './sampleMedia'
import { uploads } from './uploads'

test('recordings and clips are sent whole or by range', async () => {
  const whole = await uploads.request(tuneAt('hello', 2))
  const length = (await whole.arrayBuffer()).byteLength
  expect([whole.status, length]).toEqual([200, 32044])
  for (const [range, size] of [
    ['bytes=0-99', 100],
    ['bytes=32000-', 44],
    ['bytes=-10', 10],
  ] as const) {
    const piece = await uploads.request(tuneAt('hello', 2), { headers: { range } })
    expect([piece.status, (await piece.arrayBuffer()).byteLength]).toEqual([206, size])
  }
  const beyond = { headers: { range: 'bytes=99999-' } }
  expect((await uploads.request(tuneAt('hello', 2), beyond)).status).toBe(416)
  expect((await uploads.request(clipAt('balloon', 1))).headers.get('Content-Type')).toBe(
    'video/webm',
  )
  expect((await uploads.request(clipAt('no-such-thing', 1))).status).toBe(404)
})

test('a sample picture is small, and an advert contains its words as text', async () => {
  const [picture, advert] = await Promise.all(
    [art('cat-face', '600x400', 7), poster('cat-face', '600x300', '<b>新歌</b>')].map((path) =>
      uploads.request(path),
    ),
  )
  expect(picture!.headers.get('Content-Type')).toBe('image/webp')
  expect((await picture!.arrayBuffer()).byteLength).toBeLessThan(10_000)
  expect(await advert!.text()).toMatch(/<image .*&#60;b&#62;新歌/)
  expect((await uploads.request('/upfile/art/no-such-thing/400x400.webp')).status).toBe(404)
})
