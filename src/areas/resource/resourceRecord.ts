/** The records of the shop for support placements. */

/** A placement as every list shows it. */
export interface ResourceRow {
  id: number
  /** Its picture. */
  ads: string
  /** Name of its type. */
  typens: string
  title: string
  /** HTML: its price, or that there is none yet. */
  sprice: string
  /** Its city. */
  adress: string
}

/** Some placements of one type, for the tab page. */
export interface ResourceCategory {
  type: number
  title: string
  list: ResourceRow[]
}

/** How a placement is sold: the other ways are all by negotiation. */
export const FIXED_PRICE = 4

export interface ResourceRecord {
  id: number
  title: string
  ads: string
  pics: string[]
  adress: string
  typens: string
  type: number
  /** HTML. */
  desc: string
  /** `FIXED_PRICE`, or by negotiation only. */
  optype: number
  /** Yuan for a day and a unit: for everybody, and for certified fan stations. */
  price: number
  hzprice: number
  /** Stands behind a price; may be empty. */
  unit: string
  /** The least quantity; 0 for any. */
  minsize: number
  /** 1 when it is booked by days alone, without a quantity. */
  iscdate: number
  sharetext: string
}

/** What can be filtered by. */
export interface ResourceConfig {
  /** The regions, and the cities of each by their key. A region is known by its position. */
  resion: { pitems: string[]; citems: Record<number, Record<string, string>> }
  type: { id: number; name: string }[] | null
  /** The highest amount that the budget takes. */
  price: { maxprice: number }
}

/** A placement that was carried out. */
export interface CaseRow {
  id: number
  /** Where more about it can be read. */
  weibo: string
  ads: string
  avatar: string
  user: string
  /** In seconds. */
  addtime: number
  msg: string
}

/** Placements that are sold together. */
export interface ResourcePackage {
  tags: string
  amount: number
  resource: ResourceRow[]
}

/** For which days a placement is wanted, and how many of it. */
export interface Booking {
  nums: number
  remark: string
  /** First and last day, as 2020/05/01~2020/05/03. */
  reserve: string
  days: number
  /** These days as people read them: a single one stands alone. */
  symds: string
}

/** An entry of the cart. Its price is that of a day and a unit. */
export interface ResourceCartEntry
  extends
    Booking,
    Pick<
      ResourceRecord,
      'id' | 'title' | 'ads' | 'unit' | 'iscdate' | 'adress' | 'typens' | 'price'
    > {}
