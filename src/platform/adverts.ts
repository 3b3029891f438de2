import { advertFor, providersOf, simulate } from './simulator'

/** Advert from the phone's ad provider. Opening it leads to the advertiser's page. */
export interface BannerAdvert {
  picture: string
  title: string
  open: () => void
}

/** Returns the banner for an ad placement, if the provider has one. */
export async function bannerAdvert(placement: string): Promise<BannerAdvert | undefined> {
  if (!placement || !(await providersOf('advert')).length) return undefined
  const advert = await advertFor(placement)
  if (!advert) return undefined
  const text = '手机会打开广告主的页面'
  return { ...advert, open: () => void simulate({ title: advert.title, text }) }
}

/**
 * Shows a video that earns the user a reward. Returns whether they watched it to the end, or nothing if there was no
 * video.
 */
export async function rewardedVideo(placement: string): Promise<boolean | undefined> {
  if (!placement || !(await providersOf('advert')).length) return undefined
  const advert = await advertFor(placement)
  if (!advert) return undefined
  const outcome = await simulate({ title: advert.title, text: '手机会播放一段视频广告' })
  return outcome === 'failed' ? undefined : outcome === 'done'
}
