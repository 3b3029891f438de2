import { expect, test, type Phone } from './phone'

const LIST = '/pages/mine/order'
const rows = (phone: Phone) => phone.front.getByRole('article')

test.beforeEach(({ phone }) => phone.signIn())

test('the order list continues from the recent orders to the last archived one', async ({
  phone,
}) => {
  await phone.open(LIST)
  await expect(rows(phone)).toHaveCount(31)
  await rows(phone).last().scrollIntoViewIfNeeded()
  await phone.sees('没有更多了')
  const numbers = phone.front.getByText(/^订单：\d/)
  await expect(numbers).toHaveCount(36)
  expect(new Set(await numbers.allTextContents()).size).toBe(36)

  const coins = rows(phone).filter({ has: phone.page.getByRole('heading', { name: 'Kiv币' }) })
  const number = await coins
    .last()
    .getByText(/^订单：/)
    .textContent()
  await coins.last().getByText('查看详情').tap()
  await phone.isOn('pages/mine/order/kivbi')
  await phone.sees(number!)
  await phone.sees('交易关闭')
})

test('filters and search show the right orders, even if responses arrive out of order', async ({
  phone,
}) => {
  const kinds = () => rows(phone).getByRole('heading').allTextContents()
  await phone.open(`${LIST}?current=1`)
  await expect.poll(kinds).toEqual(['经费', '经费', '经费'])

  // The first response arrives after the second one.
  const answerFirst = await phone.holdAnswer('**/user/order')
  await phone.filter('类型', '公益')
  await phone.filter('类型', '技能')
  const pair = ['技能服务', '技能任务']
  const skills = [...Array<string>(6).fill('技能任务'), ...pair, ...pair, ...pair]
  await expect.poll(kinds).toEqual(skills)
  const late = phone.page.waitForResponse('**/user/order')
  answerFirst()
  await (await late).finished()
  expect(await kinds()).toEqual(skills)

  await phone.filter('状态', '未付款')
  await phone.sees('暂无订单，快去购买技能服务吧~')
})

test('a user deletes an unpaid order, and can use its discount card again', async ({ phone }) => {
  await phone.open(LIST)
  const order = rows(phone).filter({ hasText: '1150 Kiv币' }).first()
  const number = await order.getByText(/^订单：/).textContent()
  await order.getByText('查看详情').tap()
  await phone.sees('(已优惠：¥8)')
  await phone.sees('重新付款¥92')
  await phone.tap('删除订单')
  await phone.page.getByRole('dialog').getByText('确定').tap()
  await phone.sees('订单删除成功')
  await phone.isOn('pages/mine/order')
  await expect(rows(phone)).toHaveCount(30)
  await expect(phone.front.getByText(number!)).toHaveCount(0)

  await phone.open('/pages/index/plaza/setCard?ustype=0&price=100')
  await phone.sees('八元充值卡')
})

test('a user pays an unpaid order later, and every page shows the same amount', async ({
  phone,
  service,
}) => {
  await phone.open(LIST)
  const order = rows(phone).filter({ hasText: '1150 Kiv币' }).first()
  await expect(order).toContainText(/待付款.*合计：¥92/)
  await order.getByText('查看详情').tap()
  await phone.tap('重新付款¥92')
  await expect(phone.page.getByRole('dialog', { name: '重新付款' })).toContainText('¥92')
  // The panel stays open after a refusal, so that the user can try again.
  const end = await service.refuse('/paycenter/conpay')
  await phone.tap('立即支付')
  await phone.sees('服务器忙')
  await end()
  await phone.tap('立即支付')
  const provider = phone.page.getByRole('dialog', { name: '支付宝' })
  await expect(provider).toContainText('¥92.00')
  await provider.getByText('完成').tap()
  await phone.isOn('pages/paysuccess')
  await phone.sees('实付：¥92')

  await phone.tap('返回上页')
  await phone.sees('已付款')
  await phone.sees('付款日期')
  await expect(phone.front.getByText('删除订单')).toHaveCount(0)
  await phone.goBack()
  await phone.isOn('pages/mine/order')
  await expect(order).toContainText(/已付款.*付款时间 ?\d[\d-]+ \d\d:/)
  // The balance is up to date without a restart.
  await phone.follow('/pages/other/kivbiPay')
  await expect(phone.front.getByText('3,636')).toBeVisible()
})

test('the order list shows whether it is loading, has failed or is empty', async ({ phone }) => {
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  await phone.interceptNext('**/user/order', (route) => held.then(() => route.fulfill()))
  await phone.open(LIST)
  await expect(phone.front.getByLabel('加载中')).toBeVisible()
  answer()
  await phone.sees('网络不太稳定')
  await phone.tap('重试')
  await expect(rows(phone)).toHaveCount(31)

  const search = phone.front.getByPlaceholder('订单号/订单标题')
  await search.fill('没有这样的订单')
  await phone.front.getByRole('button', { name: '搜索' }).tap()
  await phone.sees('暂无订单，快去购买资源吧~')
  // A reset without a search changes nothing, so the text that the list is filtered by stays visible.
  await phone.front.getByRole('button', { name: '状态' }).tap()
  await phone.front.getByText('重置').locator('visible=true').tap()
  await expect(search).toHaveValue('')
  await phone.goBack()
  await expect(search).toHaveValue('没有这样的订单')
  await phone.tap('购买资源')
  await phone.isOn('pages/resource/index')
})

