import { openBrowser } from '@/platform/browser'
import { readClipboard, writeClipboard } from '@/platform/clipboard'
import { appVersion } from '@/platform/device'
import { emit } from '@/platform/events'
import { openPage, parseLink } from '@/platform/pages'
import { removeStorage } from '@/platform/storage'
import { hostOf, isServiceLink, isWebAddress } from './addresses'
import { showToast, writeLog } from './messages'
import { getSAPI } from './servers'
import { queryStr } from './texts'
import { getToken } from './token'

/** Opens a page path, unless the link requires a newer version of the app. */
function openPath(path: string) {
  const needed = Number(/_mver=(\d+)/.exec(path)?.[1] ?? 0)
  if (needed <= appVersion.code) {
    openPage(path, undefined, { animated: false })
    return
  }
  showToast('版本太老,请升级再来参与哟')
  removeStorage('onApNearVerSTime')
  emit('onAppLaunchChk')
}

/** Returns the page path from a link to the service's web site (`https://…/#/pages/…`). */
function pagePath(link: string): string | undefined {
  return isServiceLink(link) ? /#(\/pages.*)$/.exec(link)?.[1] : undefined
}

/**
 * Opens a link from the service: a page of the app, a web page inside the app, or a page in the browser ("_jweb"). If
 * `follow` is 0, a link to the service's web site opens as a web page, even if it names a page of the app.
 */
export function openWebpage(link?: string | null, title = '', follow: unknown = 1) {
  if (!link || link.length < 5) {
    writeLog(3, `打开内置网页失败。链接为：${link}`)
    return
  }
  if (link.startsWith('/pages/')) return openPath(link)
  if (!isWebAddress(link)) return writeLog(2, 'not a web address', link)
  if (link.includes('_jweb')) return openBrowser(link)

  const path = pagePath(link)
  if (path && Number(follow)) return openPath(path)
  if (link.includes('_japp')) return openBrowser(link)
  const query = queryStr({
    link,
    title: title || (isServiceLink(link) ? 'ZelvoAPP' : hostOf(link)),
  })
  openPage(`/pages/webview/webview?${query}`, undefined, { animated: false })
}

/**
 * Returns the address from which the frame loads a web page. The service's own pages identify the user by the token. It
 * is added only here, so that it never appears in the app's address or history.
 */
export function frameAddress(link: string): string {
  if (!isServiceLink(link)) return link
  return `${getSAPI()}/appmd?s=${encodeURIComponent(getToken())}&sp=${encodeURIComponent(link)}`
}

/**
 * Opens the page whose link is on the clipboard, and then clears the clipboard so that it opens only once. Leaves any
 * other text on the clipboard.
 */
export async function clipBoardJumpCheck() {
  const text = (await readClipboard()).trim()
  const path = pagePath(text) ?? text
  if (!path.startsWith('/pages/')) return
  const address = parseLink(path)
  if (address && openPage(address.path, address.query)) await writeClipboard('')
}
