import { LISTED, type ServiceShop, type TaskRecord } from './skillRecord'

/** What somebody can do about a task, by who they are and by what their own shop offers. */

type Task = Pick<TaskRecord, 'userid' | 'opuserid' | 'isaccept' | 'ostype'>
type Shop = Pick<ServiceShop, 'status' | 'ostypes'>

/** The main thing on the page of a task. Somebody who accepted it without a listed shop by now has none. */
export function taskStep({ userid, opuserid, isaccept }: Task, viewer?: number, shop?: Shop) {
  if (userid === viewer) return opuserid ? 'contact' : 'choose'
  if (opuserid) return 'taken'
  if (!isaccept) return 'accept'
  return shop?.status === LISTED ? 'accepted' : undefined
}

const offers = ({ ostype }: Task, shop: Shop) => shop.ostypes.includes(ostype)

/** Why the task is not for the owner of this shop. */
export function acceptObstacle(task: Task, shop?: Shop): string | undefined {
  if (!shop) return '您当前未添加技能服务,不能接受任务哟'
  if (shop.status !== LISTED) return '您提交的技能服务未上架,不能接受任务哟'
  return offers(task, shop) ? undefined : '你还未发布该类型的服务，无法接受该任务！'
}

/** Why they can't even talk about it. */
export function talkObstacle(task: Task, shop?: Shop): string | undefined {
  if (shop?.status !== LISTED) return '您还不是服务商,无法与任务方联系哟'
  return offers(task, shop) ? undefined : '你还未发布该类型的服务，无法与任务方联系哟'
}
