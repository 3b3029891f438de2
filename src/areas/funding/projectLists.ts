import { SAPI } from '@/libs/config'
import { getToken, queryStr, showToast, writeLog } from '@/libs/core'
import { openDocument } from '@/platform/document'
import { readFile, removeFile, saveDownload } from '@/platform/files'

/** The lists of a project that its station can download, by the path and the name of the file. */
const LISTS = {
  shipping: ['/idols/mine/shipexport', '发货名单.csv'],
  joins: ['/idols/dtask/exports', '参与名单.csv'],
} as const

/** The address of a list carries the sign-in, so it is made for this one download and goes nowhere else. */
export function openList(list: keyof typeof LISTS, project: number) {
  const [path, name] = LISTS[list]
  return openTable(`${SAPI}${path}?${queryStr({ s: project, __sid: getToken() })}`, name)
}

/** Downloads a table and opens it. It names people and where they live, so it does not stay on the phone. */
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
    openDocument(await readFile(saved), name)
    showToast('文件打开成功.')
  } catch (error) {
    writeLog(3, error)
    showToast('文件打开失败.')
  } finally {
    void removeFile(saved)
  }
}
