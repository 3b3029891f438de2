import { openDocument } from '@/platform/document'
import { downloadFile } from '@/platform/files'
import { showToast, writeLog } from './core'

/** Returns the file extension of a table by its first bytes, because the content type may be a generic one. */
export async function tableType(file: Blob): Promise<string> {
  const start = new Uint8Array(await file.slice(0, 2).arrayBuffer())
  if (start[0] === 0x50 && start[1] === 0x4b) return 'xlsx'
  const isOldExcel = start[0] === 0xd0 && start[1] === 0xcf
  return isOldExcel || file.type.includes('ms-excel') ? 'xls' : 'csv'
}

/** Downloads a table and opens it with the phone's viewer. `name` has no extension. */
export async function openTable(link: string, name: string) {
  let failure = '下载请求处理失败...'
  try {
    const file = await downloadFile(link)
    showToast('下载成功，打开中...')
    failure = '文件打开失败.'
    openDocument(file, `${name}.${await tableType(file)}`)
    showToast('文件打开成功.')
  } catch (error) {
    writeLog(3, error)
    showToast(failure)
  }
}
