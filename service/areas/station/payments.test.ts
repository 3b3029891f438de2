/*
 * Checks that an order paid with project money and the withdrawal behind it end together, from
 * whichever side the end comes. The helpers call request handlers directly as a given user, while
 * staff decisions go through the operator's desks. A typical test reads a project's id, pays,
 * takes the newest order and withdrawal, settles one of them and checks the other. It then checks
 * through the list of payable projects that the money is tied up or back.
 */
import { expect, test } from 'vitest'
import type {
  PayingProject,
  ProjectWithdrawal,
  WaitingWithdrawal,
  WithdrawalReview,
} from '@/areas/funding/consoleRecord'
import { isLate } from '@/areas/funding/payoutRules'
import { CLOSED, PAID, REFUNDED, UNPAID } from '@/areas/order/orderRecord'
import { selectedDays } from '@/areas/resource/booking'
import { payoutPlan } from '@/areas/station/payout'
import { DAY, getSymd } from '@/libs/core/dates'
import { handlers, type Call } from '../../core/area'
import { moveClock, seconds } from '../../core/clock'
import { db } from '../../core/db'
import { operator } from '../../core/operator'
import { DESIGNER, FAN, FINANCE, HEAD, OTHER_HEAD, PLANNER } from '../../testing'
import '../funding/withdrawing'
import '../order/handlers'
import { endOrder, findOrders } from '../order/orders'
import '../resource/orderHandlers'
import { resources } from '../resource/resources'
import { FAILED, withdrawalsOf } from '../user/withdrawals'
import './handover'
import './members'
import './payments'
import { toOwnStation, stationOfUser } from './stations'
import './supervision'

/**
 * Runs a handler without a server, so a refusal is thrown right here and can be caught with
 * `toThrow`. An async handler returns its promise, which the test has to await.
 */
const call = <Reply = object>(who: number, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[path]!({ body, me, user: me } as Call) as Reply
}
/**
 * The action names are Chinese, so they are encoded for the path. The caller must await the reply
 * before it checks any effect.
 */
const press = (desk: string, action: string, id: number) =>
  operator.request(`/${desk}/${encodeURIComponent(action)}`, {
    method: 'POST',
    body: JSON.stringify({ id }),
  })

const shelter = resources.list.find(({ title }) => title.includes('天河路'))!
/**
 * The first and last day are the same, so the order reserves a single day.
 */
const reserve = selectedDays(Number(getSymd(-3)), Number(getSymd(-3))).select
const projects = () => call<{ list: PayingProject[] }>(HEAD, '/idols/payment/projects').list
/**
 * The handler leaves out projects that can't pay, so `undefined` means that the project has no
 * usable money at the moment, not that it is unknown.
 */
const left = (title: string) => projects().find((row) => row.title.includes(title))?.lstAmount
/**
 * Call this before `pay`. A project whose money is used up drops out of the list, and the lookup
 * would fail on `undefined`.
 */
const idOf = (title: string) => projects().find((row) => row.title.includes(title))!.id
/**
 * `more` is spread last, so it can replace any field, for example `items` to order another day.
 */
const pay = (yyaid: number, who = HEAD, more = {}) =>
  call<{ ordersn: string }>(who, '/resource/order/build', {
    paytype: 8,
    channel: 'prjpay',
    yyaid,
    items: [{ id: shelter.id, reserve, nums: 1 }],
    ...more,
  })
/**
 * Relies on the newest order coming first, so call it again after each step instead of keeping an
 * old result.
 */
const order = () => findOrders(() => true)[0]!
const withdrawal = (yyaid: number) => withdrawalsOf('project', yyaid)[0]!

test("an order is paid with its withdrawal, and can't be paid in any other way", async () => {
  const yyaid = idOf('拉手')
  expect(pay(yyaid)).not.toHaveProperty('charge')
  expect(order()).toMatchObject({ status: UNPAID, amount: 85 })
  // The project has 85 and the order costs 85. The withdrawal takes the money as soon as the order
  // is built, although the order is still unpaid.
  expect(left('拉手')).toBeUndefined()
  const { id } = order()
  // Other ways of paying must be refused while the withdrawal is open, or the order could be paid
  // twice.
  expect(() => call(HEAD, '/paycenter/conpay', { id })).toThrow('自动完成付款')
  expect(() => call(HEAD, '/user/order/etfpay', { id })).toThrow('自动完成付款')
  // Paying out the withdrawal confirms the payment of the linked order.
  await press('withdrawals', '打款', withdrawal(yyaid).id)
  expect(order().status).toBe(PAID)
  // The withdrawal was already paid out, so the refund marks it as failed afterwards and puts the
  // 85 back into the project.
  endOrder(order(), REFUNDED)
  expect(left('拉手')).toBe(85)
  expect(withdrawal(yyaid)).toMatchObject({ status: FAILED, outcome: '订单已退款，款项已退回项目' })
})

