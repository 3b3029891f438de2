/** Records of charity projects and of the organisations that run them. */

/** A region, a charity type or a kind of thank-you gift. */
export interface CharityChoice {
  id: number
  name: string
}

export interface CharityConfig {
  region: CharityChoice[]
  /** Charity types: `rktype` for donations, `gyobject` for projects. Both lists use the same ids. */
  rktype: CharityChoice[]
  gyobject: CharityChoice[]
  gyfeedback: CharityChoice[]
  /** Fee of Alipay and WeChat, as a fraction of the amount. */
  ratiofee: number
}

export interface CharityRow {
  id: number
  title: string
  ads: string
  /** Price as HTML. */
  sprice: string
  cregion: string
  cgyfeedback: string
  /** 0 while the project accepts no donations. */
  isoperate: number
}

/** Value of `gyfeedback`: donors get a certificate by email. All other thank-you gifts are sent by post. */
export const CERTIFICATE = 2

export interface CharityProject {
  id: number
  title: string
  /** HTML. */
  desc: string
  ads: string
  pics: string[]
  /** Yuan per share. Projects without a fixed price have `NO_PRICE` or less. */
  price: number
  unit: string
  /** Minimum number of shares; 0 for none. */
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

/** Up to this price, the budget of a project is negotiable, and nobody can donate to it in the app. */
export const NO_PRICE = 0.1

/** A project with similar ones. */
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

/** Content of the charity home page. */
export interface CharityHome {
  orgs: { id: number; icon: string; title: string }[]
  /** Total numbers of organisations and projects. */
  ttlorgs: number
  ttlpros: number
  category: { name: string; list: CharityRow[] }[]
}

export interface CharityFilter {
  query: string
  /** Price range as typed. */
  minprice: string
  maxprice: string
  region: number[]
  gyobject: number[]
  gyfeedback: number[]
}
