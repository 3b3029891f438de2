import { expect, Phone, test } from './phone'

const boxOf = (phone: Phone, name: string) => phone.front.getByRole('region', { name })

/** Scrolls to the boxes, which are rendered only then, and opens a pane of one. */
async function showPane(phone: Phone, box: string, pane: string) {
  await phone.front.getByRole('heading', { name: '粉丝俱乐部' }).scrollIntoViewIfNeeded()
  await boxOf(phone, box).getByRole('tab', { name: pane }).tap()
  // Content that still loads above the box would push it down.
  await phone.settles()
  await boxOf(phone, box).scrollIntoViewIfNeeded()
  return boxOf(phone, box)
}

/** Switches to another tab and back. */
async function comeBack(phone: Phone) {
  const tabs = phone.page.getByRole('navigation')
  await tabs.getByText('集市').tap()
  await phone.isOn('pages/mall/index')
  await tabs.getByText('首页').tap()
  await phone.isOn('pages/index/index')
}

test('a box that staff switch off is gone when the user returns, and the rest stays as it was', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open()
  const forum = await showPane(phone, '小讨论', '聊天室')
  await expect(forum.getByText('安可那段我录下来了')).toBeVisible()
  await forum.getByRole('tab', { name: 'zu圈' }).tap()
  await expect(forum.getByText('安可那段我录下来了')).not.toBeInViewport()
  const titles = phone.front.locator('section h2')
  const boxes = ['正能量', '小讨论', 'Kiv数据', '新锐介绍', '饭制作']
  const shown = async () =>
    (await titles.allTextContents()).filter((title) => boxes.includes(title))
  expect(await shown()).toEqual(boxes)

  // The chat pane is hidden, so the app must not request its messages.
  const asked: string[] = []
  phone.page.on('request', (request) => asked.push(request.url()))
  await service.operate('home', '切换', { id: 'starDataRank' })
  await service.operate('clock', '快进', { hours: 11 / 60 })
  await comeBack(phone)
  await expect.poll(shown).toEqual(boxes.filter((title) => title !== 'Kiv数据'))
  await expect(forum.getByRole('tab', { name: 'zu圈' })).toHaveAttribute('aria-selected', 'true')
  expect(asked.filter((url) => url.includes('webim/chmsgs'))).toEqual([])

  const post = forum.getByRole('button', { name: '今晚的返场' })
  const count = await post.count()
  await post.first().tap()
  await phone.isOn('pages/star/anony/detail')
  await phone.sees('今晚的返场')
  await phone.front.getByLabel('更多').tap()
  await phone.tap(/^(删除|屏蔽)帖子$/)
  await phone.tap('确定')
  await phone.isOn('pages/index/index')
  await expect(post).toHaveCount(count - 1)
})

test('a box that does not load shows an error in its place', async ({ phone }) => {
  const panes = /gysite|anonymous|openads|zhuanji|stars\/rank|\/ads$/
  const restore = await phone.intercept(panes, (route) => route.abort())
  await phone.open()
  for (const [name, pane] of [
    ['正能量', '明星公益榜'],
    ['小讨论', 'zu圈'],
    ['新锐介绍', '开屏相册'],
    ['Kiv数据', '韩流唱片'],
    ['Kiv数据', '活跃度'],
  ] as const) {
    await showPane(phone, name, pane)
    await expect(
      boxOf(phone, name).getByRole('alert').locator('visible=true').first(),
    ).toBeVisible()
  }
  restore()
  const box = boxOf(phone, 'Kiv数据')
  await box.getByRole('button', { name: '重试' }).locator('visible=true').first().tap()
  await expect(box.getByRole('button', { name: '林夏' }).last()).toBeVisible()
  await phone.isOn('pages/index/index')
  // Adverts that don't load are left out without an error, and are requested again when the user returns to the tab.
  await expect(boxOf(phone, '活动')).toHaveCount(0)
  await comeBack(phone)
  await expect(boxOf(phone, '活动')).toBeVisible()
})

test('boxes whose code does not load can be requested again', async ({ phone }) => {
  let isLost = true
  // The route stays in place: a request that is pending while its route is removed never ends.
  await phone.page.route('**/assets/boxes-*.js', (route) =>
    isLost ? route.abort() : route.fallback(),
  )
  await phone.open()
  await phone.front.getByRole('heading', { name: '粉丝俱乐部' }).scrollIntoViewIfNeeded()
  await phone.front.getByRole('alert').getByText('重试').waitFor()
  isLost = false
  await phone.tap('重试')
  await showPane(phone, '小讨论', 'zu圈')
})

