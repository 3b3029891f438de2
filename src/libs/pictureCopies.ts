import { keepNewest, removeFile, savedFile, saveDownload } from '@/platform/files'
import { md5Str, writeLog } from './core'

/** Pictures of which the phone keeps a copy. */

/** The oldest copies beyond these are removed, a number of them at a time. */
const MOST = 300
const AT_ONCE = 50
let downloaded = 0

/** Copies being looked up or downloaded; who wants the same picture waits for the same one. */
const coming = new Map<string, Promise<string>>()

async function copyOf(address: string): Promise<string> {
  const name = md5Str(address)
  const kept = await savedFile(name)
  if (kept) return kept
  if (downloaded++ % AT_ONCE === 0) void keepNewest(MOST).catch((error) => writeLog(3, error))
  return saveDownload(address, name).catch((error) => {
    writeLog(3, error)
    throw 'downloadFile File Error'
  })
}

/** Gives the path of a local copy of a picture, which is downloaded once and kept. */
export function loadImage(address: string): Promise<string> {
  let copy = coming.get(address)
  if (!copy) {
    copy = copyOf(address).finally(() => coming.delete(address))
    coming.set(address, copy)
  }
  return copy
}

/** Drops all copies. */
export const forgetImages = () => keepNewest(0).catch((error) => writeLog(3, error))

/** Drops the copy of a picture, such as one that cannot be shown. */
export async function forgetImage(address: string) {
  const kept = await savedFile(md5Str(address))
  if (kept) await removeFile(kept)
}
