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
  const picture = new Image()
  picture.crossOrigin = 'anonymous'
  picture.src = url
  await picture.decode()
  return picture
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
