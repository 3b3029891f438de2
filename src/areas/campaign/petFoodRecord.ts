import { addMoney, timesMoney } from '@/libs/core/money'

/** Food for stray cats and dogs that fans give in the name of a star. Weights are in grams. */

export interface FoodOffer {
  amount: number
  weight: number
}

export interface FoodConfig {
  /** Names of the terms and of the kinds of food, by their keys. */
  days: Record<string, string>
  ftype: Record<string, string>
  /** The offer for each kind of food and each term. */
  datas: Record<string, Record<string, FoodOffer>>
  /** The platform adds one yuan for so many. */
  fratio: number
  /** Charity points for each yuan of both. */
  sratio: number
}

/** Keys of the chosen food and term. */
export interface FoodChoice {
  ftype: string
  days: string
}

export interface FoodStory {
  link: { value: string }
  image: { value: string }
  title: { value: string }
}

export interface FoodCampaign {
  /** Given so far. */
  weight: number
  config: FoodConfig
  news: { item: FoodStory[] }
}

/** A star in the ranking, or a fan who gives for one. */
export interface FoodStar {
  starid: number
  star: { star: string; avatar: string }
  ttlFoods: number
}
export interface FoodDonor {
  user: { userid: number; nick: string; avatar: string }
  ttlFoods: number
}

export const weightText = (grams: number) =>
  grams < 100_000 ? `${grams}g` : `${Math.round(grams / 1000)}kg`

/** What a donation brings: the platform adds its share, and both count. */
export function donationOf(amount: number, { fratio, sratio }: FoodConfig) {
  const added = timesMoney(amount, 1 / fratio)
  const total = addMoney(amount, added)
  return { added, total, points: Math.round(total * sratio) }
}
