import { expect, test, vi } from 'vitest'
import { fakeService } from '@/testing'
import { accountExists, setEmail } from './accountService'
import { useExists } from './useExists'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
vi.mock('@/platform/pages')

test('an account counts as taken, except if the form may have taken it in an attempt without a response', async () => {
  let answer: object | null = null
  fakeService({
    '/user/exists/account': { code: 0, exists: true },
    '/user/safe/setemail': () => {
      if (!answer) throw new TypeError('Failed to fetch')
      return answer
    },
  })
  let email = 'mine'
  const { isWrong, check, submit } = useExists(() => email, accountExists, {
    wrong: true,
    text: '该邮箱已其他账号绑定了哟.',
  })
  const isTaken = async (typed: string) => {
    email = typed
    await check()
    return isWrong.value
  }
  const send = () => submit(() => setEmail({ email, loginpw: 'zelvo123' }))

  expect(await isTaken('mine')).toBe(true)
  expect(await send()).toBe(false)
  expect([await isTaken('mine'), await isTaken('other'), await isTaken('mine')]).toEqual([
    false,
    true,
    false,
  ])
  answer = { code: 1, msg: '该邮箱已其他账号绑定了哟.' }
  expect(await send()).toBe(false)
  expect(await isTaken('mine')).toBe(true)
})
