import { withdrawalFee } from '@/areas/user/withdrawalFee'
import { PAYOUT } from '@/libs/constants'
import { addMoney, priceText } from '@/libs/core/money'
import { maskText } from '@/libs/mask'
import { USAGE } from '@/state/squareRecord'
import { number, refuse, typedText, type Call } from '../../core/area'
import { daysBack, seconds } from '../../core/clock'
import { beforeAccountDeletion, publicProfile, idOf, nextId, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { releaseCard, reserveCard, useUpCard } from '../plaza/cards'
import { sendNotice } from './notices'

/**
 * Withdrawals from a wallet or a funding project. The source is debited at once. Staff then pay the money out, or the
 * withdrawal fails and the money is returned.
 */

const { UNDER_WAY, SUPERVISED } = PAYOUT
export const { PAID_OUT, FAILED } = PAYOUT

const APPROVED = 1
const REFUSED = 2

export interface Decision {
  userid: number
  /** 0 while undecided. */
  status: number
  stime: number
}

export type Source = 'wallet' | 'project'

export interface Withdrawal {
  id: number
  source: Source
  /** Id of the source: the owner of the wallet, or the project. */
  refid: number
  /** The user who requested it. */
  userid: number
  amount: number
  /** The fee after the discount, and the discount by a card. */
  servicefee: number
  coinfee: number
  /** The receiving account and its holder. */
  alipay: string
  aliname: string
  /** Bank account, used instead of an Alipay account. */
  bank?: { bankname: string; bankno: string; realname: string }
  /** Purpose of the withdrawal. */
  remark: string
  /** Result, or the reason why it has failed. */
  outcome: string
  status: number
  supervisors: Decision[]
  stime: number
  /** Data for the source's own use, such as the fee plan. */
  note?: Record<string, unknown>
}

const FAN = idOf('小满')

const withdrawal = (
  fields: Pick<Withdrawal, 'source' | 'refid' | 'userid' | 'amount'> & Partial<Withdrawal>,
): Withdrawal => ({
  id: nextId('withdrawal', 9001),
  servicefee: 0,
  coinfee: 0,
  alipay: '',
  aliname: '',
  remark: '',
  outcome: '',
  status: UNDER_WAY,
  supervisors: [],
  stime: seconds(),
  ...fields,
})

const kept = records(() => ({
  list: [
    withdrawal({
      source: 'wallet',
      refid: FAN,
      userid: FAN,
      amount: 20,
      servicefee: 0.12,
      alipay: 'xiaoman@zelvo.example',
      aliname: '陈小满',
      status: PAID_OUT,
      outcome: '提现成功',
      stime: daysBack(12, 1),
    }),
  ],
}))

/** Withdrawals from one wallet or project, newest first. */
export const withdrawalsOf = (source: Source, refid: number) =>
  kept.list.filter((row) => row.source === source && row.refid === refid)

export const findWithdrawal = (id: unknown) => kept.list.find((row) => row.id === number(id))

interface Effects {
  paidOut: (ended: Withdrawal) => void
  /** The withdrawal has failed or was cancelled: the source gets the money back. */
  failed: (ended: Withdrawal) => void
}

const interests: (Partial<Effects> & { source: Source })[] = []

/** Registers handlers for the end of withdrawals from a source. A source can have several. */
export const onWithdrawals = (source: Source, effects: Partial<Effects>) =>
  void interests.push({ source, ...effects })

const follow = (ended: Withdrawal, event: keyof Effects) =>
  interests.forEach((one) => one.source === ended.source && one[event]?.(ended))

interface Request extends Partial<Pick<Withdrawal, 'alipay' | 'aliname' | 'bank' | 'remark'>> {
  source: Source
  refid: number
  amount: number
  /** Fee as a fraction of the amount. */
  ratio: number
  /** Users who all have to approve the withdrawal first. */
  supervisors?: number[]
  note?: Record<string, unknown>
}

/**
 * Opens a withdrawal. A discount card in the request reduces the fee. The caller has to check the balance and to debit
 * the source.
 */
export function openWithdrawal({ me, body }: Call, request: Request): Withdrawal {
  const { ratio, supervisors = [], ...fields } = request
  if (!fields.alipay && !fields.bank) refuse('请先绑定提现支付宝')
  const id = nextId('withdrawal', 9001)
  const fee = withdrawalFee(fields.amount, ratio)
  const use = `withdrawal/${id}` as const
  const card = { userid: me.id, usage: USAGE.WITHDRAWALS, amount: fee, use }
  const coinfee = fee ? reserveCard(number(body.vcardid), card) : 0
  const opened = withdrawal({
    remark: typedText(body.remark),
    ...fields,
    id,
    userid: me.id,
    servicefee: addMoney(fee, -coinfee),
    coinfee,
    status: supervisors.length ? SUPERVISED : UNDER_WAY,
    supervisors: supervisors.map((userid) => ({ userid, status: 0, stime: 0 })),
  })
  kept.list.unshift(opened)
  return opened
}

/** The lists have a single field for the outcome and the purpose. */
export const remarkOf = ({ outcome, remark }: Withdrawal) => outcome || remark

export const isOpen = ({ status }: Withdrawal) => status === UNDER_WAY || status === SUPERVISED

/** Number of open withdrawals from all sources. */
export const queueSize = () => kept.list.filter(isOpen).length

beforeAccountDeletion(({ id }) => {
  if (withdrawalsOf('wallet', id).some(isOpen)) refuse('您有一笔提现正在处理，到账后才能注销账号')
})

/** Marks a withdrawal as paid out, or as failed for the given reason. */
export function endWithdrawal(ended: Withdrawal, status: 1 | 2, outcome = '') {
  if (!isOpen(ended)) refuse('该提现已处理完成')
  Object.assign(ended, { status, outcome })
  if (status === PAID_OUT) useUpCard(`withdrawal/${ended.id}`)
  else releaseCard(`withdrawal/${ended.id}`)
  follow(ended, status === PAID_OUT ? 'paidOut' : 'failed')
}

/** The page that lists the withdrawal and offers a new one. */
const pageOf = ({ source, refid }: Withdrawal) =>
  source === 'wallet' ? '/pages/mine/wallet' : `/pages/idols/withdraw?id=${refid}`

/**
 * Returns the money. The user who requested the withdrawal is notified of the reason, unless they cancelled it
 * themselves.
 */
export function failWithdrawal(row: Withdrawal, why: string, cancelledBy?: number) {
  endWithdrawal(row, FAILED, why)
  if (row.userid === cancelledBy) return
  const said = `${priceText(row.amount)} 已退回，原因：${why}`
  sendNotice(row.userid, '提现失败', said, pageOf(row))
}

/** Whether the withdrawal is waiting for this supervisor's decision. */
export const awaits = ({ status, supervisors }: Withdrawal, userid: number) =>
  status === SUPERVISED && supervisors.some((row) => row.userid === userid && !row.status)

/** Records a supervisor's decision. One refusal ends the withdrawal, and the last approval releases it for payment. */
export function decideWithdrawal(waiting: Withdrawal, userid: number, status: number, why = '') {
  const mine = waiting.supervisors.find((row) => row.userid === userid)
  if (waiting.status !== SUPERVISED || !mine || mine.status) refuse('您无需审核该提现')
  if (status !== APPROVED && status !== REFUSED) refuse('请选择通过或拒绝')
  Object.assign(mine, { status, stime: seconds() })
  if (status === REFUSED) failWithdrawal(waiting, why || '监督员拒绝了该提现')
  else if (waiting.supervisors.every((row) => row.status === APPROVED)) waiting.status = UNDER_WAY
}

/* Staff. */

const STATES = ['待转账', '已到账', '失败', '监管审核']
const payee = ({ bank, alipay, aliname }: Withdrawal) =>
  bank ? `${bank.bankname}/${bank.bankno}` : `${alipay}/${aliname}`
const SOURCES: Record<Source, string> = { wallet: '钱包', project: '经费' }

addDesk('withdrawals', {
  title: '提现',
  form: { id: '提现编号', why: '失败原因' },
  rows: () =>
    kept.list.map((row) => ({
      id: row.id,
      text: `${row.id} · ${publicProfile(row.userid).nick} · ${SOURCES[row.source]} ¥${row.amount} (手续费 ¥${row.servicefee}) → ${payee(row)} · ${STATES[row.status]}`,
      actions: row.status === UNDER_WAY ? ['打款', '失败'] : [],
    })),
  actions: {
    失败({ id, why }) {
      const row = findWithdrawal(id)
      if (row?.status === UNDER_WAY) failWithdrawal(row, why || '支付宝账号与收款人姓名不一致')
    },
    打款({ id }) {
      const row = findWithdrawal(id)
      if (row?.status !== UNDER_WAY) return
      endWithdrawal(row, PAID_OUT, row.source === 'wallet' ? '提现成功' : undefined)
      // Members who withdraw for a station must not see the full account of its head.
      const account = row.bank ? payee(row) : maskText(row.alipay, true)
      const arrived = `${priceText(addMoney(row.amount, -row.servicefee))} 已转入${account}`
      sendNotice(row.userid, '提现成功', arrived, pageOf(row))
    },
  },
})
