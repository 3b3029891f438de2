import { readFile, stat } from 'node:fs/promises'
import type { Route } from '@playwright/test'
import sharp from 'sharp'
import { expect, test } from './phone'

test('the first visit shows an advert, then the guide, then the five tabs', async ({
  phone,
  service,
}) => {
  const { page } = phone
  await page.clock.install()
  // Time advances only when the test says so.
  await page.clock.pauseAt(Date.now() + 60_000)
  await page.goto(service.url)
  // The advert, and the logo below it.
  await expect(phone.front.locator('img').locator('visible=true')).toHaveCount(2)
  await page.clock.runFor(6900)
  await expect(phone.front.getByText('跳过')).toBeVisible()
  await page.clock.runFor(100)
  await expect(phone.front.getByText('加入他的社区')).toBeVisible()

  await page.clock.resume()
  for (const title of ['一起应援', '经费看得见', '集市与商城', '攒下 Kiv币']) {
    await phone.swipe([330, 400], [40, 400])
    await expect(phone.front.getByText(title)).toBeInViewport({ ratio: 1 })
  }
  await phone.tap('进入APP')
  await phone.isOn('pages/index/index')
  await expect(page.getByRole('navigation').getByRole('button')).toHaveText([
    '首页',
    '应援',
    '经费',
    '集市',
    '我的',
  ])

  await page.goto('about:blank')
  await page.goto(service.url)
  await phone.tap('跳过')
  await phone.isOn('pages/index/index')
})

test("the app's own picture stays if the launch advert can't be loaded", async ({
  phone,
  service,
}) => {
  const { page } = phone
  await page.clock.install()
  await page.clock.pauseAt(Date.now() + 60_000)
  await page.route(/750x1/, (route) => route.abort())
  const lost = page.waitForEvent('requestfailed')
  await page.goto(service.url)
  await lost
  await page.clock.runFor(6000)
  await phone.settles()
  const pictures = phone.front.locator('img').locator('visible=true')
  await expect(pictures).toHaveCount(1)
  await expect(pictures).toHaveAttribute('src', /start\.jpg/)
  await page.clock.runFor(1500)
  await expect(phone.front.getByText('加入他的社区')).toBeVisible()
})

test('an unavailable service is reported once, and the app works again when it is back', async ({
  phone,
  service,
}) => {
  await phone.open()
  await phone.sees('粉丝俱乐部')
  // The error page is preloaded while the phone is idle.
  await phone.page.waitForLoadState('networkidle')
  await service.stop()
  await phone.page.evaluate(() => {
    const shown = new Event('visibilitychange')
    localStorage.setItem('_TOKEN_', '"a token"')
    document.dispatchEvent(shown)
    document.dispatchEvent(shown)
  })
  await phone.sees('人太多啦！服务负荷超载，请稍后再试哦！')
  await expect(phone.page.locator('[data-page="pages/request-failed"]')).toHaveCount(1)

  await service.start()
  await phone.tap('点击重试')
  await phone.isOn('pages/index/index')
  await expect(phone.front.getByRole('region', { name: '活动' })).toBeVisible()
})

test('an app that starts without the service loads everything once it is back', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  const comeBack = await phone.loseService()
  await phone.page.goto(`${service.url}/#/pages/mine/index`)
  await phone.sees('人太多啦！服务负荷超载，请稍后再试哦！')
  comeBack()
  await phone.tap('点击重试')
  await phone.isOn('pages/mine/index')
  await phone.sees('2,486')
  await expect(phone.front.getByRole('main')).toContainText('林夏')
  await expect(phone.front.getByLabel(/^消息,\d+条未读$/)).toBeVisible()
  await phone.page.getByRole('navigation').getByText('首页').tap()
  await phone.sees('粉丝俱乐部')
})

test('a shared page that opens without the service is complete once it is back', async ({
  phone,
  service,
}) => {
  const comeBack = await phone.loseService()
  await phone.page.goto(`${service.url}/#/pages/star/index`)
  await phone.sees('人太多啦！服务负荷超载，请稍后再试哦！')
  comeBack()
  await phone.tap('点击重试')
  await phone.isOn('pages/star/index')
  await phone.sees('#巡演现场#')
})

