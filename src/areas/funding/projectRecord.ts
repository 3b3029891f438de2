import { IdolsBmtype } from '@/libs/constants'
import { withDefaults } from '@/libs/withDefaults'

/** Funding projects, as the service sends them. Flags are 0 or 1, amounts are in yuan, times in seconds. */

/** Kinds of projects. A project for a day on the splash screen is a goods project with a `reserve`. */
export const GOODS = 1
export const BATTLE = 2
export const AUCTION = 3
export const CHECK_IN = 4
export const TASK = 5

const KINDS = [GOODS, BATTLE, AUCTION, CHECK_IN, TASK] as const
export type ProjectKind = (typeof KINDS)[number]

/** Value of `bmtype` for counting only consecutive check-in days. 1 counts all days. */
export const IN_A_ROW = 2

/** Returns the name of a project's way of counting check-ins, and the field with the number of days. */
export function checkInKind(bmtype?: number) {
  const isRow = bmtype === IN_A_ROW
  const { name } = IdolsBmtype[isRow ? IN_A_ROW : 1]!
  return { name, count: isRow ? ('lstats' as const) : ('tstats' as const) }
}

/** Review states of a project. */
export const IN_REVIEW = 0
export const ONLINE = 1
export const REFUSED = 2

/** Response code for a private project without the right code. */
export const PRIVATE = 30999

/** Stock of goods that never sell out. */
export const UNLIMITED = 99999

/** A project in a list. */
export interface ProjectCard {
  id: number
  title: string
  /** Cover picture. */
  ads: string
  isexpire: number
  /** The current total, the target, and the unit of both. */
  value: number
  amount: number
  unit: string
  /** Profile of the station that launched the project. */
  avatar: string
  nickname: string
  start?: number
  expire?: number
}

/**
 * An item for sale in a project. An auction has one item, whose price is the bidding step and whose stock is the number
 * of winners. A check-in project has one item with the price of a check-in.
 */
export interface ProjectGoods {
  id: number
  name: string
  icon: string
  memo: string
  price: number
  /** Pieces in stock, and the text that shows them. */
  store: number
  xstore: number | string
  /** Total stock, and the number of sold pieces. */
  quantity: number
  sells: number
  /** Purchase limit per user; 0 for none. */
  maxbuy: number
  /** Never sells out. */
  issurpass: number
  /** The buyer pays a deposit now and the balance later. */
  isprepaid: number
  /** The balance for each piece. 0 until the station has set it. */
  bprice?: number
  /** Delivered as a text in the order. */
  isvirtual: number
  /** All buyers get the same text. Otherwise `data` has one line per piece. */
  isonlyone: number
  /** The texts to deliver. Sent only to the project's own station. */
  data?: string
}

/** A question that supporters answer with their order. */
export interface ProjectRemark {
  name: string
  /** 1 if the answer is optional. */
  isempty: number
}

/** The station behind a project, as shown on the project's page. */
interface ProjectStation {
  sid: number
  /** User id of the station's head. */
  userid: number
  nickname: string
  avatar: string
  memo: string
  sitescore: number
  /** Selects the badge for safe withdrawals. */
  safedeposit: number
  /** 0 if the station publishes no accounts. */
  yybills: number
  councils: { avatar: string }[]
  marks: { stime: number; text: string; link?: string }[]
}

/** All data of a project's page. */
export interface Project extends ProjectStation {
  id: number
  ostype: ProjectKind
  status: number
  title: string
  /** HTML. */
  desc: string
  ads: string
  attachs: {
    thumbs?: string[]
    /** The kinds of proofs that a task requires. */
    isimage?: number
    isvideo?: number
  }

  /** Seconds until the start and the end, counted from the response. */
  stime: number
  ltime: number
  /** Number of times that an auction has been extended. */
  ltimes?: number

  /** The target; 0 for none. For an auction, the starting price. */
  amount: number
  /** The total may exceed the target. */
  issurpass: number
  donation: number
  sellstats: number
  /** Progress towards the target in percent. */
  percent: number
  joinstat: number
  /** Price of the guarantee, as a fraction of the total. */
  saferatio: number

  privacy: number
  /** The page doesn't show how much was raised. */
  ishidden: number
  isshowsales: number

  /** Goods are shipped, so the order needs an address. */
  isaddress: number
  postage: number
  /** Postage to remote regions. */
  remtepostage: number
  isremark: number
  remarks: ProjectRemark[]

  /** Version of the project, for users who may edit it. */
  edits?: number

  /** Day on the splash screen (YYYYMMDD); 0 for all other projects. */
  reserve: number
  /** Check-in projects count all days (1) or consecutive days (2). Auctions have a fixed end (1) or not (0). */
  bmtype?: number
  /** The code of a team battle. */
  pkgroup?: string
  /** Bidders who don't win an auction get a refund. */
  isrefunds?: number
  /** Coins for a completed task, and the maximum number of participants. */
  coinprice?: number
  joinlimit?: number

  sharelink: string
  sharetext: string
  starid: number
  star: { id?: number; star?: string; avatar?: string }
  goods: ProjectGoods[]

  /** Sent only to the project's own station. */
  start?: number
  expire?: number
  cryptcode?: string
}

/** Returns the rows of a list from the service. The list may be missing or contain empty entries. */
export const rows = <Row>(list?: readonly Row[] | null): Row[] => (list ?? []).filter(Boolean)

/** Numbers of a project that the service may omit. */
const FIGURES = {
  amount: 0,
  donation: 0,
  sellstats: 0,
  percent: 0,
  postage: 0,
  remtepostage: 0,
  coinprice: 0,
  joinlimit: 0,
}

/** Completes a project from the service, so that screens can rely on its lists and amounts. */
export const readProject = (sent: Project): Project => ({
  ...withDefaults(sent, FIGURES),
  // A project of an unknown kind is treated like one that sells goods.
  ostype: KINDS.includes(sent.ostype) ? sent.ostype : GOODS,
  // `normalize` leaves it as it is: in an order, the field of the same name is a text.
  reserve: Number(sent.reserve) || 0,
  attachs: { ...sent.attachs, thumbs: rows(sent.attachs?.thumbs) },
  star: { ...sent.star },
  councils: rows(sent.councils),
  marks: rows(sent.marks),
  remarks: rows(sent.remarks),
  goods: rows(sent.goods).map((goods) => withDefaults(goods, { price: 0, sells: 0, maxbuy: 0 })),
})

/** Whether a project is for a day on the splash screen. */
export const isSplash = ({ reserve }: Pick<Project, 'reserve'>) => reserve > 0

/** A user in the ranking of a project. */
export interface Supporter {
  userid: number
  avatar: string
  nick: string
  money: number
}

export interface Ranking {
  list: Supporter[]
  /** Time of day of the last update. */
  stime: string
  /** Number of participants. */
  juser: number
  /** The user's own row. `rank` starts at 1. */
  mine?: Supporter & { rank: number; yyaid: number }
}

export interface TaskRank {
  user: { userid: number; avatar: string; nick: string }
  ttlcoins: number
}

export interface JoinRow extends Supporter {
  stime: number
}

/** A team battle in the list of battles. The project with the most money comes first. */
export interface Battle {
  title: string
  ads: string
  dstr: string
  tstr: string
  items: { id: number; avatar: string; site: string; amount: number }[]
}

/** The certificate of a supporter. */
export interface JoinCertificate {
  id: number
  sn: string
  stime: string
  user: { userid: number; nick: string; avatar: string }
  station: { nickname: string; avatar: string }
  acts: { title: string; ads: string }
  items: { name: string; ads: string }[]
  sharetext: string
}
