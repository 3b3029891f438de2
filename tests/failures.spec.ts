import { expect, Phone, picture, test } from './phone'

test('a user who leaves during an upload can use the app at once', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/mine/index')
  await phone.open('/pages/star/upimage?starid=1')
  await phone.pickFiles('上传图片', await picture())
  await expect(phone.front.getByAltText('要发布的图片')).toBeVisible()
  let asked = false
  await phone.page.route('**/upfile/media', () => void (asked = true))
  await phone.tap('发布')
  await phone.sees('图片上传中...')
  await expect.poll(() => asked).toBe(true)
  await phone.goBack()
  await phone.sees('文件还在上传，再次返回将放弃上传')
  await phone.goBack()
  await phone.isOn('pages/mine/index')
  await expect(phone.page.getByText('图片上传中...')).toBeHidden()
  await phone.page.getByRole('navigation').getByText('首页').tap()
  await phone.isOn('pages/index/index')
})

test('an upload blocks no taps when it starts or ends', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/star/anony/add')
  const stored = phone.page.waitForResponse('**/upfile/media')
  await phone.pickFiles('添加图片', await picture())
  await stored
  await expect(phone.page.getByText('图片上传中...')).toBeHidden()
  // Only opening or closing something blocks taps for a moment, and an upload does neither.
  await expect(phone.page.locator('.shield')).toHaveCount(0)
})

test('pictures that are being uploaded when the sign-in ends are not missing in the post', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/anony/add')
  await phone.front.getByPlaceholder('请写一个有吸引力的小标题').fill('应援现场')
  await phone.front.getByPlaceholder('这一刻的想法...').fill('今天的灯牌好亮')
  // The first picture arrives before the sign-in ends.
  let count = 0
  await phone.page.route('**/upfile/media', async (route) => {
    if (++count === 2) await service.endSessions()
    await route.fallback()
  })
  await phone.pickFiles('添加图片', [await picture(), await picture(), await picture()])
  await phone.isOn('pages/signin/login')
  const arrive = await phone.holdAnswer('**/upfile/media')
  await phone.typeSignIn('13800000001')
  await phone.isOn('pages/star/anony/add')
  // The form can't be sent before they have arrived.
  await expect(phone.page.getByText('图片上传中...')).toBeVisible()
  arrive()
  await expect(phone.page.getByText('图片上传中...')).toBeHidden()
  await expect(phone.front.getByRole('button', { name: '查看大图' })).toHaveCount(3)
})

test('pictures without a connection stay in the form, and a tap sends them again', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/anony/add')
  const stored = phone.front.getByRole('button', { name: '查看大图' })
  let count = 0
  const restore = await phone.intercept('**/upfile/media', (route) =>
    ++count > 1 ? route.abort() : route.fallback(),
  )
  await phone.pickFiles('添加图片', [await picture(), await picture(), await picture()])
  await phone.sees('还有2张图片没有上传')
  // The second picture was sent twice, and the third one not at all.
  expect(count).toBe(3)
  await expect(stored).toHaveCount(1)
  // The user still sees all three, so a post with one of them would be a surprise.
  await phone.front.getByPlaceholder('请写一个有吸引力的小标题').fill('应援现场')
  await phone.front.getByPlaceholder('这一刻的想法...').fill('今天的灯牌好亮')
  await phone.tap('发表')
  await phone.sees('还有图片没有上传,请重新上传或删除')
  restore()
  await phone.front.getByRole('button', { name: '重新上传' }).first().tap()
  await expect(stored).toHaveCount(3)
  await phone.tap('发表')
  await phone.sees('发布成功')
})

test('a reply to a floating comment keeps its draft when the user leaves the app for a moment', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/index')
  // The comment moves, so a real tap could miss it.
  await phone.front.getByText('求原图').first().dispatchEvent('click')
  const typed = phone.front.getByRole('dialog').getByPlaceholder('写评论...')
  await typed.fill('我有')
  const asked = phone.page.waitForResponse('**/user/basicv2')
  await phone.returnToApp()
  await asked
  await expect(typed).toHaveValue('我有')
})

