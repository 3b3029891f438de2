import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { setToken, write } from '@/libs/core'
import { fakeService } from '@/testing'
import { accountExists } from './accountService'
import { othersHave, useExists } from './useExists'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
vi.mock('@/platform/pages')

test('an account counts as taken, except if the form may have taken it in an attempt without a response', async () => {
  let answer: object | null = null
  fakeService({
    '/user/exists/account': { code: 0, exists: true },
    '/user/register': () => {
      if (!answer) throw new TypeError('Failed to fetch')
      return answer
    },
  })
  let phone = 'mine'
  const { isWrong, check, submit } = useExists(() => phone, accountExists, {
    wrong: true,
    text: '该手机号码已被注册过',
  })
  const isTaken = async (typed: string) => {
    phone = typed
    await check()
    return isWrong.value
  }
  const send = () => submit(() => write('/user/register', { phone }))

  expect(await isTaken('mine')).toBe(true)
  expect(await send()).toBe(false)
  expect([await isTaken('mine'), await isTaken('other'), await isTaken('mine')]).toEqual([
    false,
    true,
    false,
  ])
  answer = { code: 1, msg: '手机号已注册,请更换' }
  expect(await send()).toBe(false)
  expect(await isTaken('mine')).toBe(true)
})

test.each([
  ['of another user', '13800000002', {}, true],
  ['that the user has bound in an attempt without a response', '13800000001', {}, false],
  ['of the user with its country code', '+8613800000001', {}, false],
  ['while the user can’t be loaded', '13800000002', { code: 500 }, false],
])('a phone number %s', async (_, phone, failure, isTaken) => {
  setActivePinia(createPinia())
  setToken('a token')
  fakeService({
    '/user/exists/account': { code: 0, exists: true },
    '/user/basicv2': { code: 0, user: { id: 1, mobile: '13800000001', email: '' }, ...failure },
  })
  expect(await othersHave(phone)).toMatchObject({ exists: isTaken })
})
