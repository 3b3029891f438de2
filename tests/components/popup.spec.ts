import { expect, test } from '../phone'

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

test('the short texts over a page are light on dark, whatever was opened before', async ({
  phone,
}) => {
  await phone.open('/pages/signin/login')
  await phone.tap('登录')
  const text = phone.page.locator('.van-toast', { hasText: '请同意用户协议和隐私条款' })
  await expect(text).toHaveCSS('color', 'rgb(255, 255, 255)')
  await expect(text).toHaveCSS('background-color', /^rgba\(38, 38, 43/)
})
