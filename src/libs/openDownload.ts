import { openDocument } from '@/platform/document'
import { readFile, removeFile, saveDownload } from '@/platform/files'

/**
 * Downloads a file, opens it with the phone's viewer and deletes the copy. Throws if the download fails or if no viewer
 * opens the file. `opening` is called between the two steps, so that the caller can tell them apart.
 */
export async function openDownload(address: string, name: string, opening?: () => void) {
  const saved = await saveDownload(address)
  opening?.()
  try {
    openDocument(await readFile(saved), name)
  } finally {
    void removeFile(saved)
  }
}
