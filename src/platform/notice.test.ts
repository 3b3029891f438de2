import { expect, test, vi } from 'vitest'

const showToast = vi.fn()
vi.mock('vant/es/toast', () => ({
  showToast,
  showLoadingToast: vi.fn(),
  closeToast: vi.fn(),
  allowMultipleToast: vi.fn(),
}))
const { showText, whileLoading } = await import('./notice')

test('a text that is still visible is shown again only after a tap or another toast', async () => {
  // On a busy machine, the first toast takes longer to load than it stays visible.
  vi.useFakeTimers({ toFake: ['performance'] })
  const told = async (message: string) => {
    await showText(message)
    return showToast.mock.calls.length
  }
  expect(await told('服务器忙')).toBe(1)
  expect(await told('服务器忙')).toBe(1)
  dispatchEvent(new MouseEvent('pointerdown'))
  expect(await told('服务器忙')).toBe(2)
  // The loading indicator has replaced the text.
  await whileLoading('数据处理中...', async () => expect(await told('服务器忙')).toBe(3))
  expect(await told('提交成功')).toBe(4)
  expect(await told('服务器忙')).toBe(5)
})
