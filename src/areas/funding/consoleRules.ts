import { addMoney } from '@/libs/core'
import type { LaunchedProject } from './consoleRecord'
import { BATTLE } from './projectRecord'

/**
 * Rules for what a station may do with its projects. The functions named `…Obstacle` return why an action isn't
 * possible, if so.
 */

type Money = Pick<LaunchedProject, 'donation' | 'deposit'>

/** Returns the raised money that has not been withdrawn. */
export const leftOf = ({ donation, deposit }: Money) => addMoney(donation, -deposit)

/** The data is archived 30 days after the end, once all money has been withdrawn. */
export const archiveObstacle = (project: Money & Pick<LaunchedProject, 'ostday'>) =>
  project.ostday < -30 && Math.abs(leftOf(project)) < 0.1
    ? '金额已提现完且过期30天,数据已备份归档,暂时无法导出查阅.'
    : undefined

export const editObstacle = ({ isupdate }: Pick<LaunchedProject, 'isupdate'>) =>
  isupdate ? undefined : '活动已过期,不允许编辑内容哟.'

export const withdrawObstacle = ({
  iswithdraw,
  lstday,
}: Pick<LaunchedProject, 'iswithdraw' | 'lstday'>) =>
  !iswithdraw && lstday > 0 ? '该活动只能结束之后才能提现哟!' : undefined

export const refundObstacle = (project: LaunchedProject) =>
  archiveObstacle(project) ?? (project.donation < 0.01 ? '暂无订单记录.' : undefined)

/**
 * Whether the project belongs to a group that can be managed. `pkgroup` is empty after a project has left its battle.
 */
export const isInBattle = ({
  ostype,
  lstday,
  pkgroup,
}: Pick<LaunchedProject, 'ostype' | 'lstday' | 'pkgroup'>) =>
  ostype === BATTLE && lstday > 0 && (pkgroup === undefined || !!pkgroup)

/** Balances can already be set on the last day of a project. */
export const balanceObstacle = ({ lstday }: Pick<LaunchedProject, 'lstday'>) =>
  lstday > 1 ? '只能在活动结束后提交' : undefined
