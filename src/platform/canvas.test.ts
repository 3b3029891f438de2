import { expect, test, vi } from 'vitest'
import { canvasOf } from './canvas'

test.each([
  ['fits on a canvas', [4000, 3000], [4000, 3000]],
  ['has 24 megapixels', [5712, 4284], [4729, 3547]],
  ['has 24 megapixels, upright', [4284, 5712], [3547, 4729]],
])('a photo that %s is drawn as large as an iPhone can', async (_, [width, height], size) => {
  const drawImage = vi.fn()
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({
    fillRect: vi.fn(),
    drawImage,
  } as never)
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('')))
  vi.stubGlobal('createImageBitmap', () => Promise.resolve({ width, height, close: vi.fn() }))
  const canvas = await canvasOf('blob:photo')
  expect([canvas.width, canvas.height]).toEqual(size)
  expect(drawImage).toHaveBeenCalledWith(expect.anything(), 0, 0, ...size!)
})
