import type { Locator, Page } from '@playwright/test'
import { expect, test } from '../phone'

/** Counts the requests to a path. */
function callsOf(page: Page, path: string) {
  let calls = 0
  page.on('request', (request) => {
    if (new URL(request.url()).pathname === path) calls++
  })
  return () => calls
}

test('a list shows whether it has failed or is empty, and reloads when it is pulled down', async ({
  phone,
}) => {
  const calls = callsOf(phone.page, '/pieces/rows')
  await phone.openPiece('refreshList')
  await phone.sees('¥49')
  await phone.interceptNext('**/pieces/rows', (route) => route.fulfill())
  await phone.swipe([180, 250], [180, 500])
  const stale = phone.front.getByText('没有刷新成功，已加载的内容还在')
  await expect(stale).toBeVisible()
  await phone.tap('加载失败，点此重试')
  await expect(stale).toHaveCount(0)

  await phone.tap('出错')
  await phone.tap('重试')
  await phone.sees('网络不太稳定')

  await phone.tap('5 行')
  await phone.tap('出错')
  await phone.sees('没有更多了')
  const before = calls()
  await phone.swipe([180, 250], [180, 500])
  await expect.poll(calls).toBe(before + 1)
  await phone.settles()
  const restore = await phone.intercept('**/pieces/rows', (route) => route.fulfill())
  await phone.swipe([180, 250], [180, 500])
  await expect(stale).toBeVisible()
  await phone.sees('¥53')
  restore()

  await phone.tap('0 行')
  await phone.sees('暂无数据')
  await phone.page.route('**/pieces/rows', (route) => route.fulfill())
  await phone.swipe([180, 250], [180, 500])
  await phone.sees('网络不太稳定')
})

test('a list keeps its rows and says why if the service refuses to reload them', async ({
  phone,
  service,
}) => {
  await phone.openPiece('refreshList')
  await phone.sees('¥49')
  const recover = await service.refuse('/pieces/rows')
  await phone.swipe([180, 250], [180, 500])
  const reasons = phone.front.getByText('服务器忙,请稍后再试.')
  await expect(reasons).toHaveCount(2)
  await phone.sees('¥49')
  await recover()
  await reasons.last().tap()
  await expect(reasons).toHaveCount(0)
})

test('a pull to refresh also works if the rows arrive during the gesture', async ({ phone }) => {
  const answer = await phone.holdAnswer('**/pieces/rows')
  const calls = callsOf(phone.page, '/pieces/rows')
  await phone.openPiece('refreshList')
  await expect(phone.front.getByRole('status', { name: '加载中' })).toBeVisible()
  await phone.swipe([180, 250], [180, 500], async () => {
    await phone.sees('释放即可刷新')
    answer()
    await phone.sees('¥49')
  })
  await expect.poll(calls).toBe(2)
  await expect(phone.front.getByText('释放即可刷新')).toHaveCount(0)
})

test('a second finger ends the pull of a list or page', async ({ phone }) => {
  async function pullWithTwoFingers(part: Locator) {
    const top = async () => (await part.boundingBox())!.y
    const start = await top()
    await phone.swipe([180, 250], [180, 300], async () => {
      expect(await top()).toBeGreaterThan(start)
      await part.evaluate((target) => {
        const touches = [1, 2].map((identifier) => new Touch({ identifier, target }))
        target.dispatchEvent(new TouchEvent('touchstart', { touches, bubbles: true }))
      })
      await expect.poll(top).toBe(start)
    })
  }
  await phone.openPiece('refreshList')
  await pullWithTwoFingers(phone.front.getByRole('article').first())
  await phone.open('/pages/idols/detail?id=5')
  await phone.settles()
  await pullWithTwoFingers(phone.front.getByRole('heading', { level: 2 }).first())
})

test('a list still has its own rows after the same list was open on another page', async ({
  phone,
}) => {
  await phone.openPiece('refreshList')
  await phone.sees('¥53')
  const other = '/pieces/index?show=refreshList&total=1'
  await phone.follow(other)
  await expect(phone.front.getByRole('article')).toHaveCount(1)
  await phone.goBack()
  await expect(phone.front.getByRole('article')).toHaveCount(20)

  // The same, but the user goes back before the other page's rows have arrived.
  await phone.page.route('**/pieces/rows', async (route) => {
    await new Promise((done) => setTimeout(done, 1000))
    await route.fallback()
  })
  await phone.follow(other)
  await phone.page.waitForRequest('**/pieces/rows')
  await phone.goBack()
  await expect(phone.front.getByRole('article')).toHaveCount(20)
})

test('a waterfall list requests each page once and ends after 2,000 cards', async ({ phone }) => {
  const calls = callsOf(phone.page, '/pieces/rows')
  await phone.openPiece('waterfalls')
  const cards = phone.front.getByRole('article')
  await expect(cards).toHaveCount(20)
  await phone.front.locator('.room > div').evaluate(async (box) => {
    while (!box.textContent!.includes('没有更多了')) {
      box.scrollTop = box.scrollHeight
      await new Promise(requestAnimationFrame)
    }
  })
  await expect(cards).toHaveCount(2000)
  // The last page is full, so only one more request shows that there are no more rows.
  expect(calls()).toBe(101)
})

test('cards do not move when their pictures arrive', async ({ phone }) => {
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  await phone.page.route('**/art/**', (route) => arrived.then(() => route.continue()))
  await phone.openPiece('waterfalls')
  const cards = phone.front.getByRole('article')
  await expect(cards).toHaveCount(20)
  const places = () =>
    cards.evaluateAll((all) => all.map((card) => card.getBoundingClientRect().top))
  const before = await places()
  arrive()
  await expect
    .poll(() =>
      cards
        .first()
        .locator('img')
        .first()
        .evaluate((img: HTMLImageElement) => img.complete),
    )
    .toBe(true)
  expect(await places()).toEqual(before)
})

