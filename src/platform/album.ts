import { now } from './clock'
import { openDocument } from './document'
import { readFile } from './files'

/** Puts a picture into the photo album; a browser's album is its folder of downloads. */
export async function saveToAlbum(path: string) {
  const file = await readFile(path)
  openDocument(file, `Zelvo-${now()}.${file.type.split('/')[1] ?? 'jpg'}`)
}
