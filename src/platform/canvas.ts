import { readFile } from './files'
import { TIMEOUT } from './http'

/** Pictures that the app draws itself. Each is a temporary file until `releaseFile`. */

export interface MadePicture {
  path: string
  size: number
}

/**
 * Saves a canvas as a JPEG, and empties it: phones limit the memory of all canvases together. The quality is 0 to 100.
 */
export async function canvasFile(canvas: HTMLCanvasElement, quality = 90): Promise<MadePicture> {
  const file = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', quality / 100),
  )
  canvas.width = 0
  if (!file) throw new Error('picture cannot be written')
  return { path: URL.createObjectURL(file), size: file.size }
}

/** Loads a picture to draw it on a canvas. Other hosts have to allow this. */
export async function readPicture(url: string): Promise<HTMLImageElement> {
  const response = await fetch(url, { signal: AbortSignal.timeout(TIMEOUT) })
  if (!response.ok) throw new Error(`picture answered ${response.status}`)
  const picture = new Image()
  picture.src = URL.createObjectURL(await response.blob())
  try {
    await picture.decode()
    return picture
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}

/** Maximum number of pixels of a canvas. Safari on an iPhone draws nothing on a larger one. */
const MOST_PIXELS = 4096 * 4096

/**
 * Draws a picture file on a canvas. The picture keeps its size if a canvas can have it. JPEG has no transparency, so the
 * background is white.
 */
export async function canvasOf(path: string): Promise<HTMLCanvasElement> {
  const bitmap = await createImageBitmap(await readFile(path))
  const canvas = document.createElement('canvas')
  const scale = Math.min(1, Math.sqrt(MOST_PIXELS / (bitmap.width * bitmap.height)))
  canvas.width = Math.floor(bitmap.width * scale)
  canvas.height = Math.floor(bitmap.height * scale)
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  bitmap.close()
  return canvas
}

/** Draws a picture. With a scale of 2, each unit has two pixels. */
export async function drawPicture(
  width: number,
  height: number,
  scale: number,
  draw: (pen: CanvasRenderingContext2D) => void,
): Promise<MadePicture> {
  const canvas = document.createElement('canvas')
  canvas.width = width * scale
  canvas.height = height * scale
  const pen = canvas.getContext('2d')!
  pen.scale(scale, scale)
  draw(pen)
  return canvasFile(canvas)
}
