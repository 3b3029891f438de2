/** What the search through everything finds of each kind, as the service sends it. */
export interface SearchHits {
  /** Its price is HTML. */
  resource: {
    id: number
    ads: string
    typens: string
    title: string
    sprice: string
    adress: string
  }
  /** The price of its cheapest variant. */
  custom: { id: number; ads: string; name: string; price: number }
  /** What one pays at least; `status` is 1 when they are sold. */
  market: { idstr: string; ads: string; status: number; title: string; amount: number }
  skill: { idstr: string; ads: string; ostype: number; title: string; price: number }
  /** What came together, the target, and the unit of both. */
  idols: {
    id: number
    ads: string
    isexpire: number
    title: string
    value: number
    amount: number
    unit: string
    avatar: string
    nickname: string
  }
  /** The price of its cheapest variant. */
  small: { id: number; ads: string; name: string; amount: number }
}
