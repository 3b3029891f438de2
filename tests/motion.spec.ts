import type { Locator } from '@playwright/test'
import { expect, test, type Phone } from './phone'

/** Other journeys run with reduced motion. This one needs the animations that most users see. */
test.use({ reducedMotion: 'no-preference' })

// On a busy machine, the second tap comes late. Slower animations keep taps blocked for longer, too.
test.beforeEach(async ({ phone }) => {
  const browser = await phone.page.context().newCDPSession(phone.page)
  await browser.send('Animation.enable')
  await browser.send('Animation.setPlaybackRate', { playbackRate: 0.2 })
})

/** Taps a button or field twice in quick succession, and waits for any effect of the second tap. */
async function tapTwice({ page, front }: Phone, name: string) {
  const button = front
    .getByRole('button', { name, exact: true })
    .or(front.getByRole('textbox', { name }))
  // The button may still be sliding in.
  await button.tap({ trial: true })
  const { x, y, width, height } = (await button.boundingBox())!
  for (const delay of [150, 600]) {
    await page.touchscreen.tap(x + width / 2, y + height / 2)
    await page.waitForTimeout(delay)
  }
}

test('a double tap on a link opens only one page', async ({ phone }) => {
  await phone.open('/pages/skill/detail?idstr=poster-31c')
  await tapTwice(phone, '帮助')
  await phone.isOn('pages/helpcenter/index')
})

test('a double tap that closes a popup or page does not reach what is below it', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000003')
  const over = (await service.desk('projects')).find(({ text }) => text.includes('影厅包场'))!
  await phone.open('/pages/idols/index')
  for (const path of ['pages/idols/detail', 'pages/idols/withdraw']) {
    await phone.follow(`/${path}?id=${over.id}`)
    await phone.isOn(path)
  }
  await phone.front.getByPlaceholder('金额').fill('400')
  await phone.front.getByPlaceholder('请填写提现的资金用途').fill('影厅尾款')
  await phone.tap('提现速度')
  await tapTwice(phone, '取消')
  await phone.settles()
  await expect(phone.front.getByText('暂无提现记录')).toBeVisible()
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)

  await tapTwice(phone, '返回')
  await phone.isOn('pages/idols/detail')
})

test('a double tap that opens a popup or page neither taps inside it nor closes it', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/mine/wallet')
  await tapTwice(phone, '提现')
  await expect(phone.front.getByRole('dialog', { name: '钱包提现' })).toBeVisible()

  await phone.open('/pages/mine/userinfo')
  await tapTwice(phone, '生日')
  await expect(phone.page.getByRole('dialog', { name: '生日' })).toBeVisible()

  await phone.open('/pages/mine/index')
  await tapTwice(phone, '订单查询')
  await phone.isOn('pages/mine/order')
})

test('a double tap on the send button neither opens the phone’s pictures nor closes the keyboard', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/chat/index')
  await phone.tap(/演唱会限定小熊/)
  const field = phone.front.getByPlaceholder('请输入内容')
  await field.fill('明天见')
  let asked = false
  phone.page.on('filechooser', () => (asked = true))
  await tapTwice(phone, '发布')
  await phone.sees('明天见')
  expect(asked).toBe(false)
  await expect(field).toBeFocused()
})

test('the back button still works after a picture was tapped twice while the viewer was loading', async ({
  phone,
}) => {
  await phone.open('/pages/market/index')
  await phone.follow('/pages/market/detail?idstr=musical-notes-5es')
  const arrive = await phone.holdAnswer('**/assets/image-preview-*.js')
  const picture = phone.front.getByRole('button', { name: '查看图片 1' })
  await picture.tap()
  await picture.tap()
  arrive()
  const viewer = phone.page.getByRole('dialog', { name: '图片预览' })
  await expect(viewer).toBeVisible()
  await phone.page.goBack()
  await expect(viewer).toBeHidden()
  await phone.goBack()
  await phone.isOn('pages/market/index')
})

