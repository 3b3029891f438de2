import type { ProjectWithdrawal } from '@/areas/funding/consoleRecord'
import { FREE, planObstacle, SAME_DAY, type PayoutTerms } from '@/areas/funding/payoutRules'
import { ONLINE } from '@/areas/funding/projectRecord'
import { dateStr, DAY } from '@/libs/core/dates'
import { maskText } from '@/libs/mask'
import { area, moneyOf, number, refuse, text, typedText } from '../../core/area'
import { seconds } from '../../core/clock'
import { config } from '../../core/config'
import { takeCaptcha } from '../account/codes'
import { isVerified, realNameOf } from '../identity/identity'
import { stationById } from '../station/stations'
import {
  failWithdrawal,
  findWithdrawal,
  queueSize,
  remarkOf,
  withdrawalsOf,
  type Withdrawal,
} from '../user/withdrawals'
import { arrivalOf, progressOf, withdrawFrom } from './payouts'
import { ownProject } from './projects'

/** Withdrawals of a station from its projects. */

const PAYOUTS = 'F003'
const terms = config.ratio as PayoutTerms

/** Returns the number of days until the money arrives. */
const daysFor = (plan: number) => ({ [SAME_DAY]: 0, [FREE]: 3 })[plan] ?? 1

function toRow(row: Withdrawal): ProjectWithdrawal {
  const { id, amount, status, stime, servicefee, coinfee, alipay, bank, note } = row
  const dztime = arrivalOf(row)
  return {
    id,
    amount,
    status,
    servicefee,
    coinfee,
    dztime,
    remark: remarkOf(row),
    stime: progressOf(row),
    shtaddtime: dateStr(stime, 'm-d'),
    shtdztime: dateStr(dztime, 'm-d'),
    lngaddtime: dateStr(stime, 'Y-m-d h:i'),
    lngdztime: dateStr(dztime, 'Y-m-d h:i'),
    feename: terms.fees?.[number(note?.feetype)]?.name ?? '',
    // An order number isn't secret, so it isn't masked.
    alipay: bank && note?.orderid ? `${bank.bankname}/${bank.bankno}` : maskText(alipay, true),
    bank: bank && { bankname: bank.bankname, bankno: bank.bankno },
    issafe: row.supervisors.length ? 3 : 0,
  }
}

area({
  '/idols/mine/doqueue': ({ me, body }) => {
    ownProject(me, body.id, PAYOUTS)
    return { dqueue: { nsize: queueSize(), smdstr: dateStr(seconds() + 3 * DAY, 'm月d日') } }
  },

  '/idols/deposit/deposits': ({ me, body }) => {
    const { id } = ownProject(me, body.id, PAYOUTS)
    return { list: withdrawalsOf('project', id).map(toRow) }
  },

  '/idols/deposit/dodeposit': (call) => {
    const { me, body } = call
    const project = ownProject(me, body.yyaid, PAYOUTS)
    const { userid, isnotify } = stationById(project.sid)
    const amount = moneyOf(body.amount, '提现金额')
    const plan = number(body.feetype)
    const payee = realNameOf(userid)
    if (amount < 1) refuse('提现金额不能小于1元哟.')
    if (project.status !== ONLINE) refuse('活动状态设置下架,无法提现哟.')
    if (project.expire > seconds()) refuse('该活动只能结束之后才能提现哟!')
    if (project.reserve) refuse('开屏活动的金额不支持提现')
    if (!typedText(body.remark, 100)) refuse('请填写资金用途.')
    const obstacle = planObstacle(terms, { plan, amount, isSafe: !!isnotify })
    if (obstacle) refuse(obstacle)
    if (!payee || payee.status !== 1) refuse('粉丝站实名认证需要重新审核,无法申请提现.')
    if (!isVerified(me.id)) refuse('您当前未通过实名认证,无法申请提现.')
    withdrawFrom(call, project, {
      amount,
      ratio: terms.fees?.[plan]?.ratio ?? 0,
      alipay: payee.alipay,
      aliname: payee.aliname,
      remark: text(body.remark).trim(),
      note: { feetype: plan, dztime: seconds() + daysFor(plan) * DAY },
    })
  },

  /** Cancels a withdrawal. If it was to pay for an order, that order is closed, too. */
  '/idols/deposit/resetdeposit': ({ me, body }) => {
    const { id } = ownProject(me, body.yyaid, PAYOUTS)
    const found = findWithdrawal(body.id)
    if (found?.source !== 'project' || found.refid !== id) refuse('提现记录不存在')
    takeCaptcha(body)
    failWithdrawal(found, '已取消提现', me.id)
  },
})
