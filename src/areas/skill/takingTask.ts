import { LISTED, type ServiceShop, type TaskRecord } from './skillRecord'

/** Rules for what a user can do with a task. They depend on the user's role, and on the services of their own shop. */

type Task = Pick<TaskRecord, 'userid' | 'opuserid' | 'isaccept' | 'ostype'>
type Shop = Pick<ServiceShop, 'status' | 'ostypes'>

/**
 * Returns the main action on the page of a task. Users who have accepted it, but no longer have a listed shop, get
 * none.
 */
export function taskStep({ userid, opuserid, isaccept }: Task, viewer?: number, shop?: Shop) {
  if (userid === viewer) return opuserid ? 'contact' : 'choose'
  if (opuserid) return 'taken'
  if (!isaccept) return 'accept'
  return shop?.status === LISTED ? 'accepted' : undefined
}

const offers = ({ ostype }: Task, shop: Shop) => shop.ostypes.includes(ostype)

/** Returns why the owner of this shop can't accept the task. */
export function acceptObstacle(task: Task, shop?: Shop): string | undefined {
  if (!shop) return '您当前未添加技能服务,不能接受任务哟'
  if (shop.status !== LISTED) return '您提交的技能服务未上架,不能接受任务哟'
  return offers(task, shop) ? undefined : '你还未发布该类型的服务，无法接受该任务！'
}

/** Returns why the owner of this shop can't chat about the task. */
export function talkObstacle(task: Task, shop?: Shop): string | undefined {
  if (shop?.status !== LISTED) return '您还不是服务商,无法与任务方联系哟'
  return offers(task, shop) ? undefined : '你还未发布该类型的服务，无法与任务方联系哟'
}
