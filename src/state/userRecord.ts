import { addMoney, parseAttachments } from '@/libs/core'
import { maskText } from '@/libs/mask'

/** The records of the signed-in user, and how they come from the service. */

export interface Wallet {
  /** Coins to spend. */
  last_coin: number
  /** Coins gained in all. */
  total_coin: number
  /** Money that can be withdrawn, in yuan. */
  last_amount: number
  attchs: Record<string, unknown>
}

/** What other pages ask about the user's own verification. */
export interface Verification {
  realname?: string
  idnostr?: string
  /** By the table `checkStatus`. */
  status: number
  /** 1 when the face has been checked. */
  isverify: number
  /** Credit score, and 1 when it has been confirmed. */
  zmscore: number
  iszmchk: number
}

export interface User {
  id: number
  nickname: string
  avatar: string
  motto: string
  /** 1 is male. */
  gender: number
  birthday: string
  /** The bound number for showing; empty without one. */
  phone: string
  /** The bound number in full. */
  mobile: string
  email: string
  /** 1 when security questions are set. */
  isafe: number
  /** Payout account, masked, and its holder. */
  alipay: string
  aliname: string
  idcard: Verification | null
  wallet: Wallet
}

export interface UserCounters {
  /** Unread chat messages. */
  webims: number
  /** Unread site notices. */
  sitemsgs?: number
  /** Unread answers to tickets. */
  hcenters?: number
  weibo?: { url: string; name: string }
  hzemail?: string
}

/** A real-name record, its personal fields masked. */
export interface IdCard {
  userid: number
  realname: string
  idnostr: string
  /** The ID number in full, to tell whether another card names the same person. */
  sidnostr: string
  mobile: string
  email: string
  alipay: string
  aliname: string
  bankname: string
  bankno: string
  /** By the table `checkStatus`. */
  status: number
  /** 1 when the face has been checked. */
  isverify: number
  /** The picture of the face. */
  myself: string
  /** When the face was checked, in seconds. */
  stime: number
  /** Why the reviewer refused. */
  remark: string
}

/** What came with the application of a station; a link for each platform. */
export interface StationPapers {
  star?: string
  starid?: number
  /** Screenshot of the station's own page. */
  thumb?: string
  weibo?: { link?: string }
  tieba?: { link?: string }
  douyin?: { link?: string }
  qqbuluo?: { link?: string }
}

export interface Station {
  id: number
  /** The mark of the last change of its profile. */
  edits?: number
  userid: number
  starid: number
  star: string
  name: string
  desc: string
  avatar: string
  /** 0 in review, 1 certified, 2 refused. */
  status: number
  /** Why it was refused. */
  memo?: string
  /** By the table `stationType`. */
  pftype: number
  weibo: string
  attchs: StationPapers
  /** The user may do everything there. */
  issuper?: boolean
  /** The user's own record among its administrators. */
  role?: StationRole
  isnotify?: number
  /** 1 when it sits on the council of its star, and while its application waits. */
  isCouncil?: number
  isCouncilWaitCheck?: number
  /** Where it is certified: Weibo, Douyin, Tieba, QQ; empty where it isn't. */
  uidstr?: string
  didstr?: string
  tidstr?: string
  qidstr?: string
}

/** What somebody may do in a station. */
export interface StationRole {
  userid: number
  /** Position in the names of the roles. */
  role: number
  access: string[]
  /** 1 for who watches over withdrawals. */
  isfinance: number
}

/** A star that the user joined. */
export interface JoinedStar {
  id: number
  starid: number
  star: string
  avatar: string
  /** From the star's profile; what nobody has given is empty. */
  cover: string
  birthday: string
  constellation: number
  occupation: string
  /** 1 when the star's community is open. */
  status: number
  signeds: number | string
  /** Check-ins in a row. */
  lxsigns: number
  /** Day of the last check-in, as 20200501. */
  signsmd: string
  /** 1 when the user is reminded to check in. */
  signtip: number
  userid: number
  /** The fan's level as a letter, and the three grades behind it. */
  llevel: string
  lgylevel: string
  lcxlevel: string
  lzjlevel: string
  /** The score itself, the three parts of it, and when it last changed. */
  ltscore?: number
  lgyscore?: number
  lcxscore?: number
  lzjscore?: number
  stime?: number
  /** The fan's place among those of the star. */
  rank: number
  /** What the fan gave to projects for the star, in yuan. */
  amounts: number
}

/** What others learn about a fan of a star: how they stand there, and nothing about their money. */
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
  /** 1 for the address that is taken when none is chosen. */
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
  /** Coins gained, or spent. */
  gcoin: number
  scoin: number
  remark: string
  stime: number
}

export interface MoneyEntry {
  /** Positive came in, negative went out. */
  amount: number
  remark: string
  stime: number
}

export interface WalletMonth {
  /** Year and month, as 202005. */
  symd: string | number
  datas: MoneyEntry[]
  /** Added by the app: 2020年05月, and the sums. */
  name?: string
  income?: number
  consume?: number
}

export interface Withdrawal {
  addtime: number
  amount: number
  servicefee: number
  /** 0 under way, 1 done, 2 refused. */
  status: number
  remark: string
}

export interface SubscribedStation {
  id: number
  /** User id of its owner. */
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

/** How the score of a fan or a station changed. */
export interface LevelEntry {
  title: string
  /** The change. */
  score: number
  /** The score after it. */
  ttlscore: number
  lmsg?: string
  stime: number
}

/** An account elsewhere that signs the user in. */
export interface OutsideAccount {
  nickname?: string
  avatar?: string
}

export interface Advert {
  ads: string
  /** The picture for tall screens. */
  lads?: string
  link?: string
  title?: string
  /** What `openWebpage` takes as its follow flag. */
  isinner?: number
  /** Only a signed-in user may open it. */
  issignin?: number
}

/* As the service sends them: in full, and some of their parts as JSON text. */

export type SentWallet = Omit<Wallet, 'attchs'> & { attchs?: string }
export type SentUser = Omit<User, 'avatar' | 'alipay' | 'wallet'> & {
  avatar?: string
  alipay?: string
  wallet?: SentWallet
}
export type SentIdCard = Omit<IdCard, 'sidnostr'>
export type SentStation = Omit<Station, 'attchs'> & { attchs?: string }

/** Everything about the signed-in user, as one reply brings it. */
export interface UserReply {
  user: SentUser
  config: UserCounters
  stars?: JoinedStar[]
  /** The real-name record of the user's fan station, else the user's own. */
  idcard?: SentIdCard | null
  station?: SentStation | null
}

/** Stands in for the avatar of a user who has none. */
export const DEFAULT_AVATAR = '/static/image/null/DefaultAvatar.png'

export const toWallet = (wallet: SentWallet): Wallet => ({
  ...wallet,
  attchs: parseAttachments(wallet.attchs),
})

/** Puts a user record into its form; fields that did not come stay out. */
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

/** The real-name record as the app keeps it: masked, with the full number beside. */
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

/** Names a month of the wallet, and sums what came in and what went out. */
export function toWalletMonth(month: WalletMonth): WalletMonth {
  const symd = String(month.symd)
  const datas = month.datas ?? []
  const sum = (entries: MoneyEntry[]) => addMoney(...entries.map(({ amount }) => amount))
  return {
    ...month,
    datas,
    name: `${symd.slice(0, 4)}年${symd.slice(4, 6)}月`,
    income: sum(datas.filter(({ amount }) => Number(amount) > 0)),
    consume: -sum(datas.filter(({ amount }) => Number(amount) <= 0)) || 0,
  }
}
