import { isSafeAddress, showToast, writeLog } from '@/libs/core'
import type { VersionItem } from '@/libs/versions'
import { openBrowser } from '@/platform/browser'
import { downloadFile } from '@/platform/files'
import { installPackage } from '@/platform/installer'
import { whileLoading } from '@/platform/notice'

/** Installs the package of a version, or opens its download page in the browser. */
export async function installUpdate({ url = '' }: VersionItem) {
  if (!isSafeAddress(url)) return showToast('下载升级包失败...')
  if (!url.includes('.apk')) return openBrowser(url)
  try {
    const file = await whileLoading('安装包下载中...', () => downloadFile(url))
    showToast('下载完成,开始准备安装...')
    await installPackage(file)
  } catch (error) {
    showToast('下载升级包失败...')
    writeLog(3, error)
  }
}
