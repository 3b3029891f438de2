import { SAPI } from '@/libs/config'
import { getToken, queryStr, showToast, writeLog } from '@/libs/core'
import { openDocument } from '@/platform/document'
import { readFile, removeFile, saveDownload } from '@/platform/files'

/** Lists that a project's station can download. Each has a path and a file name without extension. */
const LISTS = {
  shipping: ['/idols/mine/shipexport', '发货名单'],
  joins: ['/idols/dtask/exports', '参与名单'],
} as const

/** Downloads and opens a list. Its address contains the sign-in token, so it is used only for this download. */
export function openList(list: keyof typeof LISTS, project: number) {
  const [path, name] = LISTS[list]
  return openTable(`${SAPI}${path}?${queryStr({ s: project, __sid: getToken() })}`, name)
}

/** Returns the file extension of a table by its first bytes, because the content type may be a generic one. */
export async function tableType(file: Blob): Promise<string> {
  const start = new Uint8Array(await file.slice(0, 2).arrayBuffer())
  if (start[0] === 0x50 && start[1] === 0x4b) return 'xlsx'
  const isOldExcel = start[0] === 0xd0 && start[1] === 0xcf
  return isOldExcel || file.type.includes('ms-excel') ? 'xls' : 'csv'
}

/** Downloads a table and opens it. The file is deleted afterwards, because it contains names and addresses. */
export async function openTable(link: string, name: string) {
  let saved: string
  try {
    saved = await saveDownload(link)
  } catch (error) {
    writeLog(3, error)
    return showToast('下载请求处理失败...')
  }
  showToast('下载成功，打开中...')
  try {
    const file = await readFile(saved)
    openDocument(file, `${name}.${await tableType(file)}`)
    showToast('文件打开成功.')
  } catch (error) {
    writeLog(3, error)
    showToast('文件打开失败.')
  } finally {
    void removeFile(saved)
  }
}