for (const { place, path, open = '', field, send } of [
  {
    place: 'a forum post',
    path: 'star/anony/detail?id=3003',
    field: '请输入要回复的内容',
    send: '发布',
  },
  {
    place: 'a picture',
    path: 'star/detail?id=6001&starid=1',
    open: '9',
    field: '写评论...',
    send: '发送',
  },
  { place: 'an article', path: 'index/detail?id=101', open: '写留言', field: '留言', send: '提交' },
]) {
  test(`a comment on ${place} waits for a busy service, and everything stays on the screen`, async ({
    phone,
    service,
  }) => {
    await phone.signIn()
    await phone.open(`/pages/${path}`)
    if (open) await phone.tap(open)
    const typed = phone.front.getByPlaceholder(field, { exact: true })
    await typed.fill('刚好路过')
    await phone.settles()
    const lines = async () => (await phone.front.innerText()).split('\n')
    const before = await lines()

    const end = await service.refuse()
    await phone.tap(send)
    await phone.sees('服务器忙')
    await phone.returnToApp()
    await phone.settles()
    expect(await lines()).toEqual(expect.arrayContaining(before))
    await expect(typed).toHaveValue('刚好路过')

    await end()
    await phone.tap(send)
    await expect(phone.front.getByText('刚好路过')).toBeVisible()
    await expect(phone.front.getByRole('alert')).toHaveCount(0)
  })
}

test('a request that keeps failing in the background is reported once, and closes no page', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.page.route('**/user/basicv2', (route) => route.abort())
  await phone.open('/pages/mall/index')
  await phone.sees('人太多啦！服务负荷超载，请稍后再试哦！')
  await phone.goBack()
  await phone.isOn('pages/mall/index')
  // Each return to the app repeats the request, which fails again.
  const asked = phone.page.waitForEvent('requestfailed')
  await phone.returnToApp()
  await asked
  await phone.page.waitForTimeout(1000)
  await phone.isOn('pages/mall/index')
})

test('a page that a busy service refuses to load opens on retry', async ({ phone, service }) => {
  const end = await service.refuse()
  await phone.open('/pages/skill/detailv2?idstr=film-frames-6k5')
  await phone.sees('服务器忙,请稍后再试.')
  await end()
  await phone.tap('重试')
  await phone.sees('应援视频剪辑')
})

test('a link to a deleted picture says so, and offers no retry', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/star/detail?id=1&starid=1')
  await phone.sees('该图片不存在或已删除')
  await expect(phone.front.getByText('重试')).toHaveCount(0)
})

test('a draft survives when the sign-in ends, and another user does not see it', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/detail?id=6001&starid=1')
  const discuss = phone.front.locator('.acts button').filter({ hasText: '9' })
  const typed = phone.front.getByPlaceholder('写评论...')
  const heart = phone.front.getByRole('dialog').getByRole('button', { name: /赞$/ }).first()
  await discuss.tap()
  await typed.fill('刚好路过')
  const end = async () => {
    // A background request must not be the first to detect that the sign-in has ended.
    await phone.page.waitForLoadState('networkidle')
    await phone.settles()
    await service.endSessions()
  }

  await end()
  await heart.tap()
  await phone.sees('登录已失效,请重新登录')
  await phone.typeSignIn('13800000001')
  await phone.isOn('pages/star/detail')
  await expect(typed).toHaveValue('刚好路过')
  const liked = (await heart.getAttribute('aria-pressed')) === 'true'
  await heart.tap()
  await expect(heart).toHaveAttribute('aria-pressed', String(!liked))

  // The draft also survives if a background request detects it.
  await end()
  await phone.returnToApp()
  await phone.typeSignIn('13800000001')
  await phone.isOn('pages/star/detail')
  await expect(typed).toHaveValue('刚好路过')

  await end()
  await heart.tap()
  await phone.typeSignIn('13800000002')
  await phone.isOn('pages/star/detail')
  await discuss.tap()
  await expect(typed).toHaveValue('')
})

