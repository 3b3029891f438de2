import type { PayChoice } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import { APIPATH } from '@/libs/config'
import { ask, submit, write } from '@/libs/core'
import type { ServiceItem, ServiceShop, TaskRecord } from './skillRecord'

/** What people do in the skill market. Each call shows why it was refused, unless it says otherwise. */

const options = { fail: '网络发生的波动，请稍后再试' }

/** A service as its shop offers it; a new one has no id yet. */
export type OfferedService = Omit<ServiceItem, 'id' | 'idstr'> & Partial<Pick<ServiceItem, 'id'>>

/** A shop as its owner fills it in. */
export interface ShopOffer extends Pick<
  ServiceShop,
  'id' | 'idstr' | 'title' | 'desc' | 'ads' | 'thumbs'
> {
  price?: number
  services: OfferedService[]
}

/** Opens a shop or changes it. `status` is 1 when it is on the market at once. */
export const doMerchant = (shop: ShopOffer) =>
  submit<{ status: number }>(APIPATH.skill_domerchant, shop, options)

/** Removes a service from the user's shop. */
export const delService = (merchantid: number, id: number) =>
  write(APIPATH.skill_delservice, { merchantid, id }, options)

/** Changes what the user's shop is: 2 takes it down. */
export const serviceStatus = (merchantid: number, status: number) =>
  write(APIPATH.service_status, { merchantid, status }, options)

/** A task as its owner fills it in. */
export interface TaskOffer extends Pick<
  TaskRecord,
  'id' | 'idstr' | 'title' | 'desc' | 'ads' | 'thumbs' | 'ostype' | 'reftype'
> {
  price: string
  /** The end, as `Y-m-d h:i:s`. */
  expire: string
}

/** Posts a task or changes it. Its deposit is still to be paid. */
export const doTask = (task: TaskOffer) => write(APIPATH.skill_dotask, task, options)

/** Changes what a task is: 2 takes it down. */
export const taskStatus = (taskid: number, status: number) =>
  write(APIPATH.task_status, { taskid, status }, options)

/** The user would do a task. */
export const taskAccept = (taskid: number) =>
  write(APIPATH.task_accept, { taskid }, { fail: '网络发生波动，请再试一次' })

/** The owner of a task hires the one with this shop. */
export const taskDoconfirm = (taskid: number, merchantid: number) =>
  write(APIPATH.task_doconfirm, { taskid, merchantid }, { fail: '网络发生了异常，请重新再试' })

/** Who does the work reports that it is done. */
export const serviceNotify = (taskid: number) => write(APIPATH.service_notify, { taskid }, options)

/** Who pays for the work confirms it: the money goes to who did it. */
export const taskDotrade = (taskid: number) => write(APIPATH.task_dotrade, { taskid }, options)

/** Grades the work, 1 to 5. */
export const taskGrade = (taskid: number, grade: number) =>
  write(APIPATH.task_grade, { taskid, grade }, options)

/** The executor gets no more than the deposit. */
export const overPay = (taskid: number) => write(APIPATH.task_seroverpay, { taskid }, options)

/* Orders give whatever the service answered; the payment shows a refusal. */

/** Pays for a task: what is missing of the deposit, or more. */
export const doBuildOrder = (order: PayChoice & { taskid: number; amount: number }) =>
  placeOrder(APIPATH.task_orderbuild, order)

/** Buys one service of a shop. */
export const serviceOrder = (
  order: PayChoice & {
    remark: string
    /** Title and price as they were shown: the service refuses others. */
    item: { id: number; nums: number; title: string; price: number }
    merchantid: number
  },
) => placeOrder(APIPATH.service_orderbuild, order)

/** The buyer of a task asks for the money back. Gives whatever the service answered. */
export const doRefunds = (request: {
  taskid: number
  title: string
  data: string
  thumbs: string[]
}) => ask(APIPATH.task_refunds, request, { isWrite: true })

/** The executor of a paid task agrees to give the money back. */
export const doDrawback = (taskid: number) => write(APIPATH.task_drawback, { taskid }, options)
