import { expect, test } from 'vitest'
import { NO_PLAN, payoutFee, planObstacle } from './payoutRules'

const terms = {
  isopen: 1,
  fees: {
    1: { name: '', ratio: 0.006 },
    4: { name: '', ratio: 0 },
    9: { name: '', ratio: 0.008, amount: { min: 100000, max: 500000 } },
  },
  deposit_limit: [
    { free: 5000, paied: 50000, month: 0 },
    { free: 0, paied: 100000, month: 0 },
  ],
  free_amount: 10000,
}

test.each([
  [4, 5000, false, undefined],
  [4, 5000.01, false, '未开启安全提现免费提现最高额度¥5,000.'],
  [4, 10001, true, '开启安全提现免费提现最高额度¥10,000.'],
  [1, 50001, false, '未开启安全提现付费提现最高额度¥50,000.'],
  [1, 100000, true, undefined],
  [9, 200000, false, '超大金额提现必须开启安全提现才能申请.'],
  [9, 99999, true, '超大金额提现金额必须在10万-50万之间.'],
  [9, 500000, true, undefined],
  [7, 100, true, '请选择提现速度'],
])('plan %d, %d yuan, safe withdrawal %s: %s', (plan, amount, isSafe, obstacle) => {
  expect(planObstacle(terms, { plan, amount, isSafe })).toBe(obstacle)
})

test.each([
  [100000, undefined],
  [100000.01, '未开启安全提现付费提现最高额度¥100,000.'],
])('%d yuan while plans are switched off: %s', (amount, obstacle) => {
  const choice = { plan: NO_PLAN, amount, isSafe: false }
  expect(planObstacle({ ...terms, isopen: 0 }, choice)).toBe(obstacle)
})

test('the plan determines the fee, unless plans are switched off', () => {
  expect(payoutFee(terms, 1, 6000)).toBe(36)
  expect(payoutFee({ ...terms, isopen: 0 }, 1, 6000)).toBe(0)
})
