import { expect, test } from './phone'

test('a popup gives way to the next one, and closes by a tap beside it', async ({ phone }) => {
  await phone.page.clock.install()
  await phone.openPiece('popup')
  const popup = phone.front.getByRole('dialog', { name: '例子' })
  await phone.tap('center')
  await expect(popup).toContainText('弹窗 1')
  await phone.tap('换一个')
  await expect(popup).toContainText('弹窗 7')
  // A late "closed" of the first one must not take the second away.
  await phone.page.clock.runFor(1000)
  await expect(popup).toContainText('弹窗 7')
  await phone.page.touchscreen.tap(180, 200)
  await expect(popup).toHaveCount(0)
})
