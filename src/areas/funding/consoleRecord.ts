import type { ProjectKind } from './projectRecord'

/** What a station sees of the projects that it launched, and of their money. */

/** How a project stands, for the station that launched it. */
export interface LaunchedProject {
  id: number
  title: string
  ads: string
  ostype: ProjectKind
  status: number
  /** Why it was refused. */
  memo: string
  /** It is for a day of the splash screen, and for which. */
  isopen: number
  reserve: number
  /** 0 when nothing of it can be changed any more. */
  isupdate: number
  /** Money can be withdrawn before the end. */
  iswithdraw: number
  /** Whole days to the end, and the same going on below 0. */
  lstday: number
  ostday: number
  donation: number
  /** What has been withdrawn. */
  deposit: number
  value: number
  joinstat: number
  /** With so many coins whoever looks can still pay for what fans do. */
  coins?: number
  /** 0 without deposit goods, 1 while their balances are open, 2 when they are set. */
  isprepaid: number
  goods: DepositGoods[]
  privacy: number
  cryptcode: string
  /** The code of its team battle, empty once it has left. May be missing. */
  pkgroup?: string
  /** Goods are shipped; `isaddress` says whether supporters may still change where to. */
  isaddressv2: number
  isaddress: number
  /** Where the list of everything sold can be downloaded. */
  export: string
}

export interface DepositGoods {
  id: number
  name: string
  /** The deposit that was paid. */
  price: number
  isprepaid: number
  /** What is still due for a piece; 0 until it is set. */
  bprice: number
}

interface SalesFigures {
  amount: number
  xsale: number
  refunds: number
}

export interface Sales {
  goods: (SalesFigures & { name: string; price: number })[]
  /** All of them together, with a text for the price. */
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
  /** Ticked on the screen. */
  ischecked?: number
}

/** How many withdrawals wait before this one, and when it would arrive. */
export interface WithdrawalQueue {
  nsize: number
  smdstr: string
}

export interface ProjectWithdrawal {
  id: number
  amount: number
  /** By the table `transferStatus`. */
  status: number
  stime: number
  dztime: number
  shtaddtime: string
  shtdztime: string
  lngaddtime: string
  lngdztime: string
  servicefee: number
  /** What a card took off the fee. */
  coinfee: number
  feename: string
  alipay?: string
  bank?: { bankname: string; bankno: string }
  remark: string
  /** 3 when supervisors watch over it. */
  issafe: number
}

/** A withdrawal with what its supervisors decided. */
export interface WithdrawalReview {
  amount: number
  status: number
  stime: number
  /** Until when they can decide. */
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
    role: string
    /** By the table `osChkStatus`. */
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
  /** What can still be withdrawn. */
  lastAmount: number
  payStats: { keys: string[]; vals: number[] }
}

/** A project whose money can pay for something. */
export interface PayingProject {
  id: number
  title: string
  ads: string
  lstAmount: number
}

/** A station as everybody sees it. */
export interface PublicStation {
  id: number
  userid: number
  name: string
  desc: string
  avatar: string
  /** Withdrawals are watched over. */
  isnotify: number
  iscertified: number
  /** The user subscribes to it. */
  issubscrib: number
  subscribs: number
  activitys: number
  /** Its accounts elsewhere: Weibo, Douyin, Tieba, QQ; empty for none. */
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
