import { openDocument } from '@/platform/document'
import { readFile, removeFile, saveDownload } from '@/platform/files'

/** Downloads a file, hands it to whatever opens such files, and keeps no copy. Throws when it does not come. */
export async function openDownload(address: string, name: string) {
  const saved = await saveDownload(address)
  try {
    openDocument(await readFile(saved), name)
  } finally {
    void removeFile(saved)
  }
}