test('a draft waits for its author if another window ends the sign-in, or the first request after it is lost', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/detail?id=6001&starid=1')
  await phone.front.locator('.acts button').filter({ hasText: '9' }).tap()
  const typed = phone.page.getByPlaceholder('写评论...')
  await typed.fill('刚好路过')
  // The draft is on the page below the current one.
  await phone.follow('/pages/helpcenter/index')
  await phone.isOn('pages/helpcenter/index')
  await phone.settles()
  await service.endSessions()
  const other = await new Phone(await phone.page.context().newPage(), service).watch()
  await other.open('/pages/mine/index')
  await other.sees('登录已失效,请重新登录')
  await phone.isOn('pages/signin/login')
  await other.tap('立刻登录')
  await other.typeSignIn('13800000001')
  await phone.isOn('pages/helpcenter/index')
  await phone.goBack()
  await expect(typed).toHaveValue('刚好路过')
  await other.page.close()

  const signInWithoutAnswer = async (account: string) => {
    await phone.settles()
    await service.endSessions()
    await phone.returnToApp()
    const restore = await phone.intercept('**/user/basicv2', (route) => route.abort())
    await phone.typeSignIn(account)
    await phone.sees('目前网络拥堵,请重试哟!')
    await phone.isOn('pages/signin/login')
    return restore
  }
  const restore = await signInWithoutAnswer('13800000001')
  restore()
  await phone.returnToApp()
  await phone.isOn('pages/star/detail')
  await expect(typed).toHaveValue('刚好路过')

  // Another user opens a page, and goes back, before the app knows who they are.
  await signInWithoutAnswer('13800000002')
  await phone.follow('/pages/mine/userinfo')
  await expect(phone.front.getByText('重试')).toBeVisible()
  await phone.goBack()
  await phone.isOn('pages/signin/login')
  await phone.goBack()
  await phone.isOn('pages/star/detail')
  await expect(typed).toHaveCount(0)
})

test('a user whose sign-in ends while they read a project sees a message, and continues as a guest', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open()
  // A search is no text that has to wait for its author.
  await phone.front.getByPlaceholder('全局关键字搜索').fill('林夏')
  await phone.follow('/pages/idols/detail?id=1')
  await phone.tap('帮助')
  await phone.isOn('pages/helpcenter/index')
  await phone.page.waitForLoadState('networkidle')
  await phone.settles()
  const [session] = await service.desk('sessions')
  await service.operate('sessions', '下线', { id: session!.id })
  await phone.goBack()
  await phone.sees('登录已失效,请重新登录')
  await phone.tap('立刻购买')
  await phone.isOn('pages/signin/login')
})

test('a comment that is sent again after a lost response appears once', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/star/detail?id=6001&starid=1')
  await phone.front.locator('.acts button').filter({ hasText: '9' }).tap()
  await phone.front.getByPlaceholder('写评论...').fill('只说一次')
  await phone.loseAnswer('**/starv2/comments/docomment')
  await phone.tap('发送')
  await phone.sees('目前网络拥堵,请重试哟!')
  await phone.tap('发送')
  await expect(phone.front.getByPlaceholder('写评论...')).toHaveValue('')
  await expect(phone.front.getByRole('article').filter({ hasText: '只说一次' })).toHaveCount(1)
})

test('a late response neither closes the page that is open by then nor opens another one over it', async ({
  phone,
}) => {
  await phone.signIn('13800000002')
  await phone.open('/pages/mine/safety')
  await phone.tap('密保问题')
  const questions = phone.front.getByRole('dialog', { name: '选择密保问题' })
  for (const index of [0, 1, 2]) {
    await phone.tap(`密保问题${index + 1}`)
    await questions.getByText('？').first().tap()
    await expect(questions).toHaveCount(0)
    await phone.front.getByLabel('问题答案').nth(index).fill('小雨')
  }
  const answer = await phone.holdAnswer('**/answer/setanswer')
  await phone.tap('提交')
  await phone.goBack()
  await phone.isOn('pages/mine/safety')
  await phone.tap('手机号')
  await phone.fill({ 手机号码: '1390000' })
  answer()
  await phone.sees('密保设置成功~')
  await phone.page.waitForTimeout(1000)
  await expect(phone.front.getByLabel('手机号码')).toHaveValue('1390000')

  await phone.open('/pages/market/order2?id=500033&issegs=0')
  const lookUp = await phone.holdAnswer('**/market/basic')
  await phone.tap('联系对方')
  await phone.goBack()
  await phone.isOn('pages/mine/setPhone')
  lookUp()
  await phone.settles()
  await phone.isOn('pages/mine/setPhone')
})

