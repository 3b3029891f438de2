/*
 * Checks that a failed withdrawal returns false and shows one message, which depends on whether
 * the service refused it or never answered.
 */
import { expect, test, vi } from 'vitest'
import { fakeService } from '@/testing'
import { walletDeposit } from './walletService'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
const { showText } = await import('@/platform/notice')

const lost = () => {
  throw new TypeError('Failed to fetch')
}

test.each([
  ['a refusal without a reason', { code: 7, msg: '' }, ['网络抖动了一下,请重试.']],
  ['no response, so it may have succeeded', lost, ['网络抖动了一下,请先查看提现记录']],
])('a withdrawal with %s', async (_, answer, said) => {
  // Both cases share this mock, so texts of the first case would otherwise count in the second.
  vi.mocked(showText).mockClear()
  fakeService({ '/skill/wallet/deposit': answer })
  expect(await walletDeposit({ amount: 5, remark: '自主提现申请', vcardid: 0 })).toBe(false)
  expect(vi.mocked(showText).mock.calls.map(([text]) => text)).toEqual(said)
})
