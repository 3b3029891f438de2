/*
 * Follows tasks from posting through deposit, acceptance, hiring and report to the payment of the
 * executor, along with refunds, rulings and expiry. Handlers are called directly as one of several
 * users, and refusals arrive as thrown errors. Payment takes two steps: order creates a charge,
 * and redeem settles it or returns false if the task no longer allows it. Time passes only as far
 * as a test needs it, through moveClock, and catchUp then runs what has become due.
 */
import { beforeEach, expect, test } from 'vitest'
import { CLOSED, PAID, REFUNDED } from '@/areas/order/orderRecord'
import type { CandidateList, ServiceShop, SkillOrder } from '@/areas/skill/skillRecord'
import { handlers, type Call } from '../../core/area'
import { catchUp, moveClock, seconds, resetClock } from '../../core/clock'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import { dateStr, DAY } from '@/libs/core/dates'
import { findTicket, reject, rule } from '../help/tickets'
import { endOrder, findOrders, redeem } from '../order/orders'
import { walletOf } from '../user/wallet'
import './handlers'
import './ownJobs'
import './refunds'
import './shops'
import './tasks'
import './work'

beforeEach(() => {
  resetClock()
  resetRecords()
})

/**
 * Positions in db.users, not user ids. WORKER and OTHER need shops with a poster service, or they
 * couldn't accept the tasks posted here.
 */
const [OWNER, SHOPLESS, WORKER, OTHER] = [0, 1, 2, 5]
const POSTER = 3

const call = <Reply = object>(who: number, path: string, body: object = {}) => {
  const me = db.users[who]!
  return handlers[`/skill${path}`]!({ body, me, user: me, origin: '' } as Call) as Reply
}

/**
 * A function rather than a constant, because the end is counted from the current clock. After
 * moveClock, a new form ends 7 days after the new time.
 */
const form = () => ({
  id: 0,
  title: '应援海报',
  desc: '竖版',
  ads: '/upfile/a.png',
  ostype: POSTER,
  price: '100',
  expire: dateStr(seconds() + 7 * DAY, 'Y-m-d h:i:s'),
})

const jobs = (who: number) => call<{ list: SkillOrder[] }>(who, '/mines/tasks').list
const find = (taskid: number, who = OWNER) => jobs(who).find(({ id }) => id === taskid)!

function post(fields: object = {}) {
  call(OWNER, '/doTask', { ...form(), ...fields })
  // Relies on the list starting with the newest job.
  return jobs(OWNER)[0]!.id
}

const press = (action: string, id: number) =>
  operator.request(`/skillTasks/${encodeURIComponent(action)}`, {
    method: 'POST',
    body: JSON.stringify({ id }),
  })

/**
 * The amount has to match what is due at that moment. The charge stays open, so a test can change
 * the task before redeeming it.
 */
const order = (taskid: number, amount: number) => {
  const way = { paytype: 1, channel: 'alipay' }
  return call<{ charge: string }>(OWNER, '/task/build', { ...way, taskid, amount }).charge
}
const pay = (taskid: number, amount: number) => redeem(order(taskid, amount))

const shop = (who: number) => call<{ datas: ServiceShop }>(who, '/getServiceDetail').datas
/**
 * The owner picks an executor by the id of their shop, so the user must have one.
 */
const hire = (taskid: number, who = WORKER) =>
  call(OWNER, '/task/doconfirm', { taskid, merchantid: shop(who).id })

/** Creates a paid task with an executor. */
function hired() {
  // The order of steps is fixed: the deposit puts the task on the board, acceptance makes the
  // worker a candidate, and only a candidate can be hired.
  const taskid = post()
  pay(taskid, 100)
  call(WORKER, '/task/accept', { taskid })
  hire(taskid)
  return taskid
}

const request = { title: '未按时完成', data: '一周没有消息' }
const askBack = (taskid: number) => call(OWNER, '/task/refund', { taskid, ...request })

const money = (who: number) => walletOf(db.users[who]!.id).last_amount
/**
 * Orders come newest first, so a later top-up precedes the deposit in the result.
 */
const statesOf = (taskid: number) =>
  findOrders(({ optype, refid }) => optype === 2 && refid === taskid).map(({ status }) => status)

