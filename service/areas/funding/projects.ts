import {
  AUCTION,
  CHECK_IN,
  ONLINE,
  PRIVATE,
  TASK,
  UNLIMITED,
  type Project,
  type ProjectCard,
  type ProjectGoods,
  type Supporter,
} from '@/areas/funding/projectRecord'
import { FAILED, PASSED, type TaskClaim } from '@/areas/station/claimRecord'
import { addMoney } from '@/libs/core/money'
import { number, refuse, text, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile, records, type UserRecord } from '../../core/db'
import { editsOf } from '../../core/edits'
import { addToPriceDesk } from '../../core/prices'
import { toHtml } from '../../core/webPage'
import { entriesOf } from '../ledger/ledgers'
import { starOf } from '../star/stars'
import { isOnCouncil } from '../station/councilSeats'
import { PROJECT_RIGHTS } from '../station/rights'
import { scoreOf } from '../station/score'
import {
  hasRight,
  requireStation,
  stationOfUser,
  stationsOfStar,
  stationById,
} from '../station/stations'
import { sampleAuctions } from './auctionSamples'
import { sampleBattle } from './battleSamples'
import { sampleCheckIns } from './checkInSamples'
import { sampleEnded } from './endedSamples'
import { sampleJoins, sampleProjects } from './samples'
import { sampleSplash } from './splashSamples'
import { sampleTasks } from './taskSamples'

/**
 * All funding projects of all kinds, and their supporters. Donations, stock and rankings are derived from the same
 * payments.
 */

export interface StoredGoods extends Omit<ProjectGoods, 'store' | 'xstore' | 'sells'> {
  data: string
  /** The balance for each piece, set by the launcher. */
  bprice: number
  /** Number of lines in `data` that were delivered. No line is delivered twice. */
  dealt: number
}

type Kept =
  | 'id'
  | 'ostype'
  | 'status'
  | 'title'
  | 'desc'
  | 'ads'
  | 'attachs'
  | 'ltimes'
  | 'amount'
  | 'issurpass'
  | 'privacy'
  | 'ishidden'
  | 'isshowsales'
  | 'isaddress'
  | 'postage'
  | 'remtepostage'
  | 'isremark'
  | 'remarks'
  | 'reserve'
  | 'bmtype'
  | 'pkgroup'
  | 'isrefunds'
  | 'coinprice'
  | 'joinlimit'
  | 'marks'

export interface StoredProject extends Pick<Project, Kept> {
  /** The station that launched the project. */
  sid: number
  /** The administrator who launched it. Missing if it was the head. */
  launcher?: number
  start: number
  expire: number
  cryptcode: string
  goods: StoredGoods[]
  /** The reason for a refusal. */
  memo: string
  /** The withdrawn amount. */
  deposit: number
  /** Whether supporters may change their address. */
  chaddress: number
  /** Whether the balances of the deposit goods are set. */
  balanced: boolean
  /** Order in which projects joined a team battle. The lowest one leads it. */
  pkplace?: number
}

/** A supporter's payment. */
export interface Join {
  orderid: number
  yyaid: number
  /** 0 for fans without an account. */
  userid: number
  nick: string
  avatar: string
  money: number
  stime: number
  /** Number of pieces by the id of the goods. */
  nums: Record<number, number>
}

/** Coins and user are added on each request. */
export type StoredClaim = Omit<TaskClaim, 'coins' | 'user'>

export const funding = records(() => {
  const projects = sampleProjects()
  const others = [
    ...sampleAuctions(),
    ...sampleEnded(),
    ...sampleCheckIns(),
    ...sampleBattle(),
    ...sampleSplash(),
  ]
  const tasks = sampleTasks()
  return {
    projects: [...projects, ...others.map(({ project }) => project), tasks.project],
    claims: tasks.claims,
    /** Users who have entered the code of a private project, as `user,project,code`. */
    enteredCodes: new Set<string>(),
    joins: [...sampleJoins(projects), ...others.flatMap(({ joins }) => joins)],
  }
})

addToPriceDesk(
  () => funding.projects.flatMap(({ goods }) => goods),
  ({ name }) => name,
)

/** The price of the guarantee as a fraction of the order. */
export const SAFE_RATIO = 0.05

export const projectOf = (id: unknown): StoredProject =>
  funding.projects.find((row) => row.id === number(id)) ?? refuse('活动不存在')

/**
 * Returns the project of a request if the user may see it. Members of the launching station see it at any time,
 * everybody else once it is online. A private project also requires its code, from each user once. Supporters don't
 * need a new code: they must be able to raise their bid.
 */
export function projectFor({ user, body }: Pick<Call, 'user' | 'body'>): StoredProject {
  const project = projectOf(body.yyaid ?? body.id)
  if (isLauncher(user?.id, project)) return project
  if (project.status !== ONLINE) refuse('活动不存在')
  const isCorrect = text(body.cryptcode) === project.cryptcode
  const entry = [user?.id, project.id, project.cryptcode].join()
  if (user && isCorrect) funding.enteredCodes.add(entry)
  const isKnown = isCorrect || funding.enteredCodes.has(entry) || hasJoined(user?.id, project)
  if (project.privacy && !isKnown) {
    refuse('请输入正确的验证码', PRIVATE, { userid: stationById(project.sid).userid })
  }
  return project
}

