import { TIMEOUT } from './http'

/** Pictures that the app makes itself. Each is a file of the phone, until `releaseFile`. */

export interface MadePicture {
  path: string
  size: number
}

/** Writes what a canvas shows as a JPEG of the given quality (0 to 100). */
export async function canvasFile(canvas: HTMLCanvasElement, quality = 90): Promise<MadePicture> {
  const file = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', quality / 100),
  )
  if (!file) throw new Error('picture cannot be written')
  return { path: URL.createObjectURL(file), size: file.size }
}

/** Reads a picture that shall be drawn. One of another host has to allow it. */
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

/** Puts a picture file on a canvas of its size. A JPEG has no holes, so what is transparent gets white. */
export async function canvasOf(path: string): Promise<HTMLCanvasElement> {
  const bitmap = await createImageBitmap(await (await fetch(path)).blob())
  const canvas = document.createElement('canvas')
  canvas.width = bitmap.width
  canvas.height = bitmap.height
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(bitmap, 0, 0)
  return canvas
}

/** Draws a picture; with a scale of 2 each unit has two pixels. */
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
