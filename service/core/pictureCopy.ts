import sharp from 'sharp'
import { db } from './db'

/** A copy for the screen: upright, and without anything that the camera has written. */
export async function copyOf(bytes: Uint8Array, width: number): Promise<string> {
  const copy = sharp(bytes, { animated: true })
    .rotate()
    .resize({ width, withoutEnlargement: true })
    .webp()
  const path = `/upfile/copy/${crypto.randomUUID()}.webp`
  db.files.set(path, { type: 'image/webp', bytes: new Uint8Array(await copy.toBuffer()) })
  return path
}
