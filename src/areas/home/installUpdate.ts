import { isSafeAddress, showToast, writeLog } from '@/libs/core'
import type { VersionItem } from '@/libs/versions'
import { openBrowser } from '@/platform/browser'
import { downloadFile } from '@/platform/files'
import { installPackage } from '@/platform/installer'
import { whileLoading } from '@/platform/notice'

/** Addresses of web pages and app stores, but not of scripts or local files. */
const PAGE =
  /^(https?|itms(-appss?|-services)?|market|appmarket|mimarket|vivomarket|oppomarket|samsungapps|tmast):\/\//i

/** Installs the package of a version, or opens its page in the browser or in an app store. */
export async function installUpdate({ url = '' }: VersionItem) {
  const isPackage = url.includes('.apk')
  if (!(isPackage ? isSafeAddress(url) : PAGE.test(url))) return showToast('下载升级包失败...')
  if (!isPackage) return openBrowser(url)
  try {
    const file = await whileLoading('安装包下载中...', () => downloadFile(url))
    showToast('下载完成,开始准备安装...')
    await installPackage(file)
  } catch (error) {
    showToast('下载升级包失败...')
    writeLog(3, error)
  }
}
