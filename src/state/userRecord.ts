import { addMoney, parseAttachments } from '@/libs/core'
import { maskText } from '@/libs/mask'

/** Records of the signed-in user, and their conversion from the service's format. */

export interface Wallet {
  /** Coins available. */
  last_coin: number
  /** Coins earned in total. */
  total_coin: number
  /** Money available for withdrawal, in yuan. */
  last_amount: number
  attchs: Record<string, unknown>
}

/** Summary of the user's own real-name verification. */
export interface Verification {
  realname?: string
  idnostr?: string
  /** Key of the table `checkStatus`. */
  status: number
  /** 1 after a successful face check. */
  isverify: number
  /** Credit score. `iszmchk` is 1 once it has been confirmed. */
  zmscore: number
  iszmchk: number
}

export interface User {
  id: number
  nickname: string
  avatar: string
  motto: string
  /** 1 means male. */
  gender: number
  birthday: string
  /** Masked phone number. Empty if none is bound. */
  phone: string
  /** Full phone number. */
  mobile: string
  email: string
  /** 1 if security questions are set. */
  isafe: number
  /** Masked account for withdrawals, and the name of its holder. */
  alipay: string
  aliname: string
  idcard: Verification | null
  wallet: Wallet
}

export interface UserCounters {
  /** Unread chat messages. */
  webims: number
  /** Unread notices. */
  sitemsgs?: number
  /** Unread replies to tickets. */
  hcenters?: number
  weibo?: { url: string; name: string }
  hzemail?: string
}

/** Real-name record with masked personal data. */
export interface IdCard {
  userid: number
  realname: string
  idnostr: string
  /** Full ID number, to check whether another record belongs to the same person. */
  sidnostr: string
  mobile: string
  email: string
  alipay: string
  aliname: string
  bankname: string
  bankno: string
  /** Key of the table `checkStatus`. */
  status: number
  /** 1 after a successful face check. */
  isverify: number
  /** Picture of the face. */
  myself: string
  /** Time of the face check, in seconds. */
  stime: number
  /** Reason for a refusal. */
  remark: string
}

/** Documents from the application of a station, with one link per platform. */
export interface StationPapers {
  star?: string
  starid?: number
  /** Screenshot of the station's page on its platform. */
  thumb?: string
  weibo?: { link?: string }
  tieba?: { link?: string }
  douyin?: { link?: string }
  qqbuluo?: { link?: string }
}

/** Review states of a station and of a real-name record. */
export const CERTIFIED = 1
export const REFUSED = 2

export interface Station {
  id: number
  /** Version of the profile. The service uses it to detect concurrent edits. */
  edits?: number
  userid: number
  starid: number
  star: string
  name: string
  desc: string
  avatar: string
  /** 0 while it is in review, then `CERTIFIED` or `REFUSED`. */
  status: number
  /** Reason for a refusal. */
  memo?: string
  /** Key of the table `stationType`. */
  pftype: number
  weibo: string
  attchs: StationPapers
  /** The user has all permissions in the station. */
  issuper?: boolean
  /** The user's own record as an administrator. */
  role?: StationRole
  isnotify?: number
  /** 1 if the station is a member of its star's council. `isCouncilWaitCheck` is 1 while its application is pending. */
  isCouncil?: number
  isCouncilWaitCheck?: number
  /** Ids of the certified accounts on Weibo, Douyin, Tieba and QQ. Empty if not certified there. */
  uidstr?: string
  didstr?: string
  tidstr?: string
  qidstr?: string
}

/** Role and permissions of an administrator in a station. */
export interface StationRole {
  userid: number
  /** Index in the list of role names. */
  role: number
  access: string[]
  /** 1 for a finance supervisor, who approves withdrawals. */
  isfinance: number
}

/** Star that the user has joined. */
export interface JoinedStar {
  id: number
  starid: number
  star: string
  avatar: string
  /** From the star's profile. Missing details are empty. */
  cover: string
  birthday: string
  constellation: number
  occupation: string
  /** 1 if the star's community is open. */
  status: number
  signeds: number
  /** Consecutive check-ins. */
  lxsigns: number
  /** Day of the last check-in, for example 20200501. */
  signsmd: string
  /** 1 if the user gets a reminder to check in. */
  signtip: number
  userid: number
  /** Level of the fan as a letter, and the three grades that it consists of. */
  llevel: string
  lgylevel: string
  lcxlevel: string
  lzjlevel: string
  /** Total score, its three parts, and the time of the last change. */
  ltscore?: number
  lgyscore?: number
  lcxscore?: number
  lzjscore?: number
  stime?: number
  /** Rank of the user among the star's fans. */
  rank: number
  /** Amount that the user has given to the star's projects, in yuan. */
  amounts: number
}