test.each([
  ['staff take it down', (taskid: number) => press('下架', taskid)],
  [
    'its owner withdraws it',
    (taskid: number) => call(OWNER, '/task/status', { taskid, status: 2 }),
  ],
  ['its owner gets a refund', askBack],
])('only the users involved see an unpaid task, and a paid one after %s', async (_, remove) => {
  const taskid = post()
  const look = (who: number) => () => call(who, '/getTaskBasic', { id: taskid })
  expect(look(OWNER)).not.toThrow()
  expect(look(OTHER)).toThrow('未上架')
  pay(taskid, 100)
  expect(look(OTHER)).not.toThrow()
  // Acceptance makes the worker a candidate, which is why they still see the task once it has left
  // the board.
  call(WORKER, '/task/accept', { taskid })
  await remove(taskid)
  expect(look(OTHER)).toThrow('未上架')
  expect(look(WORKER)).not.toThrow()
})

test('a task runs from its deposit to the payment of its executor', () => {
  const taskid = post()
  const { idstr } = find(taskid)
  expect(find(taskid)).toMatchObject({ status: 0, ischeck: 0, amount: 0 })
  expect(() => order(taskid, 90)).toThrow('金额有变动')
  // This second charge for the same deposit is created while the task is unpaid. Once the other
  // one is paid, it must fail, or the deposit would be taken twice.
  const late = order(taskid, 100)
  expect(pay(taskid, 100)).toBe(true)
  expect(redeem(late)).toBe(false)
  expect(find(taskid)).toMatchObject({ status: 1, ischeck: 1, amount: 100 })

  expect(() => order(taskid, 20)).toThrow('请先选择执行人')
  expect(() => call(OWNER, '/task/overpay', { taskid })).toThrow('请先选择执行人')
  call(WORKER, '/task/accept', { taskid })
  // Accepting twice is no error and adds no second entry: the list below has two candidates, this
  // worker and the other user.
  call(WORKER, '/task/accept', { taskid })
  call(OTHER, '/task/accept', { taskid })
  expect(() => call(WORKER, '/task/candidate', { idstr })).toThrow('您暂无权限')
  expect(call<CandidateList>(OWNER, '/task/candidate', { idstr }).list).toHaveLength(2)
  expect(() => hire(taskid, 4)).toThrow('TA还没有接受您的任务')
  hire(taskid)
  expect(() => hire(taskid, OTHER)).toThrow('该任务已被指派')
  pay(taskid, 20)
  expect(find(taskid)).toMatchObject({ amount: 120, isoverpay: 1 })

  const before = money(WORKER)
  expect(() => call(OTHER, '/service/notify', { taskid })).toThrow('您暂无权限')
  expect(() => call(WORKER, '/task/dotrade', { taskid })).toThrow('您暂无权限')
  call(WORKER, '/service/notify', { taskid })
  expect(() => call(OWNER, '/task/grade', { taskid, grade: 4 })).toThrow('请先确认服务')
  call(OWNER, '/task/dotrade', { taskid })
  expect(() => call(OWNER, '/task/dotrade', { taskid })).toThrow('您已确认过该服务')
  // The executor receives the deposit of 100 and the extra 20 together.
  expect(money(WORKER) - before).toBe(120)
  const [payment] = findOrders(({ optype, refid }) => optype === 2 && refid === taskid)
  // After the payout the money is in the executor's wallet, so the order can no longer be
  // refunded.
  expect(() => endOrder(payment!, REFUNDED)).toThrow('款项已转出')

  const { grade } = shop(WORKER)
  call(OWNER, '/task/grade', { taskid, grade: 1 })
  // The shop's grade is an average rounded to one decimal, so this needs earlier ratings that are
  // above 1 and few enough for a single 1 to show.
  expect(shop(WORKER).grade).toBeLessThan(grade)
})

