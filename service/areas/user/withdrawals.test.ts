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

test('money and card are gone at once, come back when it fails, and are gone when it is paid', async () => {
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
    // Told twice, it happens once.
    await staff('失败', id)
    expect([balance(), countUsable(db.users[FAN]!.id, 1)]).toEqual([left, cardsLeft])
  }
  // What arrives is without the fee.
  const { list } = handlers['/user/sitemsg']!(as(FAN)) as { list: { msg: string }[] }
  expect(list[0]!.msg).toContain('¥119.64')
})

test('small withdrawals cost a cent each, and not nothing', () => {
  withdraw({ amount: 0.83 })
  expect(newest()).toMatchObject({ amount: 0.83, servicefee: 0.01 })
})

test.each([
  ['more than there is', { amount: 120.01 }, FAN, '余额不足'],
  ['nothing', { amount: 0 }, FAN, '必须大于0'],
  ['money back', { amount: -5 }, FAN, '应为数字'],
  ['parts of a cent', { amount: 0.001 }, FAN, '最多两位小数'],
  ['a card of somebody else', { amount: 5, vcardid: 1 }, FAN, '无法使用'],
  ['no payout account', { amount: 5 }, SECOND, '绑定'],
])('a withdrawal of %s leaves everything as it was', (_, body, who, why) => {
  const before = withdrawalsOf('wallet', db.users[FAN]!.id).length
  expect(() => withdraw(body, who)).toThrow(why)
  expect([balance(), withdrawalsOf('wallet', db.users[FAN]!.id).length]).toEqual([120, before])
})

test('a supervised withdrawal waits for every approval, and ends with the first refusal', () => {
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
