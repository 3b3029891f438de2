/** Search and filter of the plaza's item list. */
export interface ItemSearch {
  query: string
  /** Price range in coins, as typed. */
  mincoins: string
  maxcoins: string
  ostype: number
  tagid: number
}

export const ANY = -1

export const anyItem = (): ItemSearch => ({
  query: '',
  mincoins: '',
  maxcoins: '',
  ostype: ANY,
  tagid: ANY,
})
