import type { WaitingWithdrawal, WithdrawalReview } from '@/areas/funding/consoleRecord'
import { maskPhone, maskText } from '@/libs/mask'
import { area, number, refuse, typedText } from '../../core/area'
import { db, type UserRecord } from '../../core/db'
import { arrivalOf, progressOf } from '../funding/payouts'
import { projectOf, projectsOf } from '../funding/projects'
import {
  awaits,
  decideWithdrawal,
  findWithdrawal,
  withdrawalsOf,
  type Withdrawal,
} from '../user/withdrawals'
import { requireRight, requireStation, type StationRecord } from './stations'

/** With safe withdrawal on, a station's supervisors decide on withdrawals from its projects. */

/**
 * Returns a withdrawal of the user's station. Only its supervisors, and members with a right to withdrawals, may see
 * it.
 */
function ownWithdrawal(me: UserRecord, id: unknown): Withdrawal {
  const { id: sid } = requireStation(me.id)
  const found = findWithdrawal(id)
  if (found?.source !== 'project' || projectOf(found.refid).sid !== sid) refuse('提现记录不存在')
  const isSupervisor = found.supervisors.some(({ userid }) => userid === me.id)
  if (!isSupervisor) requireRight(me.id, 'F003', 'S001')
  return found
}

function toReview(withdrawal: Withdrawal, { members }: StationRecord): WithdrawalReview {
  const { amount, status, servicefee, coinfee, remark, note, alipay, bank } = withdrawal
  return {
    amount,
    status,
    stime: progressOf(withdrawal),
    servicefee,
    coinfee,
    remark,
    dotime: arrivalOf(withdrawal),
    feetype: number(note?.feetype),
    alipay: maskText(alipay, true),
    // An order number needs no masking, unlike a bank account.
    bank:
      bank &&
      JSON.stringify({ ...bank, bankno: note?.orderid ? bank.bankno : maskText(bank.bankno) }),
    users: withdrawal.supervisors.map(({ userid, status, stime }) => {
      const { nickname: nick, avatar, phone } = db.users.find(({ id }) => id === userid)!
      const role = members.find((member) => member.userid === userid)?.role ?? ''
      return { userid, nick, avatar, phone: maskPhone(phone), role, status, stime }
    }),
  }
}

area({
  // The app sends this request for every administrator. Those who are not supervisors get an empty list.
  '/idols/deposit/waitchecklist': ({ me }) => {
    const waiting = projectsOf(requireStation(me.id).id).flatMap(({ id, title, ads }) =>
      withdrawalsOf('project', id)
        .filter((row) => awaits(row, me.id))
        .map(({ id: depositid, amount, remark: dremark }): WaitingWithdrawal => ({
          depositid,
          title,
          ads,
          amount,
          dremark,
        })),
    )
    return { items: waiting }
  },

  '/idols/deposit': ({ me, body }) => ({
    datas: toReview(ownWithdrawal(me, body.id), requireStation(me.id)),
  }),

  '/idols/deposit/docheck': ({ me, body }) =>
    decideWithdrawal(
      ownWithdrawal(me, body.id),
      me.id,
      number(body.status),
      typedText(body.remark, 200),
    ),
})
