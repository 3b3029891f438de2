/** What the list of the plaza's items is asked for. */
export interface ItemSearch {
  query: string
  /** Coins, as typed. */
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