test('the order list asks the user to sign in when their session has ended', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/mine/order')
  await phone.sees('应援')
  const [session] = await service.desk('sessions')
  await service.operate('sessions', '下线', { id: session!.id })
  await phone.returnToApp()
  await phone.sees('请先登录账号')
  await phone.tap('登录')
  await phone.isOn('pages/signin/login')
})

test('a buyer edits the remark of an order, withdraws a refund request, and is refunded after another', async ({
  phone,
  service,
}) => {
  await phone.open(`${LIST}?current=8`)
  await rows(phone).first().getByText('查看详情').tap()
  await phone.isOn('pages/mall/order')
  await phone.sees('上海浦东新区')
  await phone.tap('刻字')
  const dialog = phone.front.getByRole('dialog')
  await dialog.getByLabel('刻字').fill(' ')
  await phone.tap('确定')
  await phone.sees('请填写“刻字”备注信息')
  await dialog.getByLabel('刻字').fill('小满')
  await phone.tap('确定')
  await phone.sees('订单备注修改成功!')

  await phone.tap('申请退款')
  await phone.tap('确定')
  await phone.sees('请输入退款原因')
  await dialog.getByRole('textbox').fill('买多了')
  await phone.tap('确定')
  await phone.sees('申请成功,等待粉丝站审核.')
  await expect(phone.front.getByText('修改地址')).toHaveCount(0)
  await phone.tap('取消退款')
  await phone.sees('订单取消退款操作成功.')
  await phone.sees('修改地址')

  await phone.reload()
  await phone.sees('小满')
  await phone.tap('申请退款')
  await dialog.getByRole('textbox').fill('不想要了')
  await phone.tap('确定')
  await expect(dialog).toHaveCount(0)
  const number = new URL(phone.page.url()).hash.match(/id=(\d+)/)![1]
  await service.operate('orders', '同意退款', { id: number })
  // The refund can no longer be withdrawn, and the page then shows it.
  await phone.tap('取消退款')
  await phone.sees('已退款')
  await expect(phone.front.getByText('取消退款')).toHaveCount(0)
  await expect(phone.front.getByText('付款成功')).toHaveCount(0)
})

test('a buyer asks for a refund of second-hand goods with a reason and a picture', async ({
  phone,
  service,
}) => {
  // 小满 has paid for this bear and not received it yet.
  await phone.open('/pages/mine/refund?id=7001&optype=6')
  await phone.tap('提交')
  await phone.sees('请选择退款理由')
  await phone.tap('商品与描述不符')
  await phone.tap('提交')
  await phone.sees('请填写您的退款理由描述')
  await phone.front.getByPlaceholder('请描述您的退款理由').fill('眼睛掉了一只')
  const asked = phone.page.waitForEvent('filechooser')
  await phone.front.getByRole('button', { name: '添加图片' }).tap()
  await (await asked).setFiles('public/static/image/star/cover.png')
  await expect(phone.front.getByText('1/9')).toBeVisible()
  await phone.tap('提交')
  await phone.sees('退款申请提交成功')
  expect((await service.desk('tickets'))[0]!.text).toContain('小满 → 一只栗子 · 商品与描述不符')

  // The request can be withdrawn while its ticket is refused.
  await phone.open(`${LIST}?current=2`)
  await rows(phone).filter({ hasText: '小熊' }).getByText('查看详情').tap()
  const end = await service.refuse('/hcenter/event/detail')
  await phone.tap('退款进度')
  const retry = '退款理由加载失败，点此重试'
  await phone.sees(retry)
  await phone.sees('撤销退款')
  await end()
  await phone.tap(retry)
  await phone.sees('退款理由：眼睛掉了一只')
})

test.describe('in another time zone', () => {
  test.use({ timezoneId: 'America/Los_Angeles' })

  test('a new order shows the local time of its purchase', async ({ phone }) => {
    const minute = () =>
      new Date().toLocaleString('sv-SE', { timeZone: 'America/Los_Angeles' }).slice(5, 16)
    await phone.open('/pages/other/kivbiPay')
    await phone.tap('¥10')
    await phone.tap('立刻充值')
    const before = minute()
    await phone.tap('立即支付')
    await phone.pay('完成')
    await phone.isOn('pages/mine/order')
    const times = new RegExp(`${before}|${minute()}`)
    await expect(rows(phone).first()).toContainText(times)
    await rows(phone).first().getByText('查看详情').tap()
    await phone.isOn('pages/mine/order/kivbi')
    await phone.sees(times)
  })
})
