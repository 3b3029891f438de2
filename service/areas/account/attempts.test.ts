import { beforeEach, expect, test } from 'vitest'
import { handlers, type Call } from '../../core/area'
import { moveClock, resetClock } from '../../core/clock'
import { resetRecords } from '../../core/db'
import './handlers'
import { grant } from './outside'

beforeEach(() => {
  resetRecords()
  resetClock()
})

const call = (path: string, body: object) => handlers[path]!({ body, token: '' } as Call)
const answers = (first: string) => ({ 0: first, 1: '年糕', 2: '杭州' })

test.each([
  {
    path: '/signin/phone',
    account: { account: '13800000001' },
    right: { loginpw: 'zelvo123' },
    wrong: { loginpw: 'zelvo124' },
  },
  {
    path: '/user/answer/resetpwd',
    account: { account: '13800000001', loginpw: 'new secret' },
    right: { answer: answers('小雨') },
    wrong: { answer: answers('小雪') },
  },
])('$path: five wrong attempts cause a waiting time', ({ path, account, right, wrong }) => {
  const guess = (secret: object) => () => call(path, { ...account, ...secret })
  for (let tries = 0; tries < 5; tries++) expect(guess(wrong)).toThrow('错误')
  expect(guess(right)).toThrow('15分钟后再试')
  moveClock(15 * 60)
  expect(guess(right)).not.toThrow()
  // A correct attempt resets the count.
  expect(guess(wrong)).toThrow('错误')
  expect(guess(right)).not.toThrow()
})

test('the code of a mini-program is valid for one sign-in', () => {
  const { access_token: code } = grant('weixin', 'a phone')
  expect(call('/signin/wxmic', { code })).toHaveProperty('token')
  expect(() => call('/signin/wxmic', { code })).toThrow('登录凭证已失效')
})
