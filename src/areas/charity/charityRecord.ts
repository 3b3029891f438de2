/** Projects of charity to which people can give, and the organisations behind them. */

/** A region, a type of charity, a way in which donors are thanked. */
export interface CharityChoice {
  id: number
  name: string
}

export interface CharityConfig {
  region: CharityChoice[]
  /** Types of charity, of the projects and of what was given elsewhere: the ids are the same. */
  rktype: CharityChoice[]
  gyobject: CharityChoice[]
  gyfeedback: CharityChoice[]
  /** What Alipay and WeChat cost on top, as a part of the sum. */
  ratiofee: number
}

/** A project in a list. */
export interface CharityRow {
  id: number
  title: string
  ads: string
  /** HTML. */
  sprice: string
  cregion: string
  cgyfeedback: string
  /** 0 while it takes no donations. */
  isoperate: number
}

/** Donors get a certificate by e-mail; all else comes in a parcel. */
export const CERTIFICATE = 2

export interface CharityProject {
  id: number
  title: string
  /** HTML. */
  desc: string
  ads: string
  pics: string[]
  /** Yuan for each share; at most `NO_PRICE` where there is none. */
  price: number
  unit: string
  /** The least number of shares, or 0. */
  minsize: number
  cregion: string
  cgyobject: string
  gyfeedback: number
  isoperate: number
  btorgid: number
  org: string
  oicon: string
  sharetext: string
}

/** The budget of such a project is talked over; nobody gives to it in the app. */
export const NO_PRICE = 0.1

/** A project with others like it. */
export interface CharityDetail {
  data: CharityProject
  list: CharityRow[]
}

export interface CharityOrganization {
  icon: string
  title: string
  cregion: string
  /** HTML. */
  desc: string
}

/** What the way into charity shows. */
export interface CharityHome {
  orgs: { id: number; icon: string; title: string }[]
  /** How many there are in all. */
  ttlorgs: number
  ttlpros: number
  category: { name: string; list: CharityRow[] }[]
}

/** Which projects a list shows. */
export interface CharityFilter {
  query: string
  /** Sums as typed. */
  minprice: string
  maxprice: string
  region: number[]
  gyobject: number[]
  gyfeedback: number[]
}
