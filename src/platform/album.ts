import { now } from './clock'
import { openDocument } from './document'

/** Saves a picture to the photo album. A browser saves it to the downloads folder instead. */
export function saveToAlbum(picture: Blob) {
  openDocument(picture, `Zelvo-${now()}.${picture.type.split('/')[1] ?? 'jpg'}`)
}
