import { IdolsBmtype } from '@/libs/constants'

/** Funding projects as the service tells them. Flags are 0 or 1, amounts are in yuan, times in seconds. */

/** Kinds of projects. A project for a day of the splash screen is a goods project with a `reserve`. */
export const GOODS = 1
export const BATTLE = 2
export const AUCTION = 3
export const CHECK_IN = 4
export const TASK = 5

export type ProjectKind =
  typeof GOODS | typeof BATTLE | typeof AUCTION | typeof CHECK_IN | typeof TASK

/** Check-ins count all days (1) or those in a row (2). */
export const IN_A_ROW = 2

/** How a check-in project counts: the word for it, and the field with the days of somebody. */
export function checkInKind(bmtype?: number) {
  const isRow = Number(bmtype) === IN_A_ROW
  const { name } = IdolsBmtype[isRow ? IN_A_ROW : 1]!
  return { name, count: isRow ? ('lstats' as const) : ('tstats' as const) }
}

/** Review states of a project. */
export const IN_REVIEW = 0
export const ONLINE = 1
export const REFUSED = 2

/** What the service answers instead of a private project, until it gets the right code. */
export const PRIVATE = 30999

/** The stock of goods that never run out. */
export const UNLIMITED = 99999

/** A project in a list. */
export interface ProjectCard {
  id: number
  title: string
  /** The cover. */
  ads: string
  isexpire: number
  /** What came together, the target, and the unit of both. */
  value: number
  amount: number
  unit: string
  /** Of the station that launched it. */
  avatar: string
  nickname: string
  start?: number
  expire?: number
}

/**
 * What is on sale in a project. An auction has one row, whose price is the step of a bid and whose stock
 * is the number of winners; a check-in project has one with the price of a check-in.
 */
export interface ProjectGoods {
  id: number
  name: string
  icon: string
  memo: string
  price: number
  /** What is left, and how the screens write it. */
  store: number
  xstore: number | string
  /** The whole stock, and what was sold of it. */
  quantity: number
  sells: number
  /** The most that one person may buy; 0 for no limit. */
  maxbuy: number
  /** Never runs out. */
  issurpass: number
  /** Only a deposit is paid now, the balance later. */
  isprepaid: number
  /** Delivered as a text into the order. */
  isvirtual: number
  /** Everybody gets the same text; else each piece has a line of its own. */
  isonlyone: number
  /** The texts that are delivered; only the project's own station gets them. */
  data?: string
}

/** Something that supporters tell with their order. */
export interface ProjectRemark {
  name: string
  /** 1 when it may stay empty. */
  isempty: number
}

/** The station behind a project, as the project's page shows it. */
interface ProjectStation {
  sid: number
  /** The account of the station's head. */
  userid: number
  nickname: string
  avatar: string
  memo: string
  sitescore: number
  /** Picks the badge of its deposit. */
  safedeposit: number
  /** 0 when it keeps no public accounts. */
  yybills: number
  councils: { avatar: string }[]
  marks: { stime: number; text: string; link?: string }[]
}

/** A project with everything that its page shows. */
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
    /** Which proofs a task wants. */
    isimage?: number
    isvideo?: number
  }

  /** Seconds to the start and to the end, as the answer was given. */
  stime: number
  ltime: number
  /** How often an auction has been extended. */
  ltimes?: number

  /** The target, 0 for none; for an auction the starting price. */
  amount: number
  /** Payments may take the sum above the target. */
  issurpass: number
  donation: number
  sellstats: number
  /** Progress towards the target. */
  percent: number
  joinstat: number
  /** What the guarantee costs, as a part of the price. */
  saferatio: number

  privacy: number
  /** The page doesn't tell what came in. */
  ishidden: number
  isshowsales: number

  /** Goods are shipped: an address is needed. */
  isaddress: number
  postage: number
  /** Postage to remote provinces. */
  remtepostage: number
  isremark: number
  remarks: ProjectRemark[]

  /** The mark of its last change, for those who may edit it. */
  edits?: number

  /** The day on the splash screen (YYYYMMDD), 0 for any other project. */
  reserve: number
  /** Check-ins count all days (1) or days in a row (2); an auction has a fixed end (1) or not (0). */
  bmtype?: number
  /** The code of a team battle. */
  pkgroup?: string
  /** An auction pays back who did not win. */
  isrefunds?: number
  /** Coins for a completed task, and the most people who can take it. */
  coinprice?: number
  joinlimit?: number

  sharelink: string
  sharetext: string
  starid: number
  star: { id?: number; star?: string; avatar?: string }
  goods: ProjectGoods[]

  /** Only the project's own station gets these. */
  start?: number
  expire?: number
  cryptcode?: string
}

/** The rows of a list that may have been left out, or have gaps. */
export const rows = <Row>(list?: readonly Row[] | null): Row[] => (list ?? []).filter(Boolean)

/** A project as it came from the service: screens find their lists and sums, whatever was left out. */
export const readProject = (sent: Project): Project => ({
  ...sent,
  ostype: (Number(sent.ostype) || GOODS) as ProjectKind,
  donation: Number(sent.donation) || 0,
  attachs: { ...sent.attachs, thumbs: rows(sent.attachs?.thumbs) },
  star: { ...sent.star },
  councils: rows(sent.councils),
  marks: rows(sent.marks),
  remarks: rows(sent.remarks),
  goods: rows(sent.goods).map((goods) => ({ ...goods, price: Number(goods.price) || 0 })),
})

/** A project for a day of the app's splash screen. */
export const isSplash = ({ reserve }: Pick<Project, 'reserve'>) => Number(reserve) > 0

/** Somebody in the ranking of a project. */
export interface Supporter {
  userid: number
  avatar: string
  nick: string
  money: number
}

export interface Ranking {
  list: Supporter[]
  /** When it was worked out, as a time of the day. */
  stime: string
  /** How many people take part. */
  juser: number
  /** The user's own row; places count from 1. */
  mine?: Supporter & { rank: number; yyaid: number }
}

export interface TaskRank {
  user: { userid: number; avatar: string; nick: string }
  ttlcoins: number
}

export interface JoinRow extends Supporter {
  stime: number
}

/** A team battle in the battle square; the first project is the measure of all. */
export interface Battle {
  title: string
  ads: string
  dstr: string
  tstr: string
  items: { id: number; avatar: string; site: string; amount: number }[]
}

/** The certificate of somebody's support. */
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
