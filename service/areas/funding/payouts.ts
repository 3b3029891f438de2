import { TWO_AT_ONCE } from '@/areas/funding/payoutRules'
import { dateStr, DAY } from '@/libs/core/dates'
import { addMoney, priceText } from '@/libs/core/money'
import { number, refuse, timeOf, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { requireSupervisors } from '../station/members'
import { stationById } from '../station/stations'
import { sendNotice } from '../user/notices'
import {
  isOpen,
  onWithdrawals,
  openWithdrawal,
  withdrawalsOf,
  type Withdrawal,
} from '../user/withdrawals'
import { projectOf, type StoredProject } from './projects'
import { leftOf } from './stationMoney'

/** Withdrawals from a project. If its station has enabled safe withdrawal, all supervisors must approve them first. */

/** Returns the expected time of arrival: the end of that day. */
export const arrivalOf = ({ note, stime }: Withdrawal) =>
  timeOf(`${dateStr(number(note?.dztime) || stime + DAY, 'Y-m-d')} 23:59`)

/** Returns the time to compare with the expected arrival. An open withdrawal is late once that has passed. */
export const progressOf = (withdrawal: Withdrawal) =>
  isOpen(withdrawal) ? seconds() : withdrawal.stime

/** Returns the money of a failed withdrawal to its project. */
export function putBack(id: number, amount: number) {
  const project = projectOf(id)
  project.deposit = addMoney(project.deposit, -amount)
}

onWithdrawals('project', { failed: ({ refid, amount }) => putBack(refid, amount) })

type Request = Omit<Parameters<typeof openWithdrawal>[1], 'source' | 'refid' | 'supervisors'>

/** Withdraws money from a project. Each project can have only one open withdrawal. */
export function withdrawFrom(call: Call, project: StoredProject, request: Request): Withdrawal {
  const { id, title, sid } = project
  if (withdrawalsOf('project', id).some(isOpen)) {
    refuse('该项目有一笔提现正在处理,请等待完成后再申请', TWO_AT_ONCE)
  }
  if (request.amount > leftOf(project)) refuse('该项目的可用金额不足')
  const station = stationById(sid)
  const supervisors = station.isnotify ? requireSupervisors(station) : []
  const opened = openWithdrawal(call, { ...request, source: 'project', refid: id, supervisors })
  project.deposit = addMoney(project.deposit, request.amount)
  for (const userid of supervisors) {
    const about = `「${title}」申请提现 ${priceText(request.amount)},请您审核`
    sendNotice(userid, '提现待审核', about, `/pages/idols/station/audit_finance?id=${opened.id}`)
  }
  return opened
}
