import { CHECKED_CODE } from '@/areas/account/smsTemplates'
import { beforeEach, expect, test } from 'vitest'
import { handlers, type Call } from '../../core/area'
import { moveClock, resetClock } from '../../core/clock'
import { db, resetRecords } from '../../core/db'
import { operator } from '../../core/operator'
import { requireSmsCheck, takeCode } from './codes'

beforeEach(() => {
  resetRecords()
  resetClock()
})

const call = (path: string, body: object) =>
  handlers[path]!({ body } as Call) as Promise<Record<string, string>>

/** Returns the newest text on a desk of the operator page. */
async function read(desk: string): Promise<string> {
  const desks = (await (await operator.request('/desks')).json()) as {
    name: string
    rows: { text: string }[]
  }[]
  return desks
    .find(({ name }) => name === desk)!
    .rows.at(-1)!
    .text.split(': ')
    .at(-1)!
}

const MINE = '13800000001'

async function send(mobile = MINE, sendtpl = 'verify') {
  const { ssid } = await call('/captcha/image', {})
  const pass = { ssid, vcode: (await read('captchas')).toLowerCase() }
  await call('/captcha/check', pass)
  const { smsid } = await call('/user/safe/sendcode', { ...pass, mobile, sendtpl })
  return { pass, code: { smsid, scode: await read('codes') } }
}

test('a passed captcha sends one code', async () => {
  const { pass } = await send()
  const again = async () =>
    call('/user/safe/sendcode', { ...pass, mobile: MINE, sendtpl: 'verify' })
  await expect(again()).rejects.toThrow('请59秒后再试')
  moveClock(59)
  await expect(again()).rejects.toThrow('图片验证码已失效')
})

test('a code is valid once, for its purpose and its number', async () => {
  const { code } = await send(`+86${MINE}`)
  const [me, other] = db.users
  expect(() => takeCode(code, 'verify', other!)).toThrow('短信验证码错误')
  expect(() => takeCode(code, 'register', MINE)).toThrow('短信验证码错误')
  takeCode(code, 'verify', me!)
  expect(() => takeCode(code, 'verify', me!)).toThrow('短信验证码已失效')
})

test('a code expires with time, with a newer code, and after five wrong attempts', async () => {
  const { code: first } = await send()
  moveClock(59)
  const { code } = await send()
  expect(() => takeCode(first, 'verify', MINE)).toThrow('短信验证码已失效')

  for (let tries = 0; tries < 5; tries++) {
    expect(() => takeCode({ ...code, scode: 'x' }, 'verify', MINE)).toThrow('短信验证码错误')
  }
  expect(() => takeCode(code, 'verify', MINE)).toThrow('短信验证码已失效')

  moveClock(59)
  const { code: late } = await send()
  moveClock(11 * 60)
  expect(() => takeCode(late, 'verify', MINE)).toThrow('短信验证码已失效')
})

test('after an SMS check the same session needs no code for an hour', async () => {
  const me = db.users[0]!
  const act = (token: string, body: object = { smsid: 0, scode: CHECKED_CODE }) =>
    requireSmsCheck({ body, me, token } as Call)
  expect(() => act('mine')).toThrow('请获取短信验证码')
  const { code } = await send()
  act('mine', code)
  moveClock(3599)
  act('mine')
  expect(() => act('mine', { smsid: 0, scode: '' })).toThrow('请获取短信验证码')
  expect(() => act('another')).toThrow('请获取短信验证码')
  moveClock(1)
  expect(() => act('mine')).toThrow('请获取短信验证码')
})
