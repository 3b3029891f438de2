import type { PayChoice } from '@/areas/order/orderRecord'
import { placeOrder } from '@/areas/order/orderService'
import { APIPATH } from '@/libs/config'
import { ask, submit, write } from '@/libs/core'
import type { ServiceItem, ServiceShop, TaskRecord } from './skillRecord'

/** Requests of the skill market. Each one shows why it was refused, unless noted otherwise. */

const options = { fail: '网络发生的波动，请稍后再试' }

/** A service in the form in which its shop submits it. A new one has no id yet. */
export type OfferedService = Omit<ServiceItem, 'id' | 'idstr'> & Partial<Pick<ServiceItem, 'id'>>

/** A shop in the form in which its owner submits it. */
export interface ShopOffer extends Pick<
  ServiceShop,
  'id' | 'idstr' | 'title' | 'desc' | 'ads' | 'thumbs'
> {
  price?: number
  services: OfferedService[]
}

/** Creates or updates a shop. In the response, `status` is 1 if it is on the market at once. */
export const doMerchant = (shop: ShopOffer) =>
  submit<{ status: number }>(APIPATH.skill_domerchant, shop, options)

/** Deletes a service from the user's shop. */
export const delService = (merchantid: number, id: number) =>
  write(APIPATH.skill_delservice, { merchantid, id }, options)

/** Changes the status of the user's shop. 2 takes it off the market. */
export const serviceStatus = (merchantid: number, status: number) =>
  write(APIPATH.service_status, { merchantid, status }, options)

/** A task in the form in which its owner submits it. */
export interface TaskOffer extends Pick<
  TaskRecord,
  'id' | 'idstr' | 'title' | 'desc' | 'ads' | 'thumbs' | 'ostype' | 'reftype'
> {
  price: string
  /** Deadline as `Y-m-d h:i:s`. */
  expire: string
}

/** Creates or updates a task. Its deposit is paid afterwards. */
export const doTask = (task: TaskOffer) => write(APIPATH.skill_dotask, task, options)

/** Changes the status of a task. 2 takes it off the board. */
export const taskStatus = (taskid: number, status: number) =>
  write(APIPATH.task_status, { taskid, status }, options)

/** Applies for a task. */
export const taskAccept = (taskid: number) =>
  write(APIPATH.task_accept, { taskid }, { fail: '网络发生波动，请再试一次' })

/** Hires the owner of a shop for the user's task. */
export const taskDoconfirm = (taskid: number, merchantid: number) =>
  write(APIPATH.task_doconfirm, { taskid, merchantid }, { fail: '网络发生了异常，请重新再试' })

/** Reports to the owner of the job that the work is done. */
export const serviceNotify = (taskid: number) => write(APIPATH.service_notify, { taskid }, options)

/** Confirms the work on behalf of its buyer. This pays the executor. */
export const taskDotrade = (taskid: number) => write(APIPATH.task_dotrade, { taskid }, options)

/** Grades the work from 1 to 5. */
export const taskGrade = (taskid: number, grade: number) =>
  write(APIPATH.task_grade, { taskid, grade }, options)

/** Settles that the executor gets no more than the deposit. */
export const overPay = (taskid: number) => write(APIPATH.task_seroverpay, { taskid }, options)

/* The order functions return refusals as well, because the payment shows them. */

/** Pays the missing part of a task's deposit, or an additional amount. */
export const doBuildOrder = (order: PayChoice & { taskid: number; amount: number }) =>
  placeOrder(APIPATH.task_orderbuild, order)

/** Orders a service of a shop. */
export const serviceOrder = (
  order: PayChoice & {
    remark: string
    /** Title and price as the buyer saw them. The service refuses the order if they have changed. */
    item: { id: number; nums: number; title: string; price: number }
    merchantid: number
  },
) => placeOrder(APIPATH.service_orderbuild, order)

/** Requests a refund for the buyer of a job. Returns the whole response, including a refusal. */
export const doRefunds = (request: {
  taskid: number
  title: string
  data: string
  thumbs: string[]
}) => ask(APIPATH.task_refunds, request, { handlesFailure: true, isWrite: true })

/** Accepts a refund request on behalf of the executor. */
export const doDrawback = (taskid: number) => write(APIPATH.task_drawback, { taskid }, options)