test('an app that starts while the service is busy has its configuration on the next page', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  const recover = await service.refuse()
  await phone.open()
  await phone.settles()
  await recover()
  await phone.follow('/pages/mine/setAddress')
  await phone.isOn('pages/mine/setAddress')
  await phone.tap('所在地区')
  await expect(phone.front.getByRole('dialog').getByText('江苏')).toBeVisible()
})

test('a user who leaves the error page with the back button gets the configuration, too', async ({
  phone,
}) => {
  await phone.signIn()
  const comeBack = await phone.loseService('**/config')
  await phone.open('/pages/mine/setAddress')
  await phone.sees('人太多啦！服务负荷超载，请稍后再试哦！')
  comeBack()
  await phone.goBack()
  await phone.isOn('pages/mine/setAddress')
  await phone.tap('所在地区')
  await expect(phone.front.getByRole('dialog').getByText('江苏')).toBeVisible()
})

test('a page that the user has no permission for closes, and no other page does', async ({
  phone,
}) => {
  await phone.signIn()
  let answer = () => {}
  const late = new Promise<void>((done) => (answer = done))
  await phone.page.route('**/user/basicv2', async (route) => {
    await late
    await route.continue()
  })
  await phone.open('/pages/helpcenter/index')
  for (const path of ['pages/mine/station/index', 'pages/market/list']) {
    await phone.follow(`/${path}`)
    await phone.isOn(path)
  }

  // Only now does the app know the user's permissions.
  const known = phone.page.waitForResponse('**/user/basicv2')
  answer()
  await (await known).finished()
  await phone.tap('应援棒 第二代')
  await phone.isOn('pages/market/detail')
  await phone.goBack()
  await phone.isOn('pages/market/list')
  await phone.goBack()
  await phone.sees('您非粉丝站')
  await phone.isOn('pages/helpcenter/index')
})

test('a half-filled form survives a temporary failure of the service', async ({ phone }) => {
  await phone.signIn('13800000003')
  const hasStarted = phone.page.waitForResponse('**/tools/bootStrap')
  await phone.open('/pages/idols/apply_task')
  await phone.fill({ 标题: '打卡春熙路' })
  await hasStarted
  const comeBack = await phone.loseService()
  // A failed background request must not open the error page.
  await phone.returnToApp()
  await phone.page.waitForTimeout(1000)
  await phone.isOn('pages/idols/apply_task')
  await phone.follow('/pages/idols/explain')
  await phone.sees('人太多啦！服务负荷超载，请稍后再试哦！')

  comeBack()
  await phone.tap('点击重试')
  await phone.isOn('pages/idols/explain')
  await phone.goBack()
  await phone.isOn('pages/idols/apply_task')
  await expect(phone.front.getByLabel('标题', { exact: true })).toHaveValue('打卡春熙路')
})

test('a user of an outdated browser is asked to update it', async ({ phone, service }) => {
  await phone.page.addInitScript('delete String.prototype.isWellFormed')
  await phone.page.goto(service.url)
  await phone.sees('系统或浏览器版本过低，请更新后再打开')
})

test('a phone that darkens light web pages leaves the app as it is', async ({ phone }) => {
  const { page } = phone
  await page.emulateMedia({ colorScheme: 'dark' })
  const screen = await page.context().newCDPSession(page)
  await screen.send('Emulation.setAutoDarkModeOverride', { enabled: true })
  await phone.open('/pages/signin/login')
  await phone.sees('忘记密码')
  const { channels } = await sharp(await page.screenshot()).stats()
  expect(channels[0]!.mean).toBeGreaterThan(200)
})

test('high contrast shows which option is selected', async ({ phone }) => {
  await phone.signIn()
  await phone.page.emulateMedia({ forcedColors: 'active' })
  await phone.open('/pages/mine/refund?id=1&optype=1')
  const mark = phone.front.locator('.van-radio__icon').first()
  const before = await mark.screenshot()
  await phone.tap('不想要了')
  expect((await mark.screenshot()).equals(before)).toBe(false)
})

