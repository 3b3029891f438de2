import { KIND } from '@/areas/order/orderRecord'
import { priceText, type Amount } from '@/libs/core/money'

export const isSkillOrder = ({ optype }: { optype: number }) =>
  optype === KIND.SERVICE || optype === KIND.TASK

/* Service shops. */

/** Saved, and not on the market yet. */
export const WAITING = 0
export const LISTED = 1
export const TAKEN_DOWN = 2
/** In the place of a shop: the user has none. */
export const NO_SHOP = 99
/** The service's word for it. */
export const HAS_NONE = 30001

/** A service of a shop. */
export interface ServiceItem {
  id: number
  /** Opens the page of the service. */
  idstr: string
  title: string
  /** The number of its category. */
  ostype: number
  /** Yuan for each piece. */
  price: number
  desc: string
  ads: string
  thumbs: string[]
  /** 1 while it is on offer. */
  status: number
}

export interface ServiceShop {
  id: number
  idstr: string
  userid: number
  status: typeof WAITING | typeof LISTED | typeof TAKEN_DOWN
  title: string
  ads: string
  thumbs: string[]
  desc: string
  price: number
  /** Of what is on offer: the lowest price, and the categories. */
  minprice: number
  ostypes: number[]
  /** What the buyers gave, 0 to 5. */
  grade: number
  stime: number
  sharetext: string
  services: ServiceItem[]
}

/** Whether a shop or a service can be booked. The record of a single service comes without a status then. */
export const isListed = ({ status = LISTED }: { status?: number }) => status === LISTED

/** The services of a shop that can be bought. */
export const onOffer = <Service extends { status?: number }>(
  shop: { status?: number },
  services: readonly Service[],
): Service[] => (isListed(shop) ? services.filter(isListed) : [])

/** What its price is said to be. */
export const leastPrice = ({ minprice }: Pick<ServiceShop, 'minprice'>) =>
  minprice ? `${priceText(minprice)}起` : '暂无在售服务'

/** The user's own shop, or the word that there is none. */
export type OwnShop = ServiceShop | { status: typeof NO_SHOP }

/** The shop, where there is one. */
export const shopOf = (own?: OwnShop | null): ServiceShop | undefined =>
  own && own.status !== NO_SHOP ? own : undefined

/** A service among those of other shops. */
export type ServiceRow = Pick<ServiceItem, 'idstr' | 'ostype' | 'ads' | 'title' | 'price'>

/** A service with the shop that offers it: `id`, `userid` and the texts beside it are those of the shop. */
export interface ServiceDetail extends Pick<
  ServiceShop,
  'id' | 'userid' | 'title' | 'ads' | 'desc' | 'thumbs' | 'sharetext'
> {
  status?: ServiceShop['status']
  /** Opens the shop. */
  midstr: string
  service: Pick<ServiceItem, 'id' | 'idstr' | 'title' | 'ostype' | 'price' | 'desc'> & {
    status?: number
    grade: number
  }
}

/** The service's word where there is nothing to ask back, any more or for now. */
export const REFUND_SETTLED = 30099

/* Paid tasks. */

/** How a task on the board stands; in its own record `status` says whether it is listed. */
export const OPEN = 0
export const DONE = 1
/** Somebody is at it. */
export const TAKEN = 2
export const OVER = 3

export interface TaskRecord {
  id: number
  idstr: string
  /** Who posted it, and who does it; 0 while nobody was chosen. */
  userid: number
  opuserid: number
  title: string
  desc: string
  ads: string
  thumbs: string[]
  ostype: number
  reftype: 1
  /** The deposit that its owner set, and what was paid so far. */
  price: number
  amount: number
  /** Seconds: the end, and when it was posted. */
  expire: number
  stime: number
  status: typeof WAITING | typeof LISTED | typeof TAKEN_DOWN
  /** 0 not listed yet, 1 listed, 2 taken down by staff. */
  ischeck: number
  /** The signed-in user has accepted it. */
  isaccept: number
  /** The executor has reported that it is done, the owner has confirmed it, and graded it. */
  isfinish: number
  isconfirm: number
  isgrade: number
  /** It is settled whether the executor gets more than the deposit. */
  isoverpay: number
  /** 1 or 2 while the owner wants the money back, 3 when they have it; the ticket about it. */
  refundstatus: number
  eventid: number
  sharelink: string
  sharetext: string
}

/** A task on the board. Its `status` is one of `OPEN`, `DONE`, `TAKEN` and `OVER`. */
export type BoardTask = Pick<
  TaskRecord,
  'idstr' | 'ostype' | 'ads' | 'title' | 'price' | 'stime'
> & { status: number }

/** What the user has posted, bought, or does for others: a task, or a service that was bought. */
export interface SkillOrder extends Omit<TaskRecord, 'isaccept' | 'sharelink' | 'sharetext'> {
  /** 0 a task; else a service was bought, `idstr` is that of its shop, and `desc` what the buyer wishes. */
  original: number
  /** How many times a service was bought. */
  nums?: number
  /** The part of what was paid that discount cards took off. */
  discount?: number
  serviceid: number
  merchantid: number
  /** What is offered, or looked for. */
  sdesc: string
  /** Its number, as people see it. */
  sn: string
  addtime: number
  /** Who has posted or bought it. */
  user: { nick: string; avatar: string }
}

/** Somebody who would do a task, with their shop. */
export interface Candidate extends Pick<
  ServiceShop,
  'userid' | 'idstr' | 'title' | 'desc' | 'grade'
> {
  /** How many have chosen them. */
  sales: number
}

export interface CandidateList {
  list: Candidate[]
  task: Pick<TaskRecord, 'id' | 'opuserid' | 'amount'>
  idstr: string
}

/** What a chat is about: enough to show it. */
export interface BasicSkill {
  id: number
  idstr: string
  title: string
  ads: string
  price: Amount
  amount?: Amount
}
