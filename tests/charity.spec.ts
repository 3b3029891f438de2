/*
 * Covers donations through each kind of payment: a channel with a fee, a transfer that staff
 * approve, and a station's own wallet. `give` opens the sheet, sets the shares and continues to
 * the payment, where `chooseStar` names the star. `sumFor` reads the project page, so a test that
 * needs a difference calls it before and after. The amounts follow from the price of a share, 20
 * for `SHELVES` and 15 for `CAT_FOOD`.
 */
import { expect, picture, test, type Phone } from './phone'

const SHELVES = '/pages/benefit/detail?id=8'
const CAT_FOOD = '/pages/benefit/detail?id=2'

const sheet = (phone: Phone) => phone.front.getByRole('dialog')

/** Chooses the number of shares and continues to the payment. */
async function give(phone: Phone, shares: number) {
  await phone.tap('公益捐赠')
  await sheet(phone).getByRole('spinbutton').fill(String(shares))
  await phone.tap('确定')
}

async function chooseStar(phone: Phone, star: string) {
  await sheet(phone).getByLabel('关联明星').tap()
  await phone.tap(star)
  await phone.tap('确认')
}

/** Returns the donations to a project in the name of a star, as shown on its page. */
const sumFor = async (phone: Phone, star: string) => {
  const column = phone.front.getByRole('listitem').filter({ hasText: star })
  // The sign and the commas have to go, or `Number` would return `NaN`: ¥1,260 becomes 1260.
  return Number((await column.locator('small').first().innerText()).replace(/[¥,]/g, ''))
}

test('a fan finds a charity project, donates in the name of a star, and pays the order later', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open(SHELVES)
  // The sample data may already hold donations for this star, so the end of the test compares with
  // this sum.
  const before = await sumFor(phone, '林夏')

  await phone.open('/pages/benefit/index')
  await phone.filter('公益类型', '教育助学')
  await phone.isOn('pages/benefit/list')
  await phone.tap('山区图书角')
  await give(phone, 3)
  await phone.tap('立即支付')
  await phone.sees('请选择支付渠道哟!')

  await phone.tap('支付宝')
  // Three shares cost 60, and the fee is 0.6% of that.
  await expect(sheet(phone)).toContainText('手续费 ¥0.36')
  await expect(sheet(phone)).toContainText('¥60.36')
  await phone.tap('技能卡')
  await phone.tap('十元代金卡')
  await phone.tap('确认使用')
  // The card takes off 10 before the fee is worked out: 50 + 0.30 = 50.30. The second sum is the
  // price without the card, 60 + 0.30, and follows without a space.
  await expect(sheet(phone)).toContainText('¥50.30¥60.30')
  await phone.tap('立即支付')
  await phone.sees('请选择关联明星')
  await chooseStar(phone, '林夏')
  await phone.tap('立即支付')
  await phone.sees('请填写邮箱地址')
  await phone.fill({ 邮箱地址: 'xiaoman@zelvo.example' })
  await phone.tap('立即支付')
  // The order exists although the payment was cancelled. It keeps the card's discount, as the
  // later payment of 50.30 shows.
  await phone.pay('取消')
  await phone.sees('支付已取消')

  await phone.open('/pages/mine/order')
  await phone.front.getByRole('article').first().getByText('查看详情').tap()
  await phone.isOn('pages/benefit/order')
  await phone.tap('重新付款¥50.30')
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
  await phone.goBack()
  await phone.sees('已付款')
  await phone.open(SHELVES)
  // The project is credited with the full 60. Neither the discount nor the fee changes that.
  expect(await sumFor(phone, '林夏')).toBe(before + 60)
})

test('an anonymous donation by transfer counts once staff approve it, and shows no name', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000002')
  await phone.open(CAT_FOOD)
  // Three shares are below this project's minimum of five, so the sheet stays open for a
  // correction.
  await give(phone, 3)
  await phone.sees('该公益最低5份起预定.')
  await phone.toggleSwitch('匿名捐赠')
  await sheet(phone).getByRole('spinbutton').fill('5')
  // The order would be refused after the money was sent.
  await phone.fill({ 捐赠备注: '长'.repeat(5001) })
  await phone.tap('确定')
  await phone.sees('捐赠备注不能超过5000字')
  await phone.fill({ 捐赠备注: '给孩子们' })
  await phone.tap('确定')
  await phone.tap('转账截图')
  await expect(sheet(phone)).not.toContainText('手续费')
  await chooseStar(phone, '林夏')
  await phone.tap('立即支付')
  await phone.isOn('pages/benefit/transfer')
  await phone.sees('¥75')
  const star = phone.front.getByLabel('关联明星')
  await expect(star).toHaveValue('林夏')
  // The phone discards the app while the donor makes the transfer.
  await star.tap()
  await phone.isOn('pages/star/starList')
  // Reloading here, on the list of stars, loses whatever is only in memory. The choice still has
  // to reach the transfer form, and the second reload checks that it is kept there as well.
  await phone.reload()
  await phone.tap('陆鸣溪')
  await phone.tap('确认')
  await expect(star).toHaveValue('陆鸣溪')
  await phone.reload()
  await expect(star).toHaveValue('陆鸣溪')
  await phone.sees('给孩子们')
  await phone.sees('转账支付宝：')
  await phone.tap('提交审核')
  await phone.sees('请上传转账截图')
  await phone.pickFiles('上传', await picture())
  await phone.tap('提交审核')
  await phone.sees('转账截图资料提交成功')
  await phone.isOn('pages/mine/order')
  await expect(phone.front.getByRole('article').first()).toContainText('审核中')

  const [order] = await service.desk('orders')
  await service.operate('orders', '通过', { id: order!.id })
  await phone.open(CAT_FOOD)
  // Five shares of 15. The star had no donations to this project before, so the sum is exact.
  expect(await sumFor(phone, '陆鸣溪')).toBe(75)
  await phone.open('/pages/benefit/juser?id=13')
  // Seeing the anonymous entry first makes sure the list has loaded before the name is ruled out.
  await phone.sees('匿名用户')
  await expect(phone.front).not.toContainText('栗子')
})