test('a file that does not load at startup can be requested again', async ({ phone, service }) => {
  for (const file of ['index-*.js', 'vendor-*.js', 'index-*.css']) {
    await phone.interceptNext(`**/assets/${file}`, (route) => route.abort())
    await phone.page.goto(`${service.url}/#/pages/mall/detail?id=1`)
    await phone.page.getByRole('button', { name: '重试' }).tap()
    await phone.isOn('pages/mall/detail')
    await phone.page.goto('about:blank')
  }
  // If a browser cached the 404, it would never request the file again.
  const missing = await phone.page.request.get(`${service.url}/assets/missing.js`)
  expect(missing.headers()).not.toHaveProperty('cache-control')
})

test('the app starts although files that a browser or network has added are blocked', async ({
  phone,
  service,
}) => {
  const added =
    '<script src="https://added.test/assets/count.js"></script>' +
    '<link rel="stylesheet" href="/added/style.css">'
  await phone.page.route(`${service.url}/`, async (route) => {
    const response = await route.fetch()
    const body = (await response.text()).replace('</head>', `${added}$&`)
    await route.fulfill({ response, body })
  })
  await phone.page.route(/added/, (route) => route.abort())
  await phone.page.goto(`${service.url}/#/pages/mall/detail?id=1`)
  await phone.isOn('pages/mall/detail')
})

test('a carousel stops under another page, and for users who prefer reduced motion', async ({
  phone,
}) => {
  await phone.page.emulateMedia({ reducedMotion: 'no-preference' })
  await phone.page.clock.install()
  await phone.open()
  const home = phone.page.locator('[data-page="pages/index/index"]')
  const place = () => home.locator('.van-swipe__track').first().getAttribute('style')
  await expect(home.locator('.van-swipe__track').first()).toBeVisible()
  const turns = async () => {
    const before = await place()
    await phone.page.clock.runFor(5000)
    return (await place()) !== before
  }
  expect(await turns()).toBe(true)
  await phone.follow('/pages/mine/loger')
  await phone.isOn('pages/mine/loger')
  expect(await turns()).toBe(false)
  await phone.goBack()
  await phone.isOn('pages/index/index')
  expect(await turns()).toBe(true)
  await phone.page.emulateMedia({ reducedMotion: 'reduce' })
  await phone.open()
  expect(await turns()).toBe(false)
})

test('a shared link opens its page even if another app has changed the #', async ({
  phone,
  service,
}) => {
  for (const link of [
    '%23/pages/idols/detail?id=7',
    '%23%2Fpages%2Fidols%2Fdetail%3Fid%3D7',
    '/pages/idols/detail?id=7',
  ]) {
    await phone.page.goto(`${service.url}/${link}`)
    await phone.isOn('pages/idols/detail')
    await expect(phone.page).toHaveURL(/\?id=7$/)
  }
})

