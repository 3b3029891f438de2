import { addMoney } from '@/libs/core'
import type { LaunchedProject } from './consoleRecord'
import { BATTLE } from './projectRecord'

/** When the station behind a project may do what with it; each gives what stands against it. */

type Money = Pick<LaunchedProject, 'donation' | 'deposit'>

/** What a project has left of what it raised. */
export const leftOf = ({ donation, deposit }: Money) => addMoney(donation, -deposit)

/** Over for more than 30 days, with nothing left: the data lies in the archive. */
export const archiveObstacle = (project: Money & Pick<LaunchedProject, 'ostday'>) =>
  project.ostday < -30 && Math.abs(leftOf(project)) < 0.1
    ? '金额已提现完且过期30天,数据已备份归档,暂时无法导出查阅.'
    : undefined

export const editObstacle = ({ isupdate }: Pick<LaunchedProject, 'isupdate'>) =>
  Number(isupdate) ? undefined : '活动已过期,不允许编辑内容哟.'

export const withdrawObstacle = ({
  iswithdraw,
  lstday,
}: Pick<LaunchedProject, 'iswithdraw' | 'lstday'>) =>
  !Number(iswithdraw) && lstday > 0 ? '该活动只能结束之后才能提现哟!' : undefined

export const refundObstacle = (project: LaunchedProject) =>
  archiveObstacle(project) ?? (project.donation < 0.01 ? '暂无订单记录.' : undefined)

/** Whether its group can be managed. A project that has left its battle has an empty code. */
export const isInBattle = ({
  ostype,
  lstday,
  pkgroup,
}: Pick<LaunchedProject, 'ostype' | 'lstday' | 'pkgroup'>) =>
  Number(ostype) === BATTLE && lstday > 0 && (pkgroup === undefined || !!pkgroup)

/** On its last day a project is as good as over. */
export const balanceObstacle = ({ lstday }: Pick<LaunchedProject, 'lstday'>) =>
  lstday > 1 ? '只能在活动结束后提交' : undefined
