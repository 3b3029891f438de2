/** Records of the shop for support placements. */

/** A placement in a list. */
export interface ResourceRow {
  id: number
  /** Picture. */
  ads: string
  /** Name of the type. */
  typens: string
  title: string
  /** HTML with the price, or with a note that there is none yet. */
  sprice: string
  /** City. */
  adress: string
}

/** Placements of one type, for the tab page. */
export interface ResourceCategory {
  type: number
  title: string
  list: ResourceRow[]
}

/** Value of `optype` for a fixed price. All other values mean that the price is negotiable. */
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
  /** `FIXED_PRICE`, or another value if the price is negotiable. */
  optype: number
  /** Yuan per day and unit: the regular price, and the price for certified fan stations. */
  price: number
  hzprice: number
  /** Unit shown after a price; may be empty. */
  unit: string
  /** Minimum quantity; 0 for none. */
  minsize: number
  /** 1 if the placement is booked by days only, without a quantity. */
  iscdate: number
  sharetext: string
}

/** Choices of the filter menu. The service may leave out each of them. */
export interface ResourceConfig {
  /** Names of the regions, and the cities of each region by their key. The index of a region is its id. */
  resion?: { pitems?: string[]; citems?: Record<number, Record<string, string>> }
  type?: { id: number; name: string }[] | null
  /** Highest amount that the budget filter accepts. */
  price?: { maxprice?: number | null }
}

/** A completed placement, shown as a reference. */
export interface CaseRow {
  id: number
  /** Link to a post with details. */
  weibo: string
  ads: string
  avatar: string
  user: string
  /** Time in seconds. */
  addtime: number
  msg: string
}

/** Placements that are sold as a package. */
export interface ResourcePackage {
  tags: string
  amount: number
  resource: ResourceRow[]
}

/** Days and quantity of a placement. */
export interface Booking {
  nums: number
  remark: string
  /** First and last day, such as 2020/05/01~2020/05/03. */
  reserve: string
  days: number
  /** The same span for display. A single day is written only once. */
  symds: string
}

/** A cart entry. Its price is per day and unit. */
export interface ResourceCartEntry
  extends
    Booking,
    Pick<
      ResourceRecord,
      'id' | 'title' | 'ads' | 'unit' | 'iscdate' | 'adress' | 'typens' | 'price'
    > {}
