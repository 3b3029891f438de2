/*
 * Checks parts that many pages share: kept pictures, the notice of a lost connection, and the bar
 * at the top. The first two tests use single pieces opened with `openPiece`, and the last one
 * moves through real pages.
 */
import { expect, test } from './phone'

test('a picture is fetched once, and what is no picture is not kept', async ({ phone }) => {
  const address = '**/sunflower/600x400.svg'
  let asked = 0
  phone.page.on('request', (request) => (asked += Number(request.url().includes('sunflower'))))
  const picture = phone.front.getByAltText('向日葵').first()
  // An `img` that failed to load or shows the error picture doesn't have this width, so 600 proves
  // that the real picture was decoded.
  const isShown = () =>
    expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(600)

  // A network that wants a sign-in first answers everything with its own page.
  await phone.page.route(address, (route) => route.fulfill({ body: '<html>', status: 200 }))
  await phone.openPiece('pictures')
  await expect(picture).toHaveAttribute('src', /error\.png/)

  await phone.page.unroute(address)
  await phone.page.reload()
  await isShown()
  // Reset only after the picture is shown, so that the request that fetched it isn't counted.
  asked = 0
  await phone.page.reload()
  await isShown()
  expect(asked).toBe(0)
})

test('a new connection closes the notice of the lost one, and no other popup', async ({
  phone,
  context,
}) => {
  await phone.signIn()
  await phone.openPiece('nothing')
  const notice = phone.front.getByRole('dialog', { name: '断网提示' })
  // Loading has to finish before the connection is cut, or requests of the page itself would fail
  // too.
  await phone.page.waitForLoadState('networkidle')
  await phone.tap('断网提示')
  await context.setOffline(true)
  // Still offline, so the attempt only brings up a message.
  await notice.getByText('点击重连').tap()
  await phone.sees('当前网络连接不可用,请开启网络...')
  await context.setOffline(false)
  await expect(notice).toHaveCount(0)
  await expect(phone.front.getByRole('dialog', { name: '别的弹窗' })).toBeVisible()
})

test('the bar of a page leads back, and home from the only page', async ({ phone }) => {
  // Opened directly, the page has no page before it, so its bar offers the home button instead of
  // the back button.
  await phone.open('/pages/idols/coopen')
  await phone.front.getByLabel('首页').tap()
  await phone.isOn('pages/index/index')
  await phone.tap('应援账单')
  await phone.isOn('pages/idols/bill/index')
  await phone.front.getByLabel('返回').tap()
  await phone.isOn('pages/index/index')
  await phone.page.getByRole('navigation').getByText('我的').tap()
  await expect(phone.front.getByRole('heading', { name: '我的' }).first()).toBeVisible()
  await expect(phone.front.getByLabel('首页')).toHaveCount(0)
})