/** Returns a project of the user's own station. Requires the named right, or any right about projects. */
export function ownProject(user: UserRecord, id: unknown, right?: string): StoredProject {
  const { id: sid } = requireStation(user.id, ...(right ? [right] : PROJECT_RIGHTS))
  const project = projectOf(id)
  return project.sid === sid ? project : refuse('活动不存在')
}

/** Returns the projects of a station, the oldest first. */
export const projectsOf = (sid: number) => funding.projects.filter((row) => row.sid === sid)

/** Whether the user is a member of the station that launched the project. */
export const isLauncher = (userid: number | undefined, { sid }: StoredProject) =>
  !!userid && stationOfUser(userid)?.id === sid

/** Whether somebody has a right about projects in the station that launched this one. */
export const hasProjectRight = (userid: number, { sid }: StoredProject) =>
  hasRight(userid, stationById(sid), ...PROJECT_RIGHTS)

/* Figures that are derived from the payments. */

export const joinsOf = ({ id }: Pick<StoredProject, 'id'>) =>
  funding.joins.filter(({ yyaid }) => yyaid === id)

const hasJoined = (userid: number | undefined, project: StoredProject) =>
  !!userid && joinsOf(project).some((join) => join.userid === userid)

/** Returns the claims of a task, without the refused ones. */
export const claimsOf = ({ id }: Pick<StoredProject, 'id'>) =>
  funding.claims.filter(({ yyaid, status }) => yyaid === id && status !== FAILED)

/** Returns the users who work on a task. */
export const claimantsOf = (project: StoredProject) =>
  new Set(claimsOf(project).map(({ userid }) => userid))

/** Returns the coins that a claim earns when it is approved. */
export const coinsFor = ({ yyaid, nsize }: StoredClaim) =>
  nsize * Number(projectOf(yyaid).coinprice)

/** Returns the user whose coins reward the task: who launched it, or the head if that administrator has left. */
export function payerOf({ sid, launcher }: StoredProject): number {
  const { members, userid: head } = stationById(sid)
  return members.find(({ userid }) => userid === launcher)?.userid ?? head
}

/** Returns the coins that a task has paid to its participants. */
export const paidCoinsOf = (project: StoredProject) =>
  claimsOf(project)
    .filter(({ status }) => status === PASSED)
    .reduce((sum, claim) => sum + coinsFor(claim), 0)

/** Counts payments, or claims in a task. */
export const joinCountOf = (project: StoredProject) =>
  (project.ostype === TASK ? claimsOf(project) : joinsOf(project)).length

export const donationOf = (project: StoredProject) =>
  addMoney(...joinsOf(project).map(({ money }) => money))

/** Returns the number of sold pieces by the id of the goods, for one supporter or for all. */
export function soldOf(project: StoredProject, userid?: number): Record<number, number> {
  const sold: Record<number, number> = {}
  for (const join of joinsOf(project)) {
    if (userid !== undefined && join.userid !== userid) continue
    for (const [id, nums] of Object.entries(join.nums)) {
      sold[Number(id)] = (sold[Number(id)] ?? 0) + nums
    }
  }
  return sold
}

export const hasEnded = ({ expire }: StoredProject) => expire <= seconds()

/** Returns the number of sold pieces. The items of an auction are sold when it ends. */
export function piecesOf(project: StoredProject): number {
  if (project.ostype !== AUCTION) {
    return Object.values(soldOf(project)).reduce((sum, nums) => sum + nums, 0)
  }
  return hasEnded(project) ? Math.min(supportersOf(project).length, project.goods[0]!.quantity) : 0
}

/** Returns the remaining stock. A delivered code is used up, even if its payment was refunded. */
export function storeOf(goods: StoredGoods, sold = 0): number {
  const { quantity, isvirtual, isonlyone, data, dealt } = goods
  if (isvirtual && !isonlyone) return Math.max(data.split('\n').length - dealt, 0)
  return quantity >= UNLIMITED ? UNLIMITED : Math.max(quantity - sold, 0)
}

/** Identifies a supporter. Only fans without an account are identified by their name, because users can change it. */
export const supporterKey = ({ userid, nick }: Pick<Join, 'userid' | 'nick'>) =>
  `${userid}/${userid ? '' : nick}`

/** Returns the current name and picture of a supporter. */
export const profileOf = ({ userid, nick, avatar }: Join) =>
  userid ? publicProfile(userid) : { userid, nick, avatar }