test('a station donates money that its own project has raised', async ({ phone, service }) => {
  await phone.signIn('13800000003')
  await phone.open(CAT_FOOD)
  await give(phone, 5)
  await phone.tap('我的钱包')
  await chooseStar(phone, '林夏')
  await phone.tap('立即支付')
  // This project needs a delivery address, which the station doesn't have, so the test moves on to
  // the one that asks for an email address.
  await phone.sees('请添加收货地址')

  await phone.open(SHELVES)
  await give(phone, 3)
  await phone.tap('我的钱包')
  // The star chosen for the other project is already filled in, although that donation was never
  // completed.
  await expect(sheet(phone).getByLabel('关联明星')).toHaveValue('林夏')
  await phone.fill({ 邮箱地址: 'linxia@zelvo.example' })
  await phone.tap('立即支付')
  await phone.sees('¥60')
  await phone.front.getByRole('radio').first().tap()
  await phone.tap('结算')
  await sheet(phone).getByRole('button', { name: '确定' }).tap()
  await phone.sees('下单成功,等待管理员审核')
  const [asked] = await service.desk('withdrawals')
  // Paying out the withdrawal is what completes the order.
  await service.operate('withdrawals', '打款', { id: asked!.id })
  await phone.open('/pages/mine/order')
  await expect(phone.front.getByRole('article').first()).toContainText('已付款')
})

test('a donor cannot pay through a channel until its fee is loaded', async ({ phone }) => {
  await phone.signIn()
  let answer = () => {}
  // The promise runs its function at once, so `answer` is the real `resolve` before the route is
  // set up. The request for the fees then waits until `answer` is called.
  const held = new Promise<void>((resolve) => (answer = resolve))
  await phone.page.route('**/benefit/config', (route) => held.then(() => route.continue()))
  await phone.open(SHELVES)
  await give(phone, 3)
  await phone.tap('支付宝')
  await chooseStar(phone, '林夏')
  await phone.fill({ 邮箱地址: 'xiaoman@zelvo.example' })
  await phone.tap('立即支付')
  await phone.sees('目前网络拥堵,请重试哟!')
  answer()
  // The fee appears in the open sheet, without a reload.
  await expect(sheet(phone)).toContainText('手续费 ¥0.36')
})

test('each page keeps its own charity project, and the list keeps its filter', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open(SHELVES)
  await phone.tap('公益捐赠')
  await sheet(phone).getByRole('spinbutton').fill('4')
  // Going back closes the sheet and stays on the project. The four shares have to survive this and
  // the visits to other pages.
  await phone.goBack()
  await phone.tap('大凉山 · 热乎午餐')
  await phone.tap('春芽助学计划')
  await phone.isOn('pages/benefit/organization')
  const projects = phone.front.getByRole('button', { name: /¥/ })
  // More projects load as the last one comes into view. The short timeout lets each attempt scroll
  // again instead of waiting for a list that has stopped growing.
  await expect(async () => {
    await projects.last().scrollIntoViewIfNeeded()
    await expect(projects).toHaveCount(25, { timeout: 200 })
  }).toPass()
  // Once back to the second project, and once more to the first.
  await phone.goBack()
  await phone.goBack()
  await expect(phone.front.locator('footer')).toContainText('¥20')
  await phone.tap('公益捐赠')
  await phone.tap('确定')
  // Four shares of 20, so the number typed earlier was kept.
  await expect(sheet(phone)).toContainText('捐赠金额¥80')

  await phone.open('/pages/benefit/index')
  await phone.front.getByRole('button', { name: '捐赠金额' }).tap()
  await phone.front.getByPlaceholder('最小金额').fill('10')
  await phone.front.getByPlaceholder('最大金额').fill('100')
  await phone.filter('公益范围', '华东', '华北')
  await phone.isOn('pages/benefit/list')
  // An array has to match in number and order, so a fourth project would fail the test.
  await expect(projects).toHaveText([/流浪猫口粮/, /沙地梭梭林/, /老人的一顿热饭/])
  await phone.front.getByRole('button', { name: '公益范围' }).tap()
  // Pressed buttons in hidden parts of the page are left out, as only the open filter counts.
  const chosen = phone.front.getByRole('button', { pressed: true }).locator('visible=true')
  await expect(chosen).toHaveText(['华东', '华北'])
})
