import { advertFor, phoneOffers, simulate } from './simulator'

/** An advert of the phone's advert provider. It leads where the advertiser wants it to. */
export interface BannerAdvert {
  picture: string
  title: string
  open: () => void
}

/** The banner for a place in the app, by the id that the provider knows it by; mostly there is one. */
export async function bannerAdvert(placement: string): Promise<BannerAdvert | undefined> {
  if (!placement || !(await phoneOffers('advert')).length) return undefined
  const advert = await advertFor(placement)
  if (!advert) return undefined
  const text = '手机会打开广告主的页面'
  return { ...advert, open: () => void simulate({ title: advert.title, text }) }
}

/**
 * Shows a video for which the person gets something. Gives whether they saw it to its end; nothing when none
 * came.
 */
export async function rewardedVideo(placement: string): Promise<boolean | undefined> {
  if (!placement || !(await phoneOffers('advert')).length) return undefined
  const advert = await advertFor(placement)
  if (!advert) return undefined
  const outcome = await simulate({ title: advert.title, text: '手机会播放一段视频广告' })
  return outcome === 'failed' ? undefined : outcome === 'done'
}
