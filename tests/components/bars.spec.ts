import { expect, test, type Phone, type Service } from '../phone'

test('the star chosen in the switcher stays the current one after a restart', async ({ phone }) => {
  await phone.signIn()
  await phone.openPiece('stars')
  const stars = phone.front.getByRole('dialog', { name: '切换明星' }).getByRole('button')
  const current = stars.and(phone.page.locator('[aria-current=true]'))
  await phone.tap('林夏')
  await expect(current).toHaveText('林夏')
  await stars.filter({ hasText: '沈星禾' }).tap()
  await phone.sees('已重新加载 1 次')

  await phone.reload()
  await phone.tap('沈星禾')
  await expect(current).toHaveText('沈星禾')
})

test('search words and names that look like HTML are shown as plain text', async ({ phone }) => {
  const typed = '<img src=x onerror=alert(1)>'
  phone.page.on('dialog', () => expect(typed, 'a text must not run').toBe(''))
  await phone.openPiece('bars')
  const search = phone.front.getByPlaceholder('搜索资源')
  await search.fill(typed)
  await search.press('Enter')
  await expect(phone.front.getByRole('heading', { name: typed })).toBeVisible()

  await phone.openPiece('people')
  await phone.tap('月亮背面的人')
  await phone.tap(typed)
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  await phone.sees(typed)
})

test.describe('a new version', () => {
  const publish = (service: Service, item: object) =>
    service.operate('versions', '发布', { version: 380, vercode: '3.8.0', ...item })
  const popup = (phone: Phone) => phone.front.getByRole('dialog', { name: '发现新版本' })

  /** Starts the app on the home page, and returns to it once the version information is loaded. */
  async function comeHome(phone: Phone) {
    await phone.page.goto('about:blank')
    const told = phone.page.waitForResponse('**/tools/bootStrap')
    await phone.open()
    await told
    await phone.page.waitForLoadState('networkidle')
    await phone.returnToApp()
  }

  test('is offered until the user closes it', async ({ phone, service }) => {
    await publish(service, { memo: '<b>更快</b>' })
    await comeHome(phone)
    await expect(popup(phone)).toContainText('<b>更快</b>')
    await popup(phone).getByRole('button', { name: '关闭' }).tap()
    await expect(popup(phone)).toHaveCount(0)
    await comeHome(phone)
    await expect(popup(phone)).toHaveCount(0)

    await publish(service, { vercode: '3.9.0' })
    await comeHome(phone)
    await expect(popup(phone)).toContainText('3.9.0')
    await phone.goBack()
    await expect(popup(phone)).toHaveCount(0)
  })

  test('cannot be closed if it is forced, and installs only from a safe address', async ({
    phone,
    service,
  }) => {
    await publish(service, { isupdate: 1, url: 'http://evil.example/zelvo.apk' })
    await comeHome(phone)
    await expect(popup(phone).getByRole('button')).toHaveText(['立即升级'])
    await phone.tapAt(180, 30)
    await phone.page.keyboard.press('Escape')
    await phone.goBack()
    await phone.tap('立即升级')
    await phone.sees('下载升级包失败...')

    await publish(service, { isupdate: 1 })
    await comeHome(phone)
    await phone.tap('立即升级')
    await expect(phone.page.getByRole('dialog', { name: '安装应用' })).toBeVisible()
  })

  test('is not offered below something that covers the home tab', async ({ phone, service }) => {
    await publish(service, {})
    const answer = await phone.holdAnswer('**/tools/bootStrap')
    const listening = phone.page.waitForResponse('**/phone/events*')
    await phone.open()
    await listening
    await service.operate('push', '发送', { title: '开票了' })
    const notice = phone.page.getByRole('dialog', { name: '开票了' })
    await expect(notice).toBeVisible()
    answer()
    await phone.settles()
    await phone.returnToApp()
    await phone.settles()
    await phone.goBack()
    await expect(notice).toHaveCount(0)
    await phone.returnToApp()
    await expect(popup(phone)).toBeVisible()
  })

  test('is not offered unless it is newer, even if it is forced', async ({ phone, service }) => {
    await publish(service, { version: 372, isupdate: 1 })
    await comeHome(phone)
    await expect(popup(phone)).toHaveCount(0)
  })
})

