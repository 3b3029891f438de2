import { openDocument } from '@/platform/document'
import { readFile, removeFile, saveDownload } from '@/platform/files'

/**
 * Downloads a file, hands it to whatever opens such files, and keeps no copy. Throws when it does not come,
 * or when nothing opens it: `opening` tells the two apart.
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
