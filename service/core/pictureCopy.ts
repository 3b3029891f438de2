import sharp from 'sharp'
import { refuse } from './area'
import { db } from './db'

export const unreadable = () => refuse('图片无法读取，请换一张试试')

/** Maximum height of a WebP picture. Long screenshots are higher. */
const HIGHEST = 16383

/**
 * Creates a copy for display: upright and without the camera's metadata. Of an incomplete file it shows the part that
 * can be read.
 */
export async function copyOf(bytes: Uint8Array, width: number): Promise<string> {
  const copy = await sharp(bytes, { animated: true, failOn: 'none' })
    .rotate()
    .resize({ width, height: HIGHEST, fit: 'inside', withoutEnlargement: true })
    .webp()
    .toBuffer()
    .catch(unreadable)
  const path = `/upfile/copy/${crypto.randomUUID()}.webp`
  db.files.set(path, { type: 'image/webp', bytes: new Uint8Array(copy) })
  return path
}
