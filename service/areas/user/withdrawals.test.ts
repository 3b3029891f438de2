import { beforeEach, expect, test } from 'vitest'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import { cards, countUsable, discountCard, give } from '../plaza/cards'
import { walletOf } from './wallet'
import './walletPayouts'
import { decideWithdrawal, openWithdrawal, withdrawalsOf } from './withdrawals'

beforeEach(resetRecords)

const [FAN, SECOND, HEAD] = [0, 1, 2]
const as = (who: number, body: object = {}) => ({ body, me: db.users[who] }) as Call
const withdraw = (body: object, who = FAN) => handlers['/skill/wallet/deposit']!(as(who, body))
const staff = (action: string, id: number) =>
  operator.request(`/withdrawals/${encodeURIComponent(action)}`, {
    method: 'POST',
    body: JSON.stringify({ id }),
  })
const balance = () => walletOf(db.users[FAN]!.id).last_amount
const newest = () => withdrawalsOf('wallet', db.users[FAN]!.id)[0]!

function halfFee(): number {
  give(db.users[FAN]!.id, discountCard('提现半价卡', 2, 50, { ustype: 1 }))
  return cards.held[0]!.id
}

test('a withdrawal takes money and card at once, and returns them only if it fails', async () => {
  const vcardid = halfFee()
  const usable = countUsable(db.users[FAN]!.id, 1)
  for (const [action, left, cardsLeft] of [
    ['失败', 120, usable],
    ['打款', 0, usable - 1],
  ] as const) {
    withdraw({ amount: 120, vcardid })
    expect(newest()).toMatchObject({ servicefee: 0.36, coinfee: 0.36, status: 0 })
    expect([balance(), countUsable(db.users[FAN]!.id, 1)]).toEqual([0, usable - 1])
    const { id } = newest()
    await staff(action, id)
    // A second decision by staff changes nothing.
    await staff('失败', id)
    expect([balance(), countUsable(db.users[FAN]!.id, 1)]).toEqual([left, cardsLeft])
  }
  // The notice shows the amount without the fee.
  const { list } = handlers['/user/sitemsg']!(as(FAN)) as { list: { msg: string }[] }
  expect(list[0]!.msg).toContain('¥119.64')
})

test('small withdrawals have a fee of at least one cent', () => {
  withdraw({ amount: 0.83 })
  expect(newest()).toMatchObject({ amount: 0.83, servicefee: 0.01 })
})

test.each([
  ['an amount above the balance', { amount: 120.01 }, FAN, '余额不足'],
  ['no amount', { amount: 0 }, FAN, '必须大于0'],
  ['a negative amount', { amount: -5 }, FAN, '应为数字'],
  ['fractions of a cent', { amount: 0.001 }, FAN, '最多两位小数'],
  ["another user's card", { amount: 5, vcardid: 1 }, FAN, '无法使用'],
  ['no payout account', { amount: 5 }, SECOND, '绑定'],
])('a withdrawal with %s changes nothing', (_, body, who, why) => {
  const before = withdrawalsOf('wallet', db.users[FAN]!.id).length
  expect(() => withdraw(body, who)).toThrow(why)
  expect([balance(), withdrawalsOf('wallet', db.users[FAN]!.id).length]).toEqual([120, before])
})

test('a supervised withdrawal needs every approval and ends with the first refusal', () => {
  const [head, second] = [db.users[HEAD]!.id, db.users[SECOND]!.id]
  const open = () =>
    openWithdrawal(as(HEAD), {
      source: 'project',
      refid: 5,
      amount: 900,
      ratio: 0,
      alipay: 'a@zelvo.example',
      aliname: '林晚',
      remark: '灯箱',
      supervisors: [head, second],
    })
  const passed = open()
  decideWithdrawal(passed, head, 1)
  expect(passed.status).toBe(3)
  expect(() => decideWithdrawal(passed, head, 1)).toThrow('无需审核')
  expect(() => decideWithdrawal(passed, db.users[FAN]!.id, 1)).toThrow('无需审核')
  decideWithdrawal(passed, second, 1)
  expect(passed.status).toBe(0)

  const refused = open()
  decideWithdrawal(refused, second, 2, '用途不明')
  expect(refused).toMatchObject({ status: 2, remark: '灯箱', outcome: '用途不明' })
})