test('a link to the app on the clipboard opens its page once', async ({
  phone,
  service,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await phone.open()
  const comeBack = async (text: string) => {
    await phone.page.evaluate((copied) => navigator.clipboard.writeText(copied), text)
    await phone.returnToApp()
  }
  const clipboard = () => phone.page.evaluate(() => navigator.clipboard.readText())

  for (const foreign of [
    '%E0%A4%A',
    '/pages/no/such',
    'https://evil.example/#/pages/mine/wallet',
  ]) {
    await comeBack(foreign)
    await expect.poll(clipboard).toBe(foreign)
    await phone.isOn('pages/index/index')
  }
  await comeBack(`${service.url}/#/pages/idols/coopen?id=1`)
  await phone.isOn('pages/idols/coopen')
  expect(await clipboard()).toBe('')

  // The app must not open links that were copied in the app itself.
  await phone.follow('/pages/idols/detail?id=1')
  await phone.isOn('pages/idols/detail')
  await phone.tap('分享')
  await phone.tap('复制链接')
  await phone.sees('复制成功')
  await phone.tap('取消')
  await phone.returnToApp()
  await phone.settles()
  expect(await clipboard()).toContain('pages/idols/detail')
  await phone.goBack()
  await phone.isOn('pages/idols/coopen')
  // Phones may end an app in the background, so this must also hold after a restart.
  await phone.reload()
  await phone.isOn('pages/idols/coopen')
  await phone.settles()
  expect(await clipboard()).toContain('pages/idols/detail')
})

test('a user who ignores the question about the clipboard is asked only once', async ({
  phone,
  service,
}) => {
  await phone.page.addInitScript(() => {
    navigator.permissions.query = async () => ({ state: 'prompt' }) as PermissionStatus
    navigator.clipboard.readText = () =>
      new Promise((answer) => {
        addEventListener('allowed', ({ detail }: CustomEventInit<string>) => answer(detail!))
      })
  })
  await phone.open()
  await phone.page.getByRole('navigation').getByText('集市').tap()
  await phone.isOn('pages/mall/index')
  for (const _ of [1, 2, 3]) {
    await phone.returnToApp()
    await phone.settles()
  }
  const link = `${service.url}/#/pages/idols/detail?id=1`
  await phone.page.evaluate((detail) => dispatchEvent(new CustomEvent('allowed', { detail })), link)
  await phone.isOn('pages/idols/detail')
  await phone.goBack()
  await phone.isOn('pages/mall/index')
})

test('going back shows each page as the user has left it', async ({ phone }) => {
  await phone.page.setViewportSize({ width: 375, height: 560 })
  await phone.open()
  await phone.sees('粉丝俱乐部')
  await phone.tap('专辑榜')
  await phone.isOn('pages/star/album/index')
  const box = phone.page.locator('[data-page="pages/index/index"] .box')
  const place = await box.evaluate((element) => element.scrollTop)
  expect(place).toBeGreaterThan(0)

  await phone.follow('/pages/market/list?s=a%26b')
  await phone.isOn('pages/market/list')
  await phone.goBack()
  await phone.isOn('pages/star/album/index')
  await phone.goBack()
  await phone.isOn('pages/index/index')
  expect(await box.evaluate((element) => element.scrollTop)).toBe(place)
})

test('one step back closes a web page in the app, however many of its links were followed', async ({
  phone,
}) => {
  const { page } = phone
  await page.route('http://fans.example/**', (route) =>
    route.fulfill({ contentType: 'text/html; charset=utf-8', body: '<a href="/next">下一页</a>' }),
  )
  await phone.open()
  await phone.follow('/pages/market/index')
  await phone.isOn('pages/market/index')
  await phone.follow('/pages/market/list')
  await phone.isOn('pages/market/list')
  const link = encodeURIComponent('http://fans.example/')
  await phone.follow(`/pages/webview/webview?link=${link}`)
  const next = page.frameLocator('iframe').getByText('下一页')
  for (const count of [1, 2]) {
    await next.tap()
    await expect.poll(() => page.frames()[1]?.url()).toContain('next')
    if (count === 1) await expect(next).toBeVisible()
  }
  await phone.front.getByRole('button', { name: '返回' }).tap()
  await phone.isOn('pages/market/list')
  await expect.poll(() => page.evaluate(() => location.hash)).toBe('#/pages/market/list')
  await page.goBack()
  await phone.isOn('pages/market/index')
})

test('the cache survives a reload, but not an update of the app', async ({ phone }) => {
  const asked: string[] = []
  phone.page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  /** Restarts the app, and returns how often it requests the home page's data. */
  const start = async () => {
    asked.length = 0
    await phone.reload()
    await phone.sees('粉丝俱乐部')
    return asked.filter((path) => path === '/indexv2/configv4').length
  }

  await phone.open()
  await phone.sees('粉丝俱乐部')
  // Cached responses don't wait for the engine of the database.
  await phone.page.context().route('**/*.wasm', (route) => route.abort())
  expect(await start()).toBe(0)
  await phone.page.addInitScript(() => {
    localStorage.setItem('APPDBINITv2', '"v3.7.1"')
    const copies = localStorage.getItem('_CACHED_')!
    localStorage.setItem('_CACHED_', copies.replace(/"ver":"[^"]+"/g, '"ver":"v3.7.1"'))
  })
  expect(await start()).toBe(1)
})

test('the database has the content of the home tab if the storage and the service don’t', async ({
  phone,
}) => {
  let isDown = false
  const answer = (route: Route) => (isDown ? route.abort() : route.continue())
  await phone.page.route('**/indexv2/configv4', answer)
  await phone.page.addInitScript(() => {
    if (location.protocol === 'http:') localStorage.removeItem('_CACHED_')
  })
  /** Restarts the app, and waits for the content of the home tab. */
  const start = async () => {
    await phone.page.goto('about:blank')
    await phone.open()
    await expect(phone.front.getByText('粉丝俱乐部')).toBeVisible({ timeout: 15_000 })
  }
  let pause = 500
  await expect(async () => {
    isDown = false
    await start()
    // The database opens only after the content has appeared.
    await phone.page.waitForFunction(() => localStorage.getItem('APPDBINITv2'))
    // Closing the app interrupts the database, so each restart comes later.
    await phone.page.waitForTimeout((pause *= 2))
    isDown = true
    await start()
  }).toPass()
})

test('a notification opens its link when it is tapped, even over a picture', async ({
  phone,
  service,
}) => {
  const listening = phone.page.waitForResponse('**/phone/events*')
  await phone.open('/pages/resource/detail?id=1')
  await listening
  await phone.front.getByRole('button', { name: '查看图片 1' }).tap()
  const picture = phone.page.getByRole('dialog', { name: '图片预览' })
  await expect(picture).toBeVisible()
  await service.operate('push', '发送', { title: '开票了', link: '/pages/idols/coopen' })
  await phone.page.getByRole('dialog', { name: '开票了' }).getByText('完成').tap()
  await phone.isOn('pages/idols/coopen')
  await expect(picture).toHaveCount(0)
})

test('a floating button moves aside when the user scrolls down, and returns when they scroll up', async ({
  phone,
}) => {
  await phone.open('/pages/market/list')
  await phone.sees('角落小熊挂件')
  const button = phone.front.getByLabel('发布宝贝')
  const inSight = async () => phone.page.viewportSize()!.width - (await button.boundingBox())!.x
  const whole = await inSight()
  await phone.page.mouse.move(150, 500)
  await phone.page.mouse.wheel(0, 600)
  await expect.poll(inSight).toBeLessThan(26)
  await phone.page.mouse.wheel(0, -100)
  await expect.poll(inSight).toBe(whole)
  await phone.page.mouse.wheel(0, 200)
  await expect.poll(inSight).toBeLessThan(26)
  // Another filter starts the list at its top.
  for (const choice of ['类型', '手幅', '确定']) await phone.tap(choice)
  await expect.poll(inSight).toBe(whole)
})

test('a shared link loads little more than its own page', async () => {
  const html = await readFile('dist/index.html', 'utf8')
  const size = async (file: string) => (await stat(`dist/${file}.br`)).size
  const sum = async (files: string[]) =>
    (await Promise.all(files.map(size))).reduce((one, other) => one + other, 0)
  const first = [...html.matchAll(/(?:src|href)="\/(assets\/.+?)"/g)].map(([, file]) => file!)
  const linked = JSON.parse(/\{"pages.+?\}/.exec(html)![0]) as Record<string, string[]>
  expect(Object.keys(linked)).toContain('pages/idols/detail')
  for (const [page, files] of Object.entries(linked)) {
    expect(await sum([...first, ...files]), page).toBeLessThan(160 * 1024)
  }
})

test('the browser does not style a page again when an element appears beside it', async ({
  browser,
  phone,
  service,
}) => {
  // This page loads the styles of all shared components.
  await phone.page.goto(`${service.url}/pieces/`)
  await phone.sees('生日应援季')
  await phone.settles()
  await browser.startTracing(phone.page, { categories: ['devtools.timeline'] })
  const all = await phone.front.evaluate((page) => {
    page.before(document.createElement('div'))
    page.getBoundingClientRect()
    return page.querySelectorAll('*').length
  })
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as {
    traceEvents: { args: { elementCount?: number } }[]
  }
  const styled = Math.max(...traceEvents.map(({ args }) => args.elementCount ?? 0))
  expect(styled).toBeGreaterThan(0)
  expect(styled).toBeLessThan(all / 4)
})