test('a tap brings an interview to the front, and a second one opens it', async ({ phone }) => {
  // The interviews rotate by themselves, so the clock is stopped.
  await phone.page.clock.install()
  await phone.page.clock.pauseAt(Date.now() + 60_000)
  await phone.open()
  await phone.front.getByRole('heading', { name: '粉丝俱乐部' }).scrollIntoViewIfNeeded()
  const box = boxOf(phone, '每周一与明星面对面~')
  const next = box.getByRole('button', { name: '沈星禾的一天' })
  // The boxes load after the first screen, a moment later.
  const pass = () => phone.page.clock.runFor(50)
  await expect.poll(() => pass().then(() => next.isVisible())).toBe(true)
  await next.tap({ position: { x: 20, y: 60 } })
  await phone.page.clock.runFor(1000)
  await expect(box).toContainText(/第12期 \d\d\.\d\d/)
  await next.tap()
  await phone.isOn('pages/star/broadcast/detail2')
})

test('the home tab shows new messages from the rooms of the stars as plain text', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open()
  const square = await showPane(phone, '小讨论', '聊天室')
  const friend = await phoneOf('13800000002')
  await friend.open('/pages/idols/discuss?s=1')
  const say = async (text: string) => {
    await friend.front.getByPlaceholder('请输入要回复的内容').fill(text)
    await friend.front.getByRole('button', { name: '发布' }).tap()
  }
  await say('<b>灯牌</b>')
  const said = square.getByText('<b>灯牌</b>')
  await expect(said).toBeInViewport()
  // A message also shows the star of its room.
  await expect(square).toContainText('林夏<b>灯牌</b>')

  const talk = square.locator('.talk')
  await talk.evaluate((box) => box.scrollTo(0, 0))
  await say('明天见')
  await expect(square.getByText('明天见')).toBeAttached()
  expect(await talk.evaluate((box) => box.scrollTop)).toBe(0)
})

async function signInByWeChat(phone: Phone) {
  await phone.open()
  await phone.page.getByRole('navigation').getByText('我的').tap()
  await phone.tap('立刻登录')
  await phone.front.getByRole('checkbox').tap()
  await phone.front.getByRole('button', { name: '微信' }).tap()
  await phone.page.getByRole('dialog', { name: '微信登录' }).getByText('完成').tap()
  await phone.isOn('pages/mine/index')
}

test('a user who only has WeChat is asked for an email address once a day, until there is one', async ({
  phone,
  service,
}) => {
  await signInByWeChat(phone)
  await phone.page.getByRole('navigation').getByText('首页').tap()
  const reminder = phone.front.getByRole('dialog', { name: '系统升级设置账号' })
  await reminder.getByRole('button', { name: '关闭' }).tap()
  await expect(reminder).toHaveCount(0)
  await comeBack(phone)
  await phone.page.waitForTimeout(1500)
  await expect(reminder).toHaveCount(0)

  await service.operate('clock', '快进', { hours: 24 })
  await comeBack(phone)
  await reminder.getByText('前往绑定').tap()
  await phone.isOn('pages/mine/setEmail')
  await phone.fill({ 登录邮箱: 'new.fan', 设置密码: 'a secret', 确认密码: 'a secret' })
  await phone.tap('提交')
  await phone.isOn('pages/mine/setSecurityQuestion')
  await phone.goBack()
  await phone.isOn('pages/index/index')
  await service.operate('clock', '快进', { hours: 24 })
  await comeBack(phone)
  await phone.page.waitForTimeout(1500)
  await expect(reminder).toHaveCount(0)
})

test('a visitor finds out whom to contact about a submission on Weibo', async ({ phone }) => {
  await phone.open()
  await (await showPane(phone, '新锐介绍', '早安说')).getByText('投稿').tap()
  await expect(phone.page.getByRole('dialog', { name: '微博投稿' })).toContainText('zelvo-wb01')
})

test('the floating advert does not cover buttons further down the page', async ({ phone }) => {
  await phone.open()
  const button = (await showPane(phone, '新锐介绍', '早安说')).getByText('投稿')
  await phone.settles()
  const advert = (await phone.page.locator('.floating button').boundingBox())!
  // The user scrolls until the button is level with the advert, which has moved aside.
  for (const below of [300, 0]) {
    await button.evaluate((element, y) => {
      element.closest('main')!.scrollBy(0, element.getBoundingClientRect().y - y)
    }, advert.y + below)
    await phone.page.waitForTimeout(750)
  }
  const { x, y, width, height } = (await button.boundingBox())!
  await phone.tapAt(x + width / 2, y + height / 2)
  await expect(phone.page.getByRole('dialog', { name: '微博投稿' })).toBeVisible()
})