test('a higher price requires a higher deposit, and no price can be below the paid deposit', () => {
  const id = post()
  pay(id, 100)
  // The executor would get the deposit of 100 anyway.
  expect(() => call(OWNER, '/doTask', { ...form(), id, price: '80' })).toThrow('已付定金¥100')
  expect(find(id)).toMatchObject({ status: 1, price: 100 })
  // Of the new price of 130.5, 100 is already paid. The task leaves the board until the remaining
  // 30.5 arrive.
  call(OWNER, '/doTask', { ...form(), id, price: '130.5' })
  expect(find(id).status).toBe(0)
  expect(pay(id, 30.5)).toBe(true)
  expect(find(id).status).toBe(1)
  expect(() => post({ expire: '2020-01-01 10:00:00' })).toThrow('结束时间应晚于当前时间')
})

test.each<[string, object, boolean]>([
  ['a different title', { title: '应援视频' }, false],
  ['a different description', { desc: '横版，带动画' }, false],
  ['a lower price', { price: '60' }, false],
  ['a higher price and more time', { price: '130', days: 9 }, true],
])(
  'candidates have to accept a changed task again only if its terms are different or worse: %s',
  (_, change, stays) => {
    const taskid = post()
    pay(taskid, 100)
    call(WORKER, '/task/accept', { taskid })
    // Nobody has been hired yet, so the refund is immediate. With the deposit still paid, the
    // lower price of 60 would be refused instead of reaching the check of the candidates.
    askBack(taskid)
    const { days = 7, ...fields } = change as { days?: number }
    const expire = dateStr(seconds() + days * DAY, 'Y-m-d h:i:s')
    call(OWNER, '/doTask', { ...form(), ...fields, expire, id: taskid })
    // After the refund the whole new price is due again, not just a difference.
    pay(taskid, find(taskid).price)
    if (stays) expect(() => hire(taskid)).not.toThrow()
    else expect(() => hire(taskid)).toThrow('还没有接受')
  },
)

test('a task that staff took down needs their approval again, even with a new deposit', async () => {
  const id = post()
  pay(id, 100)
  await press('下架', id)
  call(OWNER, '/doTask', { ...form(), id, price: '120' })
  // The deposit is complete with 100 and 20, but payment alone doesn't lift the decision of the
  // staff.
  pay(id, 20)
  expect(find(id)).toMatchObject({ status: 2, ischeck: 0 })
  await press('上架', id)
  expect(find(id)).toMatchObject({ status: 1, ischeck: 1 })
})

test.each<[string, number, object, string]>([
  ['its owner', OWNER, {}, '不能接受自己的任务'],
  ['a user without a shop', SHOPLESS, {}, '未上架'],
  ['a shop without this category', WORKER, { ostype: 1 }, '你还未发布该类型的服务'],
  ['anybody after it has expired', WORKER, { days: 8 }, '该任务已过期'],
])("a task can't be accepted by %s", (_, who, { days = 0, ...fields }: { days?: number }, says) => {
  // The days are kept out of the form and only move the clock. With 8 of them, the task is past
  // its end after 7 days.
  const taskid = post(fields)
  pay(taskid, 100)
  moveClock(days * DAY)
  expect(() => call(who, '/task/accept', { taskid })).toThrow(says)
})

const again = expect.objectContaining({ code: 30099 })

test('the task is frozen until the executor agrees to the refund, which returns every payment', () => {
  const taskid = hired()
  pay(taskid, 20)
  // The charge is created before the request for a refund, to show that the freeze also stops
  // payments already under way.
  const topUp = order(taskid, 30)
  askBack(taskid)
  expect(redeem(topUp)).toBe(false)
  expect(find(taskid)).toMatchObject({ refundstatus: 1, amount: 120 })
  expect(() => askBack(taskid)).toThrow(again)
  // The same body goes to all three paths. Its status matters only to the request that withdraws a
  // task.
  for (const path of ['/task/dotrade', '/task/status', '/task/build'])
    expect(() => call(OWNER, path, { taskid, status: 2 })).toThrow('正在退款')
  expect(() => call(WORKER, '/service/notify', { taskid })).toThrow('正在退款')

  call(WORKER, '/task/drawback', { taskid })
  // The top-up of 30 was never paid and is just closed, while the payments of 20 and 100 are
  // returned.
  expect(statesOf(taskid)).toEqual([CLOSED, REFUNDED, REFUNDED])
  expect(find(taskid)).toMatchObject({ refundstatus: 3, amount: 0 })
  expect(() => askBack(taskid)).toThrow(again)
})

