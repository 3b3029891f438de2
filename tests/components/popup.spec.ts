/*
 * Opens popups, toasts and sheets on a test phone, and checks how they look, scroll and close.
 * Most tests start at the `popup` piece and tap its buttons by their labels. The `popup` locator
 * matches any dialog in front and is evaluated anew at each use, so it serves for successive
 * popups, and a count of 0 means that none is left. The last test adds the browser history, where
 * one step back may remove only one layer.
 */
import { expect, test } from '../phone'

test('a new popup replaces the open one, and a tap outside closes it', async ({ phone }) => {
  await phone.openPiece('popup')
  const popup = phone.front.getByRole('dialog')
  await phone.tap('中间')
  await phone.tap('换一个')
  // This needs exactly one matching dialog, so it also fails if the first popup stays beside the
  // new one.
  await expect(popup).toHaveAccessibleName('底部')
  await phone.tapAt(180, 200)
  await expect(popup).toHaveCount(0)

  await phone.tap('必须回答')
  await expect(popup).toBeVisible()
  // Neither a tap outside nor Escape may close this popup. The tap on its button afterwards proves
  // that it is still there.
  await phone.tapAt(180, 100)
  await phone.page.keyboard.press('Escape')
  await phone.tap('知道了')
  await expect(popup).toHaveCount(0)
})

test('a popup longer than the screen scrolls, and can still be closed', async ({ phone }) => {
  await phone.openPiece('popup')
  await phone.tap('六十行')
  const popup = phone.front.getByRole('dialog')
  await popup.getByText('第 60 行').scrollIntoViewIfNeeded()
  await expect(popup.getByText('第 60 行')).toBeInViewport()
  // The text is scrolled to its end here, so the button must not scroll away with it. A ratio of 1
  // demands the whole button.
  await expect(popup.getByRole('button', { name: '关闭' })).toBeInViewport({ ratio: 1 })
  // Closes the popup only if this point is outside, so even sixty lines must leave a strip free at
  // the top.
  await phone.tapAt(180, 20)
  await expect(popup).toHaveCount(0)
})

test('toasts have light text on a dark background, whatever was opened before', async ({
  phone,
}) => {
  await phone.open('/pages/signin/login')
  await phone.tap('登录')
  const text = phone.page.locator('.van-toast', { hasText: '请同意用户协议和隐私条款' })
  const colors = await text.evaluate((shown) => {
    const { color, backgroundColor } = getComputedStyle(shown)
    return [color, backgroundColor]
  })
  // The pattern ends after the blue value, so any opacity below 1 passes.
  expect(colors).toEqual(['rgb(255, 255, 255)', expect.stringMatching(/^rgba\(38, 38, 43/)])
})

test('a toast shows all letters of a long word', async ({ phone }) => {
  await phone.openPiece('popup')
  await phone.tap('提示')
  const toast = phone.page.locator('.van-toast')
  const isInside = await toast.evaluate((box) => {
    const [outer, text] = [box, box.lastElementChild!].map((part) => part.getBoundingClientRect())
    return text!.left >= outer!.left && text!.right <= outer!.right
  })
  expect(isInside).toBe(true)
})

test('going back closes the topmost layer first, and then the page', async ({ phone }) => {
  const { page } = phone
  await phone.openPiece('popup')
  const popup = phone.front.getByRole('dialog')
  await phone.tap('中间')
  await phone.tap('换一个')
  await expect(popup).toHaveAccessibleName('底部')
  await page.goBack()
  await expect(popup).toHaveCount(0)

  await phone.tap('必须回答')
  await expect(popup).toBeVisible()
  // This popup absorbs the step back: both it and the page stay.
  await page.goBack()
  await expect(popup).toBeVisible()
  await phone.tap('知道了')

  for (const [show, open, sheet] of [
    ['formFields', '生日', page.getByRole('dialog', { name: '生日' })],
    ['formFields', '2025-11-23 ~ 2025-12-23', page.locator('.van-calendar')],
    ['filterMenu', '城市', phone.front.getByText('哈尔滨')],
    ['texts', 'img', page.locator('.van-image-preview')],
  ] as const) {
    // The `popup` piece must remain in the history below this page, because the second step back
    // ends there and the next round starts from it.
    await phone.follow(`/pieces/index?show=${show}`)
    await expect(phone.front.getByRole('region', { name: show })).toBeVisible()
    // The picture has no text to tap, so `img` is only a marker for this case.
    if (open === 'img') await phone.front.locator('.rich img').first().tap()
    else await phone.tap(open)
    await expect(sheet).toBeVisible()
    await page.goBack()
    await expect(sheet).toBeHidden()
    await expect(phone.front.getByRole('region', { name: show })).toBeVisible()
    await page.goBack()
    await expect(phone.front.getByRole('region', { name: 'popup' })).toBeVisible()
  }
})