test('a picture is requested once and then cached, but an invalid response is not cached', async ({
  phone,
}) => {
  const address = '**/sunflower/600x400.svg'
  let asked = 0
  phone.page.on('request', (request) => (asked += Number(request.url().includes('sunflower'))))
  const picture = phone.front.getByAltText('向日葵').first()
  const isShown = () =>
    expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(600)

  // A Wi-Fi login page answers every request with its own HTML.
  const restore = await phone.intercept(address, (route) =>
    route.fulfill({ body: '<html>', status: 200 }),
  )
  await phone.openPiece('pictures')
  await expect(picture).toHaveAttribute('src', /error\.png/)

  restore()
  await phone.reload()
  await isShown()
  // Pictures further down are still loading.
  await phone.page.waitForLoadState('networkidle')
  asked = 0
  await phone.reload()
  await isShown()
  expect(asked).toBe(0)
})

test('the offline notice closes when the connection returns, and other popups stay open', async ({
  phone,
  context,
}) => {
  await phone.signIn()
  await phone.openPiece('nothing')
  const notice = phone.front.getByRole('dialog', { name: '断网提示' })
  await phone.page.waitForLoadState('networkidle')
  await phone.tap('断网提示')
  await context.setOffline(true)
  await notice.getByText('点击重连').tap()
  await phone.sees('当前网络连接不可用,请开启网络...')
  await context.setOffline(false)
  await expect(notice).toHaveCount(0)
  await expect(phone.front.getByRole('dialog', { name: '别的弹窗' })).toBeVisible()
})

test('a user who chooses to speak under their own name keeps this choice after a restart', async ({
  phone,
}) => {
  await phone.openPiece('people')
  await phone.tap('本人说')
  await phone.sees('请先登录账号!!!')
  await phone.signIn()
  await phone.openPiece('people')
  await phone.reload()
  await phone.tap('本人说')
  await phone.reload()
  await expect(phone.front.getByRole('radio', { checked: true })).toHaveText('本人说')
})

test('the page header leads back, or to the home tab if no other page is open', async ({
  phone,
}) => {
  await phone.open('/pages/idols/coopen')
  await phone.front.getByLabel('首页').tap()
  await phone.isOn('pages/index/index')
  await phone.tap('帮助中心')
  await phone.isOn('pages/helpcenter/index')
  await phone.front.getByLabel('返回').tap()
  await phone.isOn('pages/index/index')
  await phone.page.getByRole('navigation').getByText('我的').tap()
  await expect(phone.front.getByRole('heading', { name: '我的' }).first()).toBeVisible()
  await expect(phone.front.getByLabel('首页')).toHaveCount(0)
})

test('an avatar opens the page of its fan, and one without a link leaves the tap to its row', async ({
  phone,
}) => {
  await phone.openPiece('people')
  const faces = phone.front.locator('.avatar')
  await faces.nth(1).tap()
  await phone.sees('该用户为匿名用户')
  await faces.nth(2).tap()
  await phone.sees('这一行')
  await faces.nth(3).tap()
  await phone.sees('头像')
  await faces.nth(0).tap()
  await phone.isOn('pages/star/fans/home')
})

test('a floating cart shows its number of items, and opens after a sign-in', async ({ phone }) => {
  await phone.openPiece('floating')
  await phone.page.evaluate(() => localStorage.setItem('dzMKShopping', '[1,2,3]'))
  await phone.reload()
  const [market, resource] = [0, 1].map((n) => phone.front.getByLabel('购物车').nth(n))
  await expect(market!).toHaveText('3')
  await market!.tap()
  await phone.sees('请先登录账号!!!')
  await phone.isOn('pages/signin/login')
  await phone.goBack()
  await expect(resource!).toHaveText('')
  await resource!.tap()
  await phone.isOn('pages/signin/login')
})

test('a swipe below a short list changes the pane, and a swipe up on a draw machine scrolls the page', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/mine/attention')
  await phone.sees('取消关注')
  await phone.swipe([320, 700], [60, 700])
  await phone.sees('取消订阅')

  await phone.open('/pages/index/plaza/index')
  const machine = phone.front.getByRole('list').filter({ hasText: '谢谢参与' })
  const { y } = (await machine.boundingBox())!
  await phone.swipe([180, y + 60], [180, y - 60])
  await expect.poll(async () => (await machine.boundingBox())!.y).toBeLessThan(y)
})
