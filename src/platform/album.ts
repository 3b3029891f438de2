import { now } from './clock'
import { openDocument } from './document'
import { readFile } from './files'

/** Saves a picture to the photo album. A browser saves it to the downloads folder instead. */
export async function saveToAlbum(path: string) {
  const file = await readFile(path)
  openDocument(file, `Zelvo-${now()}.${file.type.split('/')[1] ?? 'jpg'}`)
}
