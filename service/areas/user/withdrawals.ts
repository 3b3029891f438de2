import { withdrawalFee } from '@/areas/user/withdrawalFee'
import { PAYOUT } from '@/libs/constants'
import { addMoney, priceText } from '@/libs/core/money'
import { maskText } from '@/libs/mask'
import { USAGE } from '@/state/squareRecord'
import { number, refuse, wordsOf, type Call } from '../../core/area'
import { daysBack, seconds } from '../../core/clock'
import { beforeAccountDeletion, publicProfile, idOf, nextId, records } from '../../core/db'
import { addDesk } from '../../core/operator'
import { releaseCard, reserveCard, useUpCard } from '../plaza/cards'
import { sendNotice } from './notices'

/**
 * Money that leaves the app, out of whatever holds it: a wallet, a funding project. What is asked for is
 * gone from there at once; staff pay it out, or it fails and comes back.
 */

const { UNDER_WAY, SUPERVISED } = PAYOUT
export const { PAID_OUT, FAILED } = PAYOUT

const APPROVED = 1
const REFUSED = 2

export interface Decision {
  userid: number
  /** 0 while it is open. */
  status: number
  stime: number
}

export type Source = 'wallet' | 'project'

export interface Withdrawal {
  id: number
  source: Source
  /** What it is taken out of: the owner of the wallet, the project. */
  refid: number
  /** Who asked for it. */
  userid: number
  amount: number
  /** The fee that is kept back, and what a discount card took off it. */
  servicefee: number
  coinfee: number
  /** Where it goes to. */
  alipay: string
  aliname: string
  /** In place of an Alipay account. */
  bank?: { bankname: string; bankno: string; realname: string }
  /** What it is for. */
  remark: string
  /** What became of it; when it has failed, why. */
  outcome: string
  status: number
  supervisors: Decision[]
  stime: number
  /** What the source wants to remember, such as the fee plan. */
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

/** What was asked for out of one wallet or project, the newest first. */
export const withdrawalsOf = (source: Source, refid: number) =>
  kept.list.filter((row) => row.source === source && row.refid === refid)

export const findWithdrawal = (id: unknown) => kept.list.find((row) => row.id === number(id))

interface Effects {
  paidOut: (ended: Withdrawal) => void
  /** It failed or was taken back: the money is there again. */
  failed: (ended: Withdrawal) => void
}

const interests: (Partial<Effects> & { source: Source })[] = []

/** Tells what an area does when withdrawals out of a source end. Several can do something about the same. */
export const onWithdrawals = (source: Source, effects: Partial<Effects>) =>
  void interests.push({ source, ...effects })

const follow = (ended: Withdrawal, event: keyof Effects) =>
  interests.forEach((one) => one.source === ended.source && one[event]?.(ended))

interface Request extends Partial<Pick<Withdrawal, 'alipay' | 'aliname' | 'bank' | 'remark'>> {
  source: Source
  refid: number
  amount: number
  /** The fee as a fraction of the amount. */
  ratio: number
  /** Users who all have to approve it first. */
  supervisors?: number[]
  note?: Record<string, unknown>
}

/**
 * Opens a withdrawal, with the fee less what the discount card of the call takes off. The caller has
 * seen to it that there is so much money, and takes it out.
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
    remark: wordsOf(body.remark),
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

/** The lists of withdrawals have one place for both. */
export const remarkOf = ({ outcome, remark }: Withdrawal) => outcome || remark

export const isOpen = ({ status }: Withdrawal) => status === UNDER_WAY || status === SUPERVISED

/** How many wait for their money, of whatever source. */
export const queueSize = () => kept.list.filter(isOpen).length

beforeAccountDeletion(({ id }) => {
  if (withdrawalsOf('wallet', id).some(isOpen)) refuse('您有一笔提现正在处理，到账后才能注销账号')
})

/** Ends a withdrawal that has been paid out, or that has failed for the reason given. */
export function endWithdrawal(ended: Withdrawal, status: 1 | 2, outcome = '') {
  if (!isOpen(ended)) refuse('该提现已处理完成')
  Object.assign(ended, { status, outcome })
  if (status === PAID_OUT) useUpCard(`withdrawal/${ended.id}`)
  else releaseCard(`withdrawal/${ended.id}`)
  follow(ended, status === PAID_OUT ? 'paidOut' : 'failed')
}

/** Where somebody finds it, and asks for the next one. */
const pageOf = ({ source, refid }: Withdrawal) =>
  source === 'wallet' ? '/pages/mine/wallet' : `/pages/idols/withdraw?id=${refid}`

/** The money goes back. Who asked for it gets a notice with the reason, unless they have cancelled it themselves. */
export function failWithdrawal(row: Withdrawal, why: string, cancelledBy?: number) {
  endWithdrawal(row, FAILED, why)
  if (row.userid === cancelledBy) return
  const said = `${priceText(row.amount)} 已退回，原因：${why}`
  sendNotice(row.userid, '提现失败', said, pageOf(row))
}

/** Whether a supervisor has yet to decide about it. */
export const awaits = ({ status, supervisors }: Withdrawal, userid: number) =>
  status === SUPERVISED && supervisors.some((row) => row.userid === userid && !row.status)

/** Takes the decision of a supervisor: one refusal ends it, the last approval lets it go on. */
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
  form: { why: '失败原因' },
  rows: () =>
    kept.list.map((row) => ({
      id: row.id,
      text: `${publicProfile(row.userid).nick} · ${SOURCES[row.source]} ¥${row.amount} (手续费 ¥${row.servicefee}) → ${payee(row)} · ${STATES[row.status]}`,
      actions: row.status === UNDER_WAY ? ['打款', '失败'] : [],
    })),
  actions: {
    打款({ id }) {
      const row = findWithdrawal(id)
      if (row?.status !== UNDER_WAY) return
      endWithdrawal(row, PAID_OUT, row.source === 'wallet' ? '提现成功' : undefined)
      // Whoever may withdraw for a station does not learn the account of its head.
      const account = row.bank ? payee(row) : maskText(row.alipay, true)
      const arrived = `${priceText(addMoney(row.amount, -row.servicefee))} 已转入${account}`
      sendNotice(row.userid, '提现成功', arrived, pageOf(row))
    },
    失败({ id, why }) {
      const row = findWithdrawal(id)
      if (row?.status === UNDER_WAY) failWithdrawal(row, why || '支付宝账号与收款人姓名不一致')
    },
  },
})
