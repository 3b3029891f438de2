import { TAKEN, type CalendarMonth } from '../src/components/time/calendar'
import { expect, test, type Phone } from './phone'

const dialog = (phone: Phone) => phone.front.getByRole('dialog')
const bar = (phone: Phone) => phone.front.locator('footer')

test('a user books a placement for several days across the end of a month', async ({ phone }) => {
  await phone.open()
  await phone.page.getByRole('navigation').getByText('应援').tap()
  await phone.tap('人民广场站 12 封灯箱')
  await bar(phone).getByText('加入购物车').tap()
  await dialog(phone).getByText('确定').tap()
  await phone.sees('请选择日期')

  await dialog(phone).getByText('投放时间', { exact: true }).tap()
  await phone.tap('今天')
  await phone.sees('选择的日期只能大于今天')
  const month = (index: number) => phone.front.locator('section').nth(index).getByRole('button')
  await month(2).nth(1).tap()
  await month(1).last().tap()
  await phone.front.getByRole('button', { name: '确定' }).tap()
  await expect(dialog(phone)).toContainText('(3天)')

  const number = dialog(phone).getByRole('spinbutton')
  await number.fill('0')
  await dialog(phone).getByText('确定').tap()
  await phone.sees('该资源最低1份起预定.')
  await number.fill('2')
  await dialog(phone).getByText('确定').tap()
  await phone.sees('成功加入购物车')
  await expect(phone.front.getByLabel('购物车 1')).toBeVisible()
  const kept = await phone.page.evaluate(() => localStorage.getItem('dzShopping'))
  expect(JSON.parse(kept!)).toMatchObject([{ id: 1, price: 4800, days: 3, nums: 2 }])
})

test('a user cannot choose days that are booked or past', async ({ phone, service }) => {
  let booked = 10
  await phone.page.route('**/resource/reserve', async (route) => {
    const reply = (await (await route.fetch()).json()) as { data: CalendarMonth[] }
    reply.data[1]!.list[booked - 1]!.isreserve = TAKEN
    await route.fulfill({ json: reply })
  })
  await phone.open('/pages/resource/reserve?resourceid=1')
  const day = (date: number) =>
    phone.front
      .locator('section')
      .nth(1)
      .getByRole('button')
      .nth(date - 1)
  await day(9).tap()
  await day(11).tap()
  await phone.sees('该时间已被预订')
  const chosen = phone.front.getByRole('button', { pressed: true })
  await expect(chosen).toHaveText(['9'])
  await expect(phone.front.getByRole('button', { name: '月10日，已被预订' })).toBeVisible()

  // If the request fails, the selection stays and the user can retry.
  const find = await phone.loseService('**/resource/reserve')
  await phone.tap('确定')
  await phone.sees('目前网络拥堵,请重试哟!')
  await expect(chosen).toHaveText(['9'])
  find()

  // Another user books the day while the calendar is open.
  booked = 9
  const answer = await phone.holdAnswer('**/resource/reserve')
  await phone.tap('确定')
  await phone.sees('档期确认中...')
  answer()
  await phone.sees('该时间已被预订')
  await expect(chosen).toHaveCount(0)
  await phone.isOn('pages/resource/reserve')

  // The selected day arrives while the calendar is open.
  await day(1).tap()
  await service.operate('clock', '快进', { hours: 31 * 24 })
  await phone.tap('确定')
  await phone.sees('选择的日期只能大于今天')
  await expect(chosen).toHaveCount(0)
})

test('a fan sees the cooperation price, but pays the normal one', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/resource/detail?id=1')
  await bar(phone).getByText('合作价').tap()
  await expect(dialog(phone)).toContainText('认证后可优惠¥600')
  await dialog(phone).getByText('合作价', { exact: true }).tap()
  await phone.sees('您还未认证粉丝站，请前往认证获取合作价')
  await expect(bar(phone)).toContainText('¥4,800/套/天')
})

test('the head of a certified station gets the cooperation price right after signing in', async ({
  phone,
}) => {
  await phone.open('/pages/resource/detail?id=1')
  await expect(bar(phone)).toContainText('¥4,800')
  await bar(phone).getByText('合作价').tap()
  await dialog(phone).getByText('合作价', { exact: true }).tap()
  await phone.isOn('pages/signin/login')
  await phone.front.getByLabel('账号', { exact: true }).fill('13800000003')
  await phone.front.getByLabel('密码', { exact: true }).fill('zelvo123')
  await phone.front.getByRole('checkbox').tap()
  await phone.tap('登录')
  await phone.isOn('pages/resource/detail')
  await expect(bar(phone)).toContainText('¥4,200/套/天')
  await dialog(phone).getByText('非合作价').tap()
  await expect(bar(phone)).toContainText('¥4,800')
})

test('a resource that staff withdraw is no longer offered', async ({ phone, service }) => {
  await service.operate('resources', '下架', { id: 1 })
  // A lost connection must not look like a withdrawn resource.
  const find = await phone.loseService('**/resource/detail')
  await phone.open('/pages/resource/detail?id=1')
  await phone.sees('资源没有加载成功')
  find()
  await phone.tap('重试')
  await phone.sees('该资源已下架')
  await service.operate('resources', '上架', { id: 1 })
  await phone.returnToApp()
  await expect(bar(phone)).toContainText('加入购物车')
  await service.operate('resources', '下架', { id: 1 })
  await phone.returnToApp()
  await expect(bar(phone)).toHaveCount(0)
})

