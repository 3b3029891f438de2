import { addMoney, timesMoney } from '@/libs/core/money'
import type { NamedStar } from './namedStar'

/** Food for stray cats and dogs that fans donate in the name of a star. Weights are in grams. */

export interface FoodOffer {
  amount: number
  weight: number
}

export interface FoodConfig {
  /** Names of the durations and of the kinds of food, by key. */
  days: Record<string, string>
  ftype: Record<string, string>
  /** Offers by kind of food and duration. */
  datas: Record<string, Record<string, FoodOffer> | undefined>
  /** The platform adds one yuan per this many donated yuan; 0 if it adds nothing. */
  fratio: number
  /** Charity points per yuan, including the platform's share. */
  sratio: number
}

/** Keys of the chosen kind of food and duration. */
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
  /** Total weight donated so far. */
  weight: number
  config: FoodConfig
  news: { item: FoodStory[] }
}

/** A star in the ranking. `FoodDonor` is a fan who donates in the star's name. */
export interface FoodStar {
  starid: number
  star: NamedStar
  ttlFoods: number
}
export interface FoodDonor {
  user: { userid: number; nick: string; avatar: string }
  ttlFoods: number
}

export const weightText = (grams: number) =>
  grams < 100_000 ? `${grams}g` : `${Math.round(grams / 1000)}kg`

/** Returns the platform's share of a donation, the total, and the charity points for it. */
export function donationOf(amount: number, { fratio, sratio }: FoodConfig) {
  const added = fratio ? timesMoney(amount, 1 / fratio) : 0
  const total = addMoney(amount, added)
  return { added, total, points: Math.round(total * sratio) }
}