test('a second tap does not pay when the button appears late under the finger', async ({
  phone,
  service,
}) => {
  const { front, page } = phone
  /** Taps a button that opens the next step, and taps the late button of that step as soon as it appears. */
  async function tapImpatiently(opener: string, file: string, late: string) {
    const arrive = await phone.holdAnswer(`**/assets/${file}-*`)
    await phone.tap(opener)
    // Taps are accepted again, but the file is still loading.
    await front.getByRole('status').last().tap({ trial: true })
    arrive()
    const button = front.getByRole('button', { name: late, exact: true })
    const { x, y, width, height } = (await button.boundingBox())!
    await page.touchscreen.tap(x + width / 2, y + height / 2)
    await page.waitForTimeout(600)
    await phone.settles()
    expect(await service.desk('orders')).toEqual(orders)
  }

  await phone.signIn()
  const orders = await service.desk('orders')
  await phone.open('/pages/market/detail?idstr=musical-notes-5es')
  await tapImpatiently('立刻购买', 'MarketPayment', '立即支付')
  await phone.open('/pages/idols/detail?id=5')
  await phone.tap('立刻购买')
  await phone.front.getByRole('button', { name: '增加数量' }).first().tap()
  await tapImpatiently('结算', 'idols', '确认支付')
})

/** Goes back, and returns the text of the page's bottom bar in every frame until the page is removed. */
const leave = ({ front }: Phone) =>
  front.evaluate(async (left) => {
    const nextFrame = () => new Promise(requestAnimationFrame)
    const bars: (string | undefined)[] = []
    left.querySelector<HTMLElement>('[aria-label=返回]')!.click()
    for (await nextFrame(); left.isConnected; await nextFrame()) {
      bars.push(left.querySelector<HTMLElement>('.bottom-bar')?.innerText)
    }
    return bars
  })

test('a page that opened without an animation also closes without one', async ({ phone }) => {
  await phone.open('/pages/market/index')
  await phone.tap('二专黑胶 · 全新未拆')
  await phone.sees('立刻购买')
  expect((await leave(phone)).length).toBeLessThan(4)
})

test('a page slides out together with its bottom bar', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/mine/index')
  await phone.tap('收货地址')
  await phone.sees('新增收货地址')
  const bars = await leave(phone)
  expect(bars.length).toBeGreaterThan(4)
  expect(new Set(bars)).toEqual(new Set(['新增收货地址']))
})

test('a page stays visible, with its tab selected, until the next one has slid over it', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/mine/index')
  await phone.sees('收货地址')
  const states = await phone.front.evaluate(async (below) => {
    const nextFrame = () => new Promise(requestAnimationFrame)
    const link = [...below.querySelectorAll('button')].find((one) => one.innerText === '收货地址')!
    const found = new Set<string>()
    link.click()
    await nextFrame()
    // On a slow phone, rendering the next page takes longer than the animation.
    for (const end = performance.now() + 3000; performance.now() < end;);
    const isCovered = () =>
      document.querySelector('.page:not([inert])')!.getBoundingClientRect().left <= 0
    for (; !isCovered(); await nextFrame()) {
      const tab = document.querySelector<HTMLElement>('.tab-bar [aria-current=page]')
      found.add(`${getComputedStyle(below).visibility}, ${tab?.innerText}`)
    }
    return [...found]
  })
  expect(states).toEqual(['visible, 我的'])
})

/** Taps the place of a chat at the moment when another one has taken it. No chat may open. */
async function tapAfterMove(phone: Phone, chat: Locator, move: () => unknown) {
  await chat.tap({ trial: true })
  const { x, y } = (await chat.boundingBox())!
  // A busy machine may tap later than a finger.
  await phone.page.addStyleTag({ content: '.shield { animation-delay: 5s }' })
  await move()
  await expect.poll(async () => (await chat.boundingBox())!.y).toBeLessThan(y)
  await phone.page.touchscreen.tap(x + 100, y + 20)
  await phone.settles()
  await phone.isOn('pages/chat/index')
}

test('a tap on a chat does not open another one that has just taken its place', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/chat/index')
  const bear = phone.front.getByRole('button', { name: '演唱会限定小熊' })
  await bear.tap()
  await phone.isOn('pages/chat/detail')
  await phone.front.getByPlaceholder('请输入内容').fill('我要了')
  await phone.tap('发布')
  await phone.sees('我要了')
  await phone.settles()

  // This chat is now the first one, but the list still shows the old order.
  const arrive = await phone.holdAnswer('**/webim/users')
  await phone.follow('/pages/chat/index')
  await tapAfterMove(phone, bear, arrive)
})

test('a tap on a chat does not open another one after a return to the app', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  // Without a chat connection, the list changes only when the user returns.
  await phone.intercept('**/config/websocks', (route) => route.abort())
  await phone.open('/pages/chat/index')
  const bear = phone.front.getByRole('button', { name: '演唱会限定小熊' })
  await expect(bear).toBeVisible()
  await phone.settles()
  const [said] = await service.desk('conversations')
  await tapAfterMove(phone, bear, async () => {
    await service.operate('conversations', '发送交易提醒', { id: said!.id })
    await phone.returnToApp()
  })
})