/** Returns the supporters by the amount that they gave. On a tie, the one who reached it earlier comes first. */
export function supportersOf(project: StoredProject): Supporter[] {
  const rows = new Map<string, Supporter>()
  for (const join of joinsOf(project)) {
    const key = supporterKey(join)
    const money = addMoney(rows.get(key)?.money ?? 0, join.money)
    rows.delete(key)
    rows.set(key, { ...profileOf(join), money })
  }
  return [...rows.values()].sort((one, other) => other.money - one.money)
}

export function rankingOf(project: StoredProject, userid?: number) {
  const list = supportersOf(project)
  const rank = userid ? list.findIndex((row) => row.userid === userid) : -1
  return {
    list: list.slice(0, 50),
    stime: seconds(),
    juser: list.length,
    ...(rank >= 0 && { mine: { ...list[rank]!, rank: rank + 1, yyaid: project.id } }),
  }
}

/* Records for the app. */

/** Returns the progress of a project, in pieces, check-ins or participants. */
function progressOf(project: StoredProject): Pick<ProjectCard, 'value' | 'amount' | 'unit'> {
  const { ostype, goods, joinlimit = 0 } = project
  if (ostype === TASK) return { value: claimantsOf(project).size, amount: joinlimit, unit: '人' }
  const endless = goods.some(({ quantity }) => quantity >= UNLIMITED)
  return {
    value: piecesOf(project),
    amount: endless ? 0 : goods.reduce((sum, { quantity }) => sum + quantity, 0),
    unit: ostype === CHECK_IN ? '次' : '件',
  }
}

export function toCard(project: StoredProject): ProjectCard {
  const { id, title, ads, sid, start, expire } = project
  const { avatar, name } = stationById(sid)
  return {
    id,
    title,
    ads,
    isexpire: Number(hasEnded(project)),
    ...progressOf(project),
    avatar,
    nickname: name,
    start,
    expire,
  }
}

/** Returns goods for the app. Only the launcher gets the texts that virtual goods deliver. */
function toGoods(stored: StoredGoods, store: number, sells = 0, forLauncher = false): ProjectGoods {
  return {
    id: stored.id,
    name: stored.name,
    icon: stored.icon,
    memo: stored.memo,
    price: stored.price,
    store,
    xstore: store === UNLIMITED ? '充足' : store,
    quantity: stored.quantity,
    sells,
    maxbuy: stored.maxbuy,
    issurpass: stored.issurpass,
    isprepaid: stored.isprepaid,
    bprice: stored.bprice,
    isvirtual: stored.isvirtual,
    isonlyone: stored.isonlyone,
    ...(forLauncher && { data: stored.data }),
  }
}

/** Returns the complete project. Only the launcher gets its code and the original texts. */
export function toProject(project: StoredProject, forLauncher = false): Project {
  const { id, start, expire, cryptcode } = project
  const station = stationById(project.sid)
  const star = starOf(station.starid)
  const sold = soldOf(project)
  const donation = donationOf(project)
  return {
    id,
    ostype: project.ostype,
    status: project.status,
    title: project.title,
    desc: forLauncher ? project.desc : toHtml(project.desc),
    ads: project.ads,
    attachs: project.attachs,
    stime: start - seconds(),
    ltime: expire - seconds(),
    ltimes: project.ltimes,
    amount: project.amount,
    issurpass: project.issurpass,
    donation,
    sellstats: piecesOf(project),
    percent: project.amount > 0 ? Math.floor((donation / project.amount) * 100) : 0,
    joinstat: joinCountOf(project),
    saferatio: SAFE_RATIO,
    privacy: project.privacy,
    ishidden: project.ishidden,
    isshowsales: project.isshowsales,
    isaddress: project.isaddress,
    postage: project.postage,
    remtepostage: project.remtepostage,
    isremark: project.isremark,
    remarks: project.remarks,
    reserve: project.reserve,
    bmtype: project.bmtype,
    pkgroup: project.pkgroup,
    isrefunds: project.isrefunds,
    coinprice: project.coinprice,
    joinlimit: project.joinlimit,
    marks: project.marks,
    goods: project.goods.map((stored) => {
      const sells = sold[stored.id]
      // The stock of an auction is the number of winners, regardless of the number of bids.
      const store = project.ostype === AUCTION ? stored.quantity : storeOf(stored, sells)
      return toGoods(stored, store, sells, forLauncher)
    }),
    sharelink: '',
    sharetext: `${station.name}发起了「${project.title}」,一起来支持${star.star}`,
    starid: star.id,
    star: { id: star.id, star: star.star, avatar: star.avatar },
    sid: station.id,
    userid: station.userid,
    nickname: station.name,
    avatar: station.avatar,
    memo: station.desc,
    sitescore: scoreOf(station.id),
    safedeposit: Number(station.isnotify ?? 0),
    yybills: entriesOf(station.id).length,
    councils: stationsOfStar(station.starid)
      .filter((other) => isOnCouncil(other.id))
      .map(({ avatar }) => ({ avatar })),
    ...(forLauncher && { start, expire, cryptcode, edits: editsOf('project', id) }),
  }
}