test('a ruling for the executor is final, and the task continues', () => {
  const taskid = hired()
  askBack(taskid)
  const dispute = findTicket(({ refid }) => refid === taskid)!
  reject(dispute, '初稿已发')
  // A refusal by the executor leaves the dispute open as state 2. Only the ruling ends it, and the
  // ticket then stays linked to the task.
  expect(find(taskid).refundstatus).toBe(2)
  rule(dispute, false, '交易继续')
  expect(find(taskid)).toMatchObject({ refundstatus: 0, eventid: dispute.id })
  expect(() => askBack(taskid)).toThrow(again)
  call(OWNER, '/task/dotrade', { taskid })
  expect(statesOf(taskid)).toEqual([PAID])
})

test.each<[string, (taskid: number) => unknown]>([
  ['reports the work only then', (taskid) => call(WORKER, '/service/notify', { taskid })],
  ['reports nothing for 15 days', () => moveClock(15 * DAY)],
])('after a ruling, the owner can request a refund again if the executor %s', (_, goOn) => {
  const taskid = hired()
  askBack(taskid)
  const dispute = findTicket(({ refid }) => refid === taskid)!
  reject(dispute, '初稿已发')
  rule(dispute, false, '交易继续')
  // The ruling blocks new requests while it is later than the last report or, without a report,
  // less than 15 days old.
  expect(() => askBack(taskid)).toThrow(again)
  // A report at or after the time of the ruling lifts the block, and so do exactly 15 days without
  // one, because the comparison is strict.
  goOn(taskid)
  expect(find(taskid).eventid).toBe(0)
  askBack(taskid)
  moveClock(DAY)
  catchUp()
  // A day later the new request is still open, and catching up hasn't confirmed the work.
  expect(find(taskid)).toMatchObject({ refundstatus: 1, isconfirm: 0 })
})

test('without an executor, the refund is immediate and the task can be posted again', () => {
  const taskid = post()
  pay(taskid, 100)
  askBack(taskid)
  expect(statesOf(taskid)).toEqual([REFUNDED])
  expect(find(taskid)).toMatchObject({ refundstatus: 3, eventid: expect.any(Number) as number })
  expect(() => call(WORKER, '/task/accept', { taskid })).toThrow('该任务未上架')

  call(OWNER, '/doTask', { ...form(), id: taskid })
  // Posting the task again sets it to waiting, where the earlier refund no longer counts. The new
  // deposit then keeps the state at 0, although the refunded order remains.
  expect(find(taskid)).toMatchObject({ status: 0, refundstatus: 0, amount: 0 })
  pay(taskid, 100)
  expect(find(taskid)).toMatchObject({ status: 1, refundstatus: 0, amount: 100 })
  call(WORKER, '/task/accept', { taskid })
})

test('the deposit of an expired task can be paid only after its end has been extended', () => {
  const id = post()
  const late = order(id, 100)
  moveClock(8 * DAY)
  expect(() => order(id, 100)).toThrow('重新编辑')
  // Creating the charge in time isn't enough: the end of the task is checked again when it is
  // redeemed.
  expect(redeem(late)).toBe(false)
  // The new form is dated from the moved clock, so the task now ends 15 days after it was first
  // posted.
  call(OWNER, '/doTask', { ...form(), id })
  expect(pay(id, 100)).toBe(true)
})

test('reported work is confirmed automatically after 15 days, except during a dispute', () => {
  const [silent, disputed] = [hired(), hired()]
  for (const taskid of [silent, disputed]) call(WORKER, '/service/notify', { taskid })
  moveClock(14 * DAY)
  askBack(disputed)
  catchUp()
  // The balance is read after catching up on day 14. A payout that came a day early would already
  // be included, and the difference below would be 0.
  const before = money(WORKER)
  moveClock(DAY)
  catchUp()
  // Exactly one deposit of 100 arrives on day 15, as the disputed task is left out.
  expect(money(WORKER) - before).toBe(100)
  expect([silent, disputed].map((id) => find(id).isconfirm)).toEqual([1, 0])
})