/** Public part of a fan's record. It contains no amounts of money. */
export type FanStar = Pick<
  JoinedStar,
  | 'starid'
  | 'star'
  | 'rank'
  | 'lgylevel'
  | 'lcxlevel'
  | 'lzjlevel'
  | 'ltscore'
  | 'lgyscore'
  | 'lcxscore'
  | 'lzjscore'
  | 'stime'
>

export interface Address {
  id: number
  name: string
  tel: string
  citykey: string
  city: string
  address: string
  /** 1 for the default address. */
  isdefault: number
}

export interface SiteNotice {
  title: string
  msg: string
  link?: string
  addtime: number
  isread: number
}

export interface CoinEntry {
  /** Coins earned (`gcoin`) or spent (`scoin`). */
  gcoin: number
  scoin: number
  remark: string
  stime: number
}

export interface MoneyEntry {
  /** Positive for income, negative for expenses. */
  amount: number
  remark: string
  stime: number
}

export interface WalletMonth {
  /** Year and month, for example 202005. */
  symd: string | number
  datas: MoneyEntry[]
  /** Added by the app: the month as text (2020年05月), and the totals. */
  name?: string
  income?: number
  consume?: number
}

export interface Withdrawal {
  addtime: number
  amount: number
  servicefee: number
  /** 0 pending, 1 completed, 2 refused. */
  status: number
  remark: string
}

export interface SubscribedStation {
  id: number
  /** User id of the station's owner. */
  refid: number
  name: string
  avatar: string
  subscribs: number
  activitys: number
}

export interface Recommendation {
  ads: string
  link: string
  title: string
}

/** Change in the score of a fan or a station. */
export interface LevelEntry {
  title: string
  /** Difference to the previous score. */
  score: number
  /** Score after the change. */
  ttlscore: number
  lmsg?: string
  stime: number
}

/** Account on another platform that the user can sign in with. */
export interface OutsideAccount {
  nickname?: string
  avatar?: string
}

export interface Advert {
  ads: string
  /** Picture for tall screens. */
  lads?: string
  link?: string
  title?: string
  /** Follow flag for `openWebpage`. */
  isinner?: number
  /** Non-zero: requires a signed-in user. */
  issignin?: number
}

/* Records as the service sends them: unmasked, and with some parts as JSON text. */

export type SentWallet = Omit<Wallet, 'attchs'> & { attchs?: string }
export type SentUser = Omit<User, 'avatar' | 'alipay' | 'wallet'> & {
  avatar?: string
  alipay?: string
  wallet?: SentWallet
}
export type SentIdCard = Omit<IdCard, 'sidnostr'>
export type SentStation = Omit<Station, 'attchs'> & { attchs?: string }

/** Response with all data of the signed-in user. */
export interface UserReply {
  user: SentUser
  config: UserCounters
  stars?: JoinedStar[]
  /** Real-name record of the user's fan station, or the user's own without a station. */
  idcard?: SentIdCard | null
  station?: SentStation | null
}

/** Avatar for users who have none. */
export const DEFAULT_AVATAR = '/static/image/null/DefaultAvatar.png'

export const toWallet = (wallet: SentWallet): Wallet => ({
  ...wallet,
  attchs: parseAttachments(wallet.attchs),
})

/** Converts a user record. Fields that the service has omitted stay absent. */
export function toUser({ wallet, ...user }: Partial<SentUser>): Partial<User> {
  return {
    ...user,
    ...('avatar' in user && { avatar: user.avatar || DEFAULT_AVATAR }),
    ...('alipay' in user && { alipay: maskText(user.alipay, true) }),
    ...(wallet && { wallet: toWallet(wallet) }),
  }
}

export const toStation = (station: SentStation): Station => ({
  ...station,
  attchs: parseAttachments(station.attchs),
})

/** Masks a real-name record, but keeps the full ID number in `sidnostr`. */
export function toIdCard(card: SentIdCard): IdCard {
  return {
    ...card,
    sidnostr: card.idnostr ?? '',
    realname: maskText(card.realname),
    idnostr: maskText(card.idnostr),
    mobile: maskText(card.mobile),
    email: maskText(card.email),
    alipay: maskText(card.alipay, true),
    aliname: maskText(card.aliname),
    bankname: maskText(card.bankname),
    bankno: maskText(card.bankno),
  }
}

/** Adds the name and the totals to a month of the wallet. */
export function toWalletMonth(month: WalletMonth): WalletMonth {
  const symd = String(month.symd)
  const datas = month.datas ?? []
  const sum = (entries: MoneyEntry[]) => addMoney(...entries.map(({ amount }) => amount))
  return {
    ...month,
    datas,
    name: `${symd.slice(0, 4)}年${symd.slice(4, 6)}月`,
    income: sum(datas.filter(({ amount }) => amount > 0)),
    consume: -sum(datas.filter(({ amount }) => amount <= 0)) || 0,
  }
}