test('the album of splash days loads more than its first page', async ({ phone }) => {
  await phone.open()
  const box = await showPane(phone, '新锐介绍', '开屏相册')
  const count = box.getByText(/第\d+位开屏艺人/)
  await expect(count).toHaveText('第25位开屏艺人')
  await box.getByRole('button', { name: '上一个' }).tap()
  await expect(count).toHaveText('第25位开屏艺人')
  for (let day = 24; day; day--) {
    await phone.settles()
    await box.getByRole('button', { name: '下一个' }).tap()
    await expect(count).toHaveText(`第${day}位开屏艺人`)
  }
  // Each year is shown once, above its first day.
  const years = await box.locator('ol b').allTextContents()
  expect(years.length).toBeGreaterThan(1)
  expect(new Set(years).size).toBe(years.length)
})

test('a greeting video always plays from its start, and pauses under another page', async ({
  phone,
  service,
}) => {
  await phone.open()
  const box = await showPane(phone, '新锐介绍', '明星祝福')
  const video = phone.page.locator('.popup video')
  const time = () => video.evaluate((player: HTMLVideoElement) => player.currentTime)
  const isPaused = () => video.evaluate((player: HTMLVideoElement) => player.paused)
  await box.getByRole('button', { name: /^播放/ }).tap()
  await expect.poll(time).toBeGreaterThan(0.3)
  await phone.page.getByRole('button', { name: '关闭' }).tap()
  await expect(video).toHaveCount(0)
  await box.getByRole('button', { name: /^播放/ }).tap()
  await expect.poll(time).toBeGreaterThan(0)
  const began = await video.evaluate((player: HTMLVideoElement) => player.played.start(0))
  expect(began).toBe(0)
  await service.operate('push', '发送', { title: '开票了', link: '/pages/idols/coopen' })
  await phone.page.getByRole('dialog', { name: '开票了' }).getByText('完成').tap()
  await phone.isOn('pages/idols/coopen')
  expect(await isPaused()).toBe(true)
})

test('only one greeting video plays at a time, and one that did not load can be started again', async ({
  phone,
}) => {
  await phone.open()
  await (await showPane(phone, '新锐介绍', '明星祝福')).getByText('更多').tap()
  const videos = phone.front.locator('video')
  await expect(videos).toHaveCount(10)
  await videos.last().scrollIntoViewIfNeeded()
  await expect(videos).toHaveCount(12)
  const play = (place: number) =>
    videos.nth(place).evaluate((player: HTMLVideoElement) => void player.play())
  const isPlaying = () =>
    videos.first().evaluate(({ paused, readyState }: HTMLVideoElement) => !paused && readyState > 1)
  let lost = 0
  const restore = await phone.intercept('**/*.webm', (route) => {
    lost++
    return route.abort()
  })
  await play(0)
  await phone.sees('视频没有加载成功')
  restore()
  await play(0)
  await expect.poll(isPlaying).toBe(true)
  expect(lost).toBe(1)
  await play(1)
  await expect.poll(isPlaying).toBe(false)

  // The phone opens a link while the user watches in full screen.
  await videos.nth(1).evaluate((player) => player.requestFullscreen())
  await phone.follow('/pages/idols/coopen')
  await phone.isOn('pages/idols/coopen')
  await phone.tap('立刻申请')
  await phone.isOn('pages/signin/login')
})

test('a user swipes on from a picture of the home tab to those of all stars, and can hide it for good', async ({
  phone,
}) => {
  await phone.signIn('13800000004')
  await phone.open()
  const box = await showPane(phone, '饭制作', '安利美图')
  const pictures = box.getByRole('article')
  const own = await pictures.count()
  await pictures.last().getByRole('button').tap()
  await phone.isOn('pages/star/detail')
  await expect.poll(() => phone.front.locator('.van-swipe-item').count()).toBeGreaterThan(own)
  await phone.front.getByRole('button', { name: '更多' }).tap()
  await phone.tap('屏蔽图片')
  await phone.tap('确定')
  await phone.sees('图片屏蔽成功')
  await phone.goBack()
  await expect(pictures).toHaveCount(own - 1)
  await phone.reload()
  await showPane(phone, '饭制作', '安利美图')
  await expect(pictures).toHaveCount(own - 1)
})

test('staff can hide charity on the home tab of iPhones', async ({ browser, service }) => {
  await service.operate('records', '恢复')
  const userAgent = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15'
  const phone = new Phone(await browser.newPage({ userAgent }), service)
  await phone.open()
  const box = await showPane(phone, '正能量', '事件记录')
  await expect(box.getByRole('tab')).toHaveCount(3)
  await service.operate('home', '切换', { id: 'ioscheck' })
  await service.operate('clock', '快进', { hours: 11 / 60 })
  await comeBack(phone)
  await expect(box.getByRole('tab')).toHaveText(['党建学习', '事件记录'])
  // The open pane stays open.
  await expect(box.getByText('查看全部')).toBeInViewport()
  await box.getByRole('tab', { name: '党建学习' }).tap()
  await expect(box.getByText('开始学习')).toBeInViewport()
  await phone.page.close()
})