test('with safe withdrawal, every supervisor decides, and a refusal releases money and days', () => {
  // Has to come before `pay`, so that the withdrawal starts with supervisors who must decide on
  // it.
  call(HEAD, '/idols/teamer/isnotify', { issafe: 1 })
  const yyaid = idOf('山区小学')
  pay(yyaid)
  const { id } = withdrawal(yyaid)
  const waiting = (who: number) =>
    call<{ items: WaitingWithdrawal[] }>(who, '/idols/deposit/waitchecklist').items.length
  // The head isn't a supervisor here and has nothing to check. The other two each have the same
  // withdrawal waiting.
  expect([HEAD, FINANCE, PLANNER].map(waiting)).toEqual([0, 1, 1])
  for (const stranger of [FAN, OTHER_HEAD, DESIGNER]) {
    expect(() => call(stranger, '/idols/deposit', { id })).toThrow()
  }
  expect(() => call(HEAD, '/idols/deposit/docheck', { id, status: 1 })).toThrow('无需审核')
  // One approval is not enough: the withdrawal leaves this supervisor's list but stays in the
  // other's.
  call(FINANCE, '/idols/deposit/docheck', { id, status: 1 })
  expect([FINANCE, PLANNER].map(waiting)).toEqual([0, 1])
  call(PLANNER, '/idols/deposit/docheck', { id, status: 2, remark: '太贵' })
  // A single refusal ends the withdrawal, even after an approval. That closes the order and
  // returns the full 6000.
  expect(order().status).toBe(CLOSED)
  expect(left('山区小学')).toBe(6000)
  const { list } = call<{ list: { msg: string }[] }>(HEAD, '/user/sitemsg')
  expect(list[0]!.msg).toContain('太贵')
  // The refusal has released the days, so they can be ordered again.
  pay(yyaid)
  // Now the end comes from the order: deleting it ends the open withdrawal. The link is cleared on
  // the way, so the failed withdrawal doesn't try to close the order again.
  call(HEAD, '/user/order/delete', { s: `${order().id};0` })
  expect(withdrawal(yyaid).status).toBe(2)
  expect(left('山区小学')).toBe(6000)
  // Withdrawals must not wait for a supervisor who has left.
  pay(yyaid)
  call(HEAD, '/idols/teamer/isnotify', { issafe: 0 })
  call(HEAD, '/idols/teamer/deluser', { userid: PLANNER })
  expect(order().status).toBe(CLOSED)
  expect(left('山区小学')).toBe(6000)
})

test('a withdrawal that staff pay out late is marked as late on both of its pages', () => {
  const yyaid = idOf('拉手')
  pay(yyaid)
  const { id } = withdrawal(yyaid)
  // Reads the same withdrawal from the detail page and from the list, because each page works out
  // lateness with its own function.
  const marks = () => {
    const { datas } = call<{ datas: WithdrawalReview }>(HEAD, '/idols/deposit', { id })
    const { list } = call<{ list: ProjectWithdrawal[] }>(HEAD, '/idols/deposit/deposits', {
      id: yyaid,
    })
    // The clock is read on each call, so the second call of `marks` sees the moved time.
    return [payoutPlan(datas, seconds()).note, isLate(list[0]!)]
  }
  expect(marks()).toEqual(['（审核中）', false])
  moveClock(3 * DAY)
  expect(marks()).toEqual(['（审核延期）', true])
})

test("cancelling the withdrawal for a colleague's order closes the order and notifies the colleague", async () => {
  const yyaid = idOf('拉手')
  const { access } = stationOfUser(HEAD)!.members.find(({ userid }) => userid === PLANNER)!
  // Paying with project money needs F003. It is added straight to the member's record, without the
  // handler for editing administrators.
  access.push('F003')
  pay(yyaid, PLANNER)
  // Cancelling needs a captcha. The reply gives its id, and the text is read from the last row of
  // the staff's captcha desk.
  const { ssid } = await call<Promise<{ ssid: string }>>(HEAD, '/captcha/image')
  const desks = (await (await operator.request('/desks')).json()) as {
    name: string
    rows: { text: string }[]
  }[]
  const vcode = desks.find(({ name }) => name === 'captchas')!.rows.at(-1)!.text
  const { id } = withdrawal(yyaid)
  const notices = () =>
    [HEAD, PLANNER].map((who) => call<{ list: object[] }>(who, '/user/sitemsg', { limit: -1 }).list)
  // Only the change in length is compared, so notices that exist already don't matter.
  const before = notices()
  call(HEAD, '/idols/deposit/resetdeposit', { id, yyaid, ssid, vcode })
  expect(order()).toMatchObject({ status: CLOSED, ended: '已取消提现' })
  const [own, theirs] = notices()
  // The head cancelled the withdrawal and needs no notice. The colleague who ordered gets exactly
  // one.
  expect(own).toHaveLength(before[0]!.length)
  expect(theirs).toHaveLength(before[1]!.length + 1)
  expect(theirs![0]).toMatchObject({ title: '提现失败', link: `/pages/idols/withdraw?id=${yyaid}` })
  expect(left('拉手')).toBe(85)
})

