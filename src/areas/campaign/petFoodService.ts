import { APIPATH } from '@/libs/config'
import { call } from '@/libs/core'
import { withDefaults } from '@/libs/withDefaults'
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
  const { weight, config, news } = reply
  const none = { value: '' }
  const story = { link: none, image: none, title: none }
  return {
    weight: weight ?? 0,
    config: withDefaults(config, { days: {}, ftype: {}, datas: {}, fratio: 0, sratio: 0 }),
    news: { item: (news?.item ?? []).map((sent) => withDefaults(sent, story)) },
  }
}
