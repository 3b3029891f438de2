import { now } from './clock'

/** Puts a picture into the photo album; a browser's album is its folder of downloads. */
export async function saveToAlbum(path: string) {
  const file = await (await fetch(path)).blob()
  const url = URL.createObjectURL(file)
  const link = document.createElement('a')
  link.href = url
  link.download = `Zelvo-${now()}.${file.type.split('/')[1] ?? 'jpg'}`
  link.click()
  // The browser reads the address after this.
  setTimeout(() => URL.revokeObjectURL(url), 60_000)
}
