import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import type { FoodCampaign, FoodConfig, FoodStory } from './petFoodRecord'

const fail = '网络发送异常,请重试.'

interface SentCampaign {
  weight?: number
  config?: Partial<FoodConfig>
  news?: { item?: Partial<FoodStory>[] }
}

/** Loads the state of the campaign. The service may omit any part of it. */
export async function loadFoodCampaign(): Promise<FoodCampaign | undefined> {
  const reply = await call<SentCampaign>(APIPATH.petfood_main, {}, { fail })
  if (!reply) return undefined
  const { days = {}, ftype = {}, datas = {}, fratio, sratio } = reply.config ?? {}
  const none = { value: '' }
  return {
    weight: reply.weight ?? 0,
    config: { days, ftype, datas, fratio: fratio ?? 0, sratio: sratio ?? 0 },
    news: {
      item: (reply.news?.item ?? []).map((story) => ({
        link: story.link ?? none,
        image: story.image ?? none,
        title: story.title ?? none,
      })),
    },
  }
}