test('a slow picture hides the other cards only for a moment, and moves nothing when it arrives', async ({
  phone,
}) => {
  await phone.page.clock.install()
  const calls = callsOf(phone.page, '/resource/classic')
  const arrive = await phone.holdAnswer('**/art/**')
  const late = phone.page.waitForRequest('**/art/**')
  await phone.open('/pages/resource/classic')
  await expect(phone.front.getByRole('status', { name: '加载中' })).toBeVisible()
  await phone.settles()
  await phone.page.clock.fastForward(5000)
  const cards = phone.front.locator('.card')
  await expect(cards).toHaveCount(20)
  expect(calls()).toBe(1)
  const places = () =>
    cards.evaluateAll((all) => all.map((card) => card.getBoundingClientRect().top))
  const before = await places()
  arrive()
  await (await late).response()
  await phone.page.clock.runFor(1000)
  expect(await places()).toEqual(before)
})

for (const anchoring of ['auto', 'none']) {
  test(`what is below a late portrait picture stays in place (overflow-anchor: ${anchoring})`, async ({
    phone,
  }) => {
    const body = '<svg xmlns="http://www.w3.org/2000/svg" width="1" height="3" />'
    const portrait = { contentType: 'image/svg+xml', body }
    let arrive = () => {}
    const arrived = new Promise<void>((resolve) => (arrive = resolve))
    await phone.page.route('**/art/sunflower/640*', async (route) => {
      await arrived
      await route.fulfill(portrait)
    })
    await phone.page.route('**/art/bouquet/640*', (route) => route.fulfill(portrait))
    await phone.open('/pages/mall/detail?id=1')
    await phone.page.addStyleTag({ content: `* { overflow-anchor: ${anchoring} }` })
    const [late, next] = [0, 1].map((index) => phone.front.locator('.widthFix').nth(index))
    const height = async (picture = late!) => (await picture.boundingBox())!.height
    await next!.scrollIntoViewIfNeeded()
    await expect.poll(() => height(next)).toBeGreaterThan(900)
    await next!.evaluate((picture) => picture.scrollIntoView())
    const { y } = (await next!.boundingBox())!
    arrive()
    await expect.poll(() => height()).toBeGreaterThan(900)
    expect((await next!.boundingBox())!.y).toBeCloseTo(y, -1)
  })
}

test('floating messages pause while another page covers them', async ({ phone }) => {
  const { clock } = phone.page
  // Time advances only when the test says so.
  await clock.install({ time: 0 })
  await clock.pauseAt(Date.now())
  await phone.openPiece('barrage')
  const card = (number: number) => phone.page.getByText(`许愿卡${number}`)
  const comes = (number: number) =>
    expect(async () => {
      await clock.runFor(1000)
      expect(await card(number).count()).toBe(1)
    }).toPass()
  await comes(1)
  await phone.follow('/pages/idols/coopen')
  await phone.isOn('pages/idols/coopen')
  await clock.runFor(10_000)
  await expect(card(2)).toHaveCount(0)
  await clock.resume()
  await phone.goBack()
  await comes(2)
})

test('lists show text that looks like HTML as plain text', async ({ phone }) => {
  let ran = false
  phone.page.on('dialog', () => (ran = true))
  const typed = '<img src=x onerror=alert(1)>'
  for (const piece of ['refreshList', 'waterfalls', 'barrage', 'rows']) {
    await phone.openPiece(piece)
    if (piece === 'waterfalls') await phone.tap('详情')
    await expect(phone.front.getByText(typed).first()).toBeAttached()
  }
  expect(ran).toBe(false)
})

test('the preview of a chat room shows new messages as they arrive', async ({ phone, service }) => {
  await phone.signIn()
  await phone.page.clock.install()
  await phone.openPiece('service')
  const room = phone.front.locator('section.card', { hasText: '林夏' })
  await expect(room.getByText('明天几点集合？')).toBeInViewport()
  await phone.page.clock.runFor(3100)
  await expect(room.getByText(/^\s*12\d\s*$/)).toBeVisible()
  const say = (text: string) => service.operate('rooms', '发言', { starid: '1', text })
  await say('安可！[#鼓掌;]')
  await expect(room.getByText('安可！')).toBeInViewport()
  await expect(room.getByAltText('鼓掌')).toBeVisible()

  // A teaser without a star doesn't receive the room's messages.
  await expect(phone.front.getByText('安可！')).toHaveCount(1)

  // A new message must not scroll a user away from older ones.
  const older = room.getByText('灯箱明天上线')
  await older.scrollIntoViewIfNeeded()
  const typed = '<b>还有一首</b>'
  await say(typed)
  await expect(room.getByText(typed)).toBeAttached()
  await expect(older).toBeInViewport()
})

test('a user contacts customer service in QQ, or copies its WeChat id', async ({
  phone,
  service,
}) => {
  await phone.openPiece('service')
  await phone.tap('复制微信号')
  await phone.sees('复制成功！')
  expect(await phone.readClipboard()).toBe('zelvo-kf01')

  await phone.tap('咨询QQ客服')
  const qq = phone.page.getByRole('dialog', { name: '打开 QQ' })
  await expect(qq).toContainText('uin=2850000002')
  await qq.getByText('完成').tap()
  await service.operate('offers', '切换', { id: 'apps/qq' })
  await phone.tap('咨询QQ客服')
  await phone.sees('本机没有安装QQ，无法启动')
})
