import { downloadFile, keepNewest, removeFile, savedFile, saveFile } from '@/platform/files'
import { md5Str, writeLog } from './core'

/** Local copies of pictures. */

/** Number of copies to keep. The oldest ones above it are deleted at every 50th download. */
const MOST = 300
const AT_ONCE = 50
let downloaded = 0

/** Pending lookups and downloads, so that simultaneous requests for a picture share one download. */
const coming = new Map<string, Promise<Blob>>()

async function copyOf(address: string): Promise<Blob> {
  const name = md5Str(address)
  const kept = await savedFile(name)
  if (kept) return kept
  if (downloaded++ % AT_ONCE === 0) void keepNewest(MOST).catch((error) => writeLog(3, error))
  try {
    // Screens that show the picture without a local copy take it from the browser's cache.
    const picture = await downloadFile(address, 'default')
    await saveFile(name, picture)
    return picture
  } catch (error) {
    writeLog(3, error)
    throw 'downloadFile File Error'
  }
}

/** Returns the path of a picture's local copy, until `releaseFile`. Downloads the picture if there is none. */
export async function loadImage(address: string): Promise<string> {
  let copy = coming.get(address)
  if (!copy) {
    copy = copyOf(address).finally(() => coming.delete(address))
    coming.set(address, copy)
  }
  return URL.createObjectURL(await copy)
}

/** Deletes all copies. */
export const forgetImages = () => keepNewest(0).catch((error) => writeLog(3, error))

/** Deletes the copy of a picture, for example because it can't be displayed. */
export const forgetImage = (address: string) => removeFile(md5Str(address))
