import { providersOf, simulate } from './simulator'

export type ShareProvider = 'sinaweibo' | 'weixin' | 'qq'

/** Page to share with another app on the phone. */
export interface SharedPage {
  provider: ShareProvider
  /** Target in WeChat: a friend, or all followers. */
  scene?: 'WXSceneSession' | 'WXSenceTimeline'
  /** 0 is a link with text and picture, 1 is plain text. */
  kind: 0 | 1
  link: string
  title: string
  summary: string
  picture: string
}

const NAMES: Record<ShareProvider, string> = { sinaweibo: '微博', weixin: '微信', qq: 'QQ' }

const shown = (...lines: string[]) => lines.filter(Boolean).join(' · ')

/** Returns whether the phone can share pages with this app. */
export async function canShareTo(provider: ShareProvider): Promise<boolean> {
  return (await providersOf('share')).includes(provider)
}

/** Shares a page with another app. */
export async function share({ provider, title, summary, link }: SharedPage) {
  await simulate({ title: `分享到${NAMES[provider]}`, text: shown(title, summary, link) })
}

/** Opens the phone's share sheet. Returns whether the phone has one that the app may open. */
export async function shareWithSystem(text: string, url: string): Promise<boolean> {
  try {
    if ('share' in navigator) await navigator.share({ text, url })
    else await simulate({ title: '系统分享', text: shown(text, url) })
    return true
  } catch (error) {
    // The user has closed the sheet, or has tapped twice and the first sheet is still open.
    return ['AbortError', 'InvalidStateError'].includes((error as Error).name)
  }
}
