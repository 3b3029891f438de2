import { expect, test } from 'vitest'
import {
  archiveObstacle,
  balanceObstacle,
  editObstacle,
  refundObstacle,
  withdrawObstacle,
} from './consoleRules'
import type { LaunchedProject } from './consoleRecord'

const running = { isupdate: 1, iswithdraw: 0, lstday: 3, ostday: 3, donation: 100, deposit: 0 }
const long = { lstday: 0, ostday: -31 }
const rules = { archiveObstacle, balanceObstacle, editObstacle, refundObstacle, withdrawObstacle }

test.each<[keyof typeof rules, Partial<LaunchedProject>, RegExp | undefined]>([
  ['archiveObstacle', { ...long, deposit: 99.91 }, /归档/],
  ['archiveObstacle', { ...long, deposit: 100.05 }, /归档/],
  ['archiveObstacle', { ...long, deposit: 99.9 }, undefined],
  ['archiveObstacle', { ...long, ostday: -30, deposit: 100 }, undefined],
  ['refundObstacle', { donation: 0.005 }, /暂无订单记录/],
  ['refundObstacle', { ...long, deposit: 100 }, /归档/],
  ['refundObstacle', {}, undefined],
  ['withdrawObstacle', {}, /结束之后/],
  ['withdrawObstacle', { lstday: 1 }, /结束之后/],
  ['withdrawObstacle', { lstday: 0 }, undefined],
  ['withdrawObstacle', { iswithdraw: 1 }, undefined],
  ['balanceObstacle', { lstday: 2 }, /结束后/],
  ['balanceObstacle', { lstday: 1 }, undefined],
  ['editObstacle', { isupdate: 0 }, /已过期/],
])('%s of %o: %s', (rule, fields, says) => {
  const obstacle = rules[rule]({ ...running, ...fields } as LaunchedProject)
  if (says) expect(obstacle).toMatch(says)
  else expect(obstacle).toBeUndefined()
})
