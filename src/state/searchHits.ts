/** Results of the global search by kind, as the service sends them. */
export interface SearchHits {
  /** The price `sprice` is HTML. */
  resource: {
    id: number
    ads: string
    typens: string
    title: string
    sprice: string
    adress: string
  }
  /** `price` is that of the cheapest variant. */
  custom: { id: number; ads: string; name: string; price: number }
  /** `amount` is the lowest possible payment. `status` is 1 for sold goods. */
  market: { idstr: string; ads: string; status: number; title: string; amount: number }
  skill: { idstr: string; ads: string; ostype: number; title: string; price: number }
  /** `value` is the amount raised, `amount` the target, and `unit` applies to both. */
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
  /** `amount` is the price of the cheapest variant. */
  small: { id: number; ads: string; name: string; amount: number }
}
