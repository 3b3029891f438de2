import { KIND } from '@/areas/order/orderRecord'
import { priceText, type Amount } from '@/libs/core/money'

export const isSkillOrder = ({ optype }: { optype: number }) =>
  optype === KIND.SERVICE || optype === KIND.TASK

/* Service shops. */

/** Saved, but not on the market yet. */
export const WAITING = 0
export const LISTED = 1
export const TAKEN_DOWN = 2
/** Replaces the status of a shop if the user has none. */
export const NO_SHOP = 99
/** Response code if the user has no shop. */
export const HAS_NONE = 30001

/** A service in a shop. */
export interface ServiceItem {
  id: number
  /** Id in the address of the service's page. */
  idstr: string
  title: string
  /** Id of the category. */
  ostype: number
  /** Yuan per unit. */
  price: number
  desc: string
  ads: string
  thumbs: string[]
  /** 1 when the service is available. */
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
  /** HTML. The owner's form returns it unchanged. */
  desc: string
  price: number
  /** Lowest price (`minprice`) and categories (`ostypes`) of the available services. */
  minprice: number
  ostypes: number[]
  /** Average rating by buyers, 0 to 5. */
  grade: number
  stime: number
  sharetext: string
  services: ServiceItem[]
}

/** Returns whether a shop or a service can be booked. The record of a bookable single service has no status. */
export const isListed = ({ status = LISTED }: { status?: number }) => status === LISTED

/** Returns the available services of a shop. */
export const onOffer = <Service extends { status?: number }>(
  shop: { status?: number },
  services: readonly Service[],
): Service[] => (isListed(shop) ? services.filter(isListed) : [])

/** Returns the price text of a shop. */
export const leastPrice = ({ minprice }: Pick<ServiceShop, 'minprice'>) =>
  minprice ? `${priceText(minprice)}起` : '暂无在售服务'

/** The user's own shop, or `NO_SHOP` as its status. */
export type OwnShop = ServiceShop | { status: typeof NO_SHOP }

/** Returns the user's shop if they have one. */
export const shopOf = (own?: OwnShop | null): ServiceShop | undefined =>
  own && own.status !== NO_SHOP ? own : undefined

/** A service in a list with services of several shops. */
export type ServiceRow = Pick<ServiceItem, 'idstr' | 'ostype' | 'ads' | 'title' | 'price'>

/** A service with its shop. `id`, `userid` and the texts next to them belong to the shop. */
export interface ServiceDetail extends Pick<
  ServiceShop,
  'id' | 'userid' | 'title' | 'ads' | 'desc' | 'thumbs' | 'sharetext'
> {
  status?: ServiceShop['status']
  /** Id in the address of the shop's page. */
  midstr: string
  /** Missing after the service was deleted. */
  service?: Pick<ServiceItem, 'id' | 'idstr' | 'title' | 'ostype' | 'price' | 'desc'> & {
    status?: number
    grade: number
  }
}

/** Response code if no refund is possible, for now or for good. */
export const REFUND_SETTLED = 30099

/* Paid tasks. */

/** States of a task on the board. In the full record of a task, `status` is its listing state instead. */
export const OPEN = 0
export const DONE = 1
/** An executor is working on the task. */
export const TAKEN = 2
export const OVER = 3

export interface TaskRecord {
  id: number
  idstr: string
  /** Ids of the owner, and of the executor (0 until one is hired). */
  userid: number
  opuserid: number
  title: string
  desc: string
  ads: string
  thumbs: string[]
  ostype: number
  reftype: 1
  /** Required deposit (`price`) and amount paid so far (`amount`). */
  price: number
  amount: number
  /** Times of the deadline and of the posting, in seconds. */
  expire: number
  stime: number
  status: typeof WAITING | typeof LISTED | typeof TAKEN_DOWN
  /** 0 not listed yet, 1 listed, 2 taken down by staff. */
  ischeck: number
  /** 1 when the signed-in user has accepted the task. */
  isaccept: number
  /** 1 when the executor has reported the work as done, the owner has confirmed it, and the owner has graded it. */
  isfinish: number
  isconfirm: number
  isgrade: number
  /** 1 when it is settled whether the executor gets more than the deposit. */
  isoverpay: number
  /** 1 or 2 while a refund is in progress, 3 when it is complete. `eventid` is its ticket. */
  refundstatus: number
  eventid: number
  sharelink: string
  sharetext: string
}

/** A task on the board. Its `status` is `OPEN`, `DONE`, `TAKEN` or `OVER`. */
export type BoardTask = Pick<
  TaskRecord,
  'idstr' | 'ostype' | 'ads' | 'title' | 'price' | 'stime'
> & { status: number }

/** A job of the user: a task that they posted or carry out, or a service that they bought or sold. */
export interface SkillOrder extends Omit<TaskRecord, 'isaccept' | 'sharelink' | 'sharetext'> {
  /** 0 for a task. For a purchased service, `idstr` belongs to the shop, and `desc` is the buyer's message. */
  original: number
  /** Purchased quantity of a service. */
  nums?: number
  /** Part of the payment that was covered by discount cards. */
  discount?: number
  serviceid: number
  merchantid: number
  /** Description of the service or the task. */
  sdesc: string
  /** The job number that users see. */
  sn: string
  addtime: number
  /** The user who posted or bought it. */
  user: { nick: string; avatar: string }
}

/** A user who has applied for a task, with their shop. */
export interface Candidate extends Pick<
  ServiceShop,
  'userid' | 'idstr' | 'title' | 'desc' | 'grade'
> {
  /** How often the candidate has been hired. */
  sales: number
}

export interface CandidateList {
  list: Candidate[]
  task: Pick<TaskRecord, 'id' | 'opuserid' | 'amount'>
  idstr: string
}

/** The fields of a task or a service that a chat about it needs. */
export interface BasicSkill {
  id: number
  idstr: string
  title: string
  ads: string
  price: Amount
  amount?: Amount
}
