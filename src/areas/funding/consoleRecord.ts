import type { ProjectKind } from './projectRecord'

/** Records that only a station sees about its own projects and their money. */

/** The state of a project, for the station that launched it. */
export interface LaunchedProject {
  id: number
  title: string
  ads: string
  ostype: ProjectKind
  status: number
  /** Reason why the review refused the project. */
  memo: string
  /** Whether the project is for a day on the splash screen, and which day. */
  isopen: number
  reserve: number
  /** 0 if the project can't be changed any more. */
  isupdate: number
  /** 1 if money can be withdrawn before the project ends. */
  iswithdraw: number
  /** Whole days until the end. `lstday` stops at 0, `ostday` becomes negative after the end. */
  lstday: number
  ostday: number
  donation: number
  /** Money that has been withdrawn. */
  deposit: number
  value: number
  joinstat: number
  /** Coins that are left to reward completed tasks. */
  coins?: number
  /** 0 if no goods have a deposit, 1 until the balances are set, 2 afterwards. */
  isprepaid: number
  goods: DepositGoods[]
  privacy: number
  cryptcode: string
  /** The code of its team battle; empty after the project has left it. May be missing. */
  pkgroup?: string
  /** `isaddressv2`: goods are shipped. `isaddress`: supporters may still change their address. */
  isaddressv2: number
  isaddress: number
  /** Download link for the list of all sales. */
  export: string
}

export interface DepositGoods {
  id: number
  name: string
  /** The deposit per piece. */
  price: number
  isprepaid: number
  /** The balance due per piece; 0 until it is set. */
  bprice: number
}

interface SalesFigures {
  amount: number
  xsale: number
  refunds: number
}

export interface Sales {
  goods: (SalesFigures & { name: string; price: number })[]
  /** Totals of all goods, with a text instead of the price. Some services omit them. */
  stats: SalesFigures & { price: string }
}

/** An order that the station can refund. */
export interface RefundRow {
  id: number
  nickname: string
  title: string
  nums: number
  amount: number
  remark: string
  status: number
  /** Selected on the screen. */
  ischecked?: number
}

/** Number of withdrawals before this one, and the expected time of arrival. */
export interface WithdrawalQueue {
  nsize: number
  smdstr: string
}

export interface ProjectWithdrawal {
  id: number
  amount: number
  /** A key of `transferStatus`. */
  status: number
  stime: number
  dztime: number
  shtaddtime: string
  shtdztime: string
  lngaddtime: string
  lngdztime: string
  servicefee: number
  /** Deduction from the fee by a discount card. */
  coinfee: number
  feename: string
  alipay?: string
  bank?: { bankname: string; bankno: string }
  remark: string
  /** 3 if supervisors review the withdrawal. */
  issafe: number
}

/** A withdrawal with the decisions of its supervisors. */
export interface WithdrawalReview {
  amount: number
  status: number
  stime: number
  /** Deadline for their decisions. */
  dotime: number
  feetype: number
  servicefee: number
  coinfee: number
  remark: string
  alipay?: string
  /** JSON text: `bankname`, `bankno` and `realname`. */
  bank?: string
  users: {
    userid: number
    nick: string
    avatar: string
    phone: string
    /** Empty if the supervisor has left the station. */
    role: number | ''
    /** A key of `osChkStatus`. */
    status: number
    stime: number
  }[]
}

export interface WaitingWithdrawal {
  depositid: number
  title: string
  ads: string
  amount: number
  dremark: string
}

/** A project in its station's own list. */
export interface StationProject {
  id: number
  title: string
  ads: string
  desc: string
  ostype: ProjectKind
  status: number
  start: number
  expire: number
  isexpire: number
  value: number
  donation: number
  deposit: number
  joinstat: number
  reserve: number
  coins: number
}

export interface StationMoney {
  totalAmount: number
  /** Money that can still be withdrawn. */
  lastAmount: number
  payStats: { keys: string[]; vals: number[] }
}

/** A project whose money can be spent. */
export interface PayingProject {
  id: number
  title: string
  ads: string
  lstAmount: number
}

/** The public profile of a station. */
export interface PublicStation {
  id: number
  userid: number
  name: string
  desc: string
  avatar: string
  /** 1 if supervisors review its withdrawals. */
  isnotify: number
  iscertified: number
  /** 1 if the user subscribes to it. */
  issubscrib: number
  subscribs: number
  activitys: number
  /** Its accounts on Weibo, Douyin, Tieba and QQ; empty for none. */
  uidstr: string
  didstr: string
  tidstr: string
  qidstr: string
}

export interface StationScore {
  score: number
  oscore: number
  tscore: number
  uscore: number
  olevel: string
  tlevel: string
  ulevel: string
  stime: number
  attchs: {
    issafe?: number
    avgzm?: number | string
    isrecord?: number
    records?: number
    idcheck?: number
    safeuser?: number
  }
}
