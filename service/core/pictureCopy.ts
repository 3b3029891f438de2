import sharp from 'sharp'
import { refuse } from './area'
import { db } from './db'

export const unreadable = () => refuse('图片无法读取，请换一张试试')

/**
 * A copy for the screen: upright, and without anything that the camera has written. Of a picture that was
 * cut off it shows what is there.
 */
export async function copyOf(bytes: Uint8Array, width: number): Promise<string> {
  const copy = await sharp(bytes, { animated: true, failOn: 'none' })
    .rotate()
    .resize({ width, withoutEnlargement: true })
    .webp()
    .toBuffer()
    .catch(unreadable)
  const path = `/upfile/copy/${crypto.randomUUID()}.webp`
  db.files.set(path, { type: 'image/webp', bytes: new Uint8Array(copy) })
  return path
}