test('a user who leaves while a project is submitted is told that it was', async ({ phone }) => {
  await phone.signIn('13800000003')
  await phone.open()
  await phone.follow('/pages/idols/apply_sign')
  await phone.pickCroppedPicture('活动宣传图')
  await phone.fill({ 标题: '陪林夏三十天', 简介: '每天一次', 打卡最低金额: '5' })
  await phone.front.getByRole('checkbox').tap()
  const answer = await phone.holdAnswer('**/idols/apply')
  await phone.tap('发布')
  await phone.sees('数据处理中...')
  await phone.goBack()
  await phone.isOn('pages/index/index')
  answer()
  await phone.sees('提交成功')
  await phone.isOn('pages/index/index')
})

test('a page or sheet whose code did not load opens on retry, and the form below keeps its text', async ({
  phone,
}) => {
  let isLost = true
  await phone.page.route('**/assets/starList-*', (route) =>
    isLost ? route.abort() : route.fallback(),
  )
  await phone.page.route('**/assets/PriceSheet-*', (route) =>
    isLost ? route.fulfill({ status: 404 }) : route.fallback(),
  )
  await phone.signIn('13800000002')
  await phone.open('/pages/site-certify')
  await phone.fill({ 应援站名称: '栗子应援站' })
  await phone.tap('偶像名称')
  await phone.sees('页面没有加载成功')
  isLost = false
  await phone.tap('重试')
  await phone.tap('林夏')
  await phone.tap('确认')
  await expect(phone.front.getByLabel('应援站名称')).toHaveValue('栗子应援站')

  isLost = true
  await phone.follow('/pages/market/apply')
  await phone.fill({ 标题: '透明卡册' })
  await phone.tap('价格')
  const sheet = phone.front.getByRole('dialog', { name: '价格' })
  await sheet.getByRole('alert').waitFor()
  isLost = false
  await sheet.getByRole('button', { name: '重试' }).tap()
  await expect(sheet.getByLabel('原价')).toBeVisible()
  await phone.goBack()
  await expect(phone.front.getByLabel('标题')).toHaveValue('透明卡册')
})

test('a form that is corrected and sent again after a lost response creates one record', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/address')
  await phone.tap('新增收货地址')
  await phone.fill({ 收货人: '林夏', 手机号码: '13800000003' })
  await phone.fill({ '市(区/县)': '南京市鼓楼区', 详细地址: '中山北路' })
  await phone.tap('所在地区')
  await phone.front.getByRole('dialog').getByText('江苏').tap()
  await phone.loseAnswer('**/user/address/submit')
  await phone.tap('保存')
  await phone.sees('目前网络拥堵,请重试哟!')
  await phone.fill({ 详细地址: '中山北路 105 号' })
  await phone.tap('保存')
  await phone.isOn('pages/mine/address')
  await expect(phone.front.getByRole('button', { name: '林夏' })).toHaveCount(1)
  await phone.sees('105 号')
})

test('a withdrawal that is retried after a lost response is paid once, and a second equal one counts', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/mine/wallet')
  const form = phone.front.getByRole('dialog', { name: '钱包提现' })
  const open = () => phone.front.getByRole('button', { name: '提现', exact: true }).tap()
  const withdraw = async (said: string, left: string) => {
    await form.getByLabel('提现金额').fill('50')
    await form.getByRole('button', { name: '提现' }).tap()
    await phone.sees(said)
    await expect(phone.front.locator('data').first()).toHaveText(left)
  }
  await phone.loseAnswer('**/wallet/deposit')
  await open()
  await withdraw('请先查看提现记录', '¥70')
  await withdraw('刚才那次已经成功，没有重复提交', '¥70')
  await expect(form).toHaveCount(0)
  await open()
  await withdraw('提交成功，请耐心等待', '¥20')
})
