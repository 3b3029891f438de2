import { expect, test } from 'vitest'
import { ONLINE } from '@/areas/funding/projectRecord'
import type { WithdrawalReview } from '@/areas/funding/consoleRecord'
import { handlers, type Call } from '../../core/area'
import { db } from '../../core/db'
import { FINANCE, HEAD } from '../../testing'
import { realNameOf } from '../identity/identity'
import '../station/members'
import { stationOfUser } from '../station/stations'
import '../station/supervision'
import { withdrawalsOf } from '../user/withdrawals'
import { hasEnded, projectsOf } from './projects'
import { leftOf } from './stationMoney'
import './withdrawing'

const call = <Reply = object>(who: number, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[`/idols${path}`]!({ body, me, user: me } as Call) as Reply
}
const ended = () =>
  projectsOf(stationOfUser(HEAD)!.id).find(
    (project) => project.status === ONLINE && hasEnded(project) && leftOf(project) >= 50,
  )!.id
const withdraw = (who = HEAD) =>
  call(who, '/deposit/dodeposit', { yyaid: ended(), amount: 50, feetype: 1, remark: '灯箱尾款' })

test.each([
  ['the head is being verified again', HEAD, HEAD, '实名认证需要重新审核'],
  ['the requesting user is not verified', FINANCE, FINANCE, '您当前未通过实名认证'],
])('a withdrawal is refused while %s', (_, who, unverified, says) => {
  stationOfUser(HEAD)!
    .members.find(({ userid }) => userid === FINANCE)!
    .access.push('F003')
  realNameOf(unverified)!.status = 0
  expect(() => withdraw(who)).toThrow(says)
  realNameOf(unverified)!.status = 1
  expect(() => withdraw(who)).not.toThrow()
})

test('a supervisor reviews a withdrawal without seeing the full account of the head', () => {
  call(HEAD, '/teamer/isnotify', { issafe: 1 })
  const yyaid = ended()
  withdraw()
  const { id, alipay } = withdrawalsOf('project', yyaid)[0]!
  const { datas } = call<{ datas: WithdrawalReview }>(FINANCE, '/deposit', { id })
  expect(alipay).toBe('linxia@zelvo.example')
  expect(datas).toMatchObject({ amount: 50, alipay: expect.stringMatching(/^linxi.*\*{3,}/) })
})