test.describe('the list of resources', () => {
  const LIST = '/pages/resource/list'
  const rows = (phone: Phone) => phone.front.getByRole('button', { name: /¥|协商待定/ })

  test('shows the results of one filter and of several together', async ({ phone }) => {
    await phone.open('/pages/resource/index')
    await phone.filter('城市', '西南', '成都', '重庆')
    await phone.isOn('pages/resource/list')
    await expect(rows(phone)).toHaveCount(11)
    await expect(phone.front.getByRole('button', { name: '城市' })).toHaveText('城市：重庆、成都')

    await phone.filter('类型', '户外大屏')
    await expect(rows(phone)).toHaveText([/春熙路.*成都/, /解放碑.*重庆/])

    const budget = phone.front.getByRole('textbox', { name: '最小金额' })
    await phone.front.getByRole('button', { name: '预算' }).tap()
    await budget.pressSequentially('.5')
    await expect(budget).toHaveValue('.5')
    await budget.fill('500000')
    await phone.sees('可输入的最大金额为¥50,000')
    await expect(budget).toHaveValue('50000')
    await budget.fill('16000')
    await phone.front.getByRole('menu', { name: '预算' }).getByText('确定').tap()
    await expect(rows(phone)).toHaveText([/解放碑/])

    const search = phone.front.getByPlaceholder('搜索资源')
    await search.fill('100% & 更多')
    await search.press('Enter')
    await phone.sees('暂无数据')
  })

  test('loads all its rows, and can be filtered from there', async ({ phone }) => {
    await phone.open(LIST)
    await expect(async () => {
      await rows(phone).last().scrollIntoViewIfNeeded()
      await expect(phone.front.getByText('没有更多了')).toBeVisible({ timeout: 200 })
    }).toPass()
    expect(await rows(phone).count()).toBeGreaterThan(60)
    await phone.filter('类型', '灯光秀')
    await expect(rows(phone).first()).toContainText('协商待定')
  })

  test('shows the latest search, whichever response arrives last', async ({ phone }) => {
    await phone.open(LIST)
    const answerFirst = await phone.holdAnswer('**/resource')
    await phone.filter('类型', '公交广告')
    await phone.filter('类型', '公交广告', '便利店')
    await expect(rows(phone).first()).toContainText('便利店')
    const late = phone.page.waitForResponse('**/resource')
    answerFirst()
    await (await late).finished()
    await expect(rows(phone).first()).toContainText('便利店')
  })

  test('is searched with the Enter key, and keeps the typed words when a filter closes', async ({
    phone,
  }) => {
    await phone.open(LIST)
    const panel = phone.front.getByRole('button', { name: '类型' })
    const choices = phone.front.getByRole('menu', { name: '类型' })
    const search = phone.front.getByPlaceholder('搜索资源')
    await panel.tap()
    await choices.getByText('户外大屏').tap()
    await search.tap()
    await search.pressSequentially('春熙路')
    await search.press('Enter')
    await expect(choices).toBeHidden()
    await expect(rows(phone)).toHaveText([/春熙路/])

    await search.fill('解放碑')
    await panel.tap()
    await panel.tap()
    await expect(choices).toBeHidden()
    await expect(search).toHaveValue('解放碑')
    await search.press('Enter')
    await expect(rows(phone)).toHaveText([/解放碑/])
  })

  test('forgets a filter that the user has not confirmed', async ({ phone }) => {
    await phone.open(`${LIST}?type=8`)
    const panel = phone.front.getByRole('button', { name: '类型' })
    const chosen = phone.front.getByRole('button', { pressed: true }).locator('visible=true')
    await panel.tap()
    await expect(chosen).toHaveText(['便利店'])
    await phone.front.getByRole('button', { name: '灯光秀' }).tap()
    await panel.tap()
    await panel.tap()
    await expect(chosen).toHaveText(['便利店'])
  })
})

test('a user finds cases by a keyword, and sees all of them again without it', async ({
  phone,
}) => {
  await phone.open('/pages/resource/index')
  await phone.tap('案例')
  const word = phone.front.getByPlaceholder('关键词')
  const cases = phone.front.getByRole('button', { name: /\d\d-\d\d/ })
  await word.fill('没有这个词')
  await word.blur()
  await phone.sees('我是有底线的')
  await phone.front.getByLabel('清空关键词').tap()
  await expect(cases.first()).toBeVisible()
  await word.fill('三里屯')
  await word.press('Enter')
  await expect(cases).toHaveCount(1)
})

test('a page that cannot be rendered says so, and the user can leave it or retry', async ({
  phone,
}) => {
  // Converting this date to a number or text throws an error.
  const day = { symd: { valueOf: 0, toString: 0 } }
  const odd = { code: 0, data: [{ list: [day] }] }
  await phone.interceptNext('**/resource/reserve', (route) => route.fulfill({ json: odd }))
  await phone.open('/pages/resource/reserve?resourceid=1')
  await phone.sees('页面没有加载成功')
  await expect(phone.front.getByRole('banner')).toBeVisible()
  await phone.tap('重试')
  await phone.sees('今天')
})

test('an intention list shows its packages and whom to contact', async ({ phone }) => {
  await phone.open('/pages/resource/batchs?s=LX25')
  await phone.sees('打包价：¥18,800')
  await phone.tap('复制微信号')
  await phone.sees('微信号复制成功！')
  expect(await phone.readClipboard()).toBe('zelvo-kf02')
  await phone.tap('徐家汇站 换乘长廊')
  await phone.isOn('pages/resource/detail')
})