// Each attempt is a function, so it runs inside its test and not while the table is being built.
test.each<[string, () => unknown, string]>([
  ['with a cent more than available', () => pay(idOf('手灯')), '可用金额不足'],
  ['without the right', () => pay(idOf('拉手'), FINANCE), '您暂无权限'],
  ['from a project of another station', () => pay(idOf('拉手'), OTHER_HEAD), '活动不存在'],
  [
    'twice at the same time',
    () => {
      // The second order takes another day. Otherwise it could be refused because the day is
      // taken, and not because the first withdrawal is still open.
      const yyaid = idOf('山区小学')
      pay(yyaid)
      pay(yyaid, HEAD, {
        items: [
          {
            id: shelter.id,
            nums: 1,
            reserve: selectedDays(Number(getSymd(-5)), Number(getSymd(-5))).select,
          },
        ],
      })
    },
    '正在处理',
  ],
  [
    'for coins',
    () =>
      call(HEAD, '/payment/build', {
        paytype: 8,
        channel: 'prjpay',
        yyaid: idOf('拉手'),
        nsize: 1,
      }),
    '不支持该支付方式',
  ],
])("project money can't be used %s", (_, attempt, says) => {
  expect(attempt).toThrow(says)
  // A refused attempt must not leave any money tied up.
  expect(left('拉手')).toBe(85)
})

test('an order paid by a station stays with it when the administrator leaves', async () => {
  // Without F003 this user is refused, as the table above shows.
  call(HEAD, '/idols/teamer/edituser', { userid: FINANCE, role: 1, access: ['F003'] })
  const yyaid = idOf('拉手')
  pay(yyaid, FINANCE)
  await press('withdrawals', '打款', withdrawal(yyaid).id)
  call(HEAD, '/idols/teamer/deluser', { userid: FINANCE })
  // Returns a function, so that `toThrow` can catch the refusal. The successful case calls it with
  // an extra pair of brackets.
  const own = (who: number) => () => call(who, '/user/order/myorder', { id: order().id })
  expect(own(FINANCE)).toThrow('订单不存在')
  expect(own(HEAD)()).toMatchObject({ order: { status: PAID } })
})

test('the new head of a station gets all rights, the old one loses them', async () => {
  const proofs = ['weibo', 'phone', 'writer', 'idcardF', 'idcardB', 'idcardS']
  for (const name of proofs) db.files.set(name, { type: 'image/png', bytes: new Uint8Array(1) })
  // Each proof is stored under the name of its own form field, so the form maps every name to
  // itself.
  const form = Object.fromEntries(proofs.map((name) => [name, name]))
  const { site } = call<{ site: { id: number } }>(FAN, '/user/site/query', { query: '林夏应援' })
  const apply = (who: number, more = {}) =>
    call(who, '/user/site/swicher', { sid: site.id, ...form, ...more })
  // This path was never stored as an uploaded file, so the proof counts as missing.
  expect(() => apply(FAN, { idcardB: '/etc/passwd' })).toThrow('请上传身份证反面图片')
  expect(() => apply(OTHER_HEAD)).toThrow('其他粉丝站')
  expect(() => apply(HEAD)).toThrow('已经是该粉丝站的站长')

  const yyaid = idOf('拉手')
  pay(yyaid)
  apply(FAN)
  // Handovers are numbered from 1. The refused applications above used no number, so the next
  // accepted one is 2.
  await press('handovers', '通过', 1)
  // The handover ends the open withdrawal of the old head, which in turn closes the order.
  expect(withdrawal(yyaid).status).toBe(2)
  expect(order().status).toBe(CLOSED)
  expect(toOwnStation(FAN)).toMatchObject({ id: site.id, issuper: true })
  expect(toOwnStation(HEAD)).toBe(null)
  expect(call<{ list: object[] }>(FAN, '/idols/teamer').list).toHaveLength(4)
  const { list } = call<{ list: { msg: string }[] }>(FAN, '/user/sitemsg')
  // The new head is told about the returned money, although the old one asked for the withdrawal.
  expect(list.map(({ msg }) => msg)).toContain('¥85 已退回，原因：粉丝站换届，请重新申请')

  // A supervisor who becomes the head stays a supervisor. Otherwise there might be none left.
  apply(FINANCE)
  await press('handovers', '通过', 2)
  expect(toOwnStation(FINANCE)).toMatchObject({ issuper: true, role: { isfinance: 1 } })
})
