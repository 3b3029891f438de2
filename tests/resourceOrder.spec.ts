import { expect, Phone, test, type Service } from './phone'

const CART = '/pages/resource/cart'
const PICTURE = 'public/static/image/star/cover.png'

const STATION = '人民广场站 12 封灯箱'
const SHELTER = '天河路 候车亭灯箱'
const SCREEN = '春熙路 户外大屏'

const card = (phone: Phone, title: string) =>
  phone.front.getByRole('article').filter({ hasText: title })

const day = (ahead: number) =>
  new Date(Date.now() + ahead * 86_400_000)
    .toLocaleDateString('sv-SE', { timeZone: 'Asia/Shanghai' })
    .replaceAll('-', '/')

/** Opens the cart with these placements in it: three days each, with a wrong stored price. */
async function openCart(phone: Phone, service: Service, ...titles: string[]) {
  const shop = await service.desk('resources')
  const cart = titles.map((title) => ({
    id: shop.find(({ text }) => text.includes(title))!.id,
    title,
    price: 1,
    nums: title === SHELTER ? 2 : 1,
    iscdate: 0,
    reserve: `${day(9)}~${day(11)}`,
    days: 3,
    remark: '',
  }))
  await phone.page.addInitScript((entries) => {
    if (sessionStorage.getItem('cart')) return
    sessionStorage.setItem('cart', '1')
    localStorage.setItem('dzShopping', entries)
  }, JSON.stringify(cart))
  await phone.open(CART)
}

const badge = (phone: Phone, count: number) =>
  expect(phone.front.getByRole('button', { name: `购物车 ${count}` })).toBeVisible()

async function sendScreenshot(phone: Phone) {
  const asked = phone.page.waitForEvent('filechooser')
  await phone.tap('上传')
  await (await asked).setFiles(PICTURE)
  await phone.tap('提交审核')
}

async function openNewestOrder(phone: Phone) {
  await phone.open('/pages/mine/order')
  await phone.front.getByText('查看详情').first().tap()
  await phone.isOn('pages/resource/order')
}

test('a user books a placement, pays for it, and then provides its text and picture', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  const { id } = (await service.desk('resources')).find(({ text }) => text.includes(SHELTER))!
  await phone.open(`/pages/resource/detail?id=${id}`)
  await phone.tap('加入购物车')
  await phone.tap('投放时间')
  // The days cross the end of a month.
  const month = phone.front.locator('section')
  await month.nth(1).getByRole('button').last().tap()
  await month.nth(2).getByRole('button').nth(1).tap()
  await phone.front.getByRole('button', { name: '确定' }).tap()
  await phone.sees('(3天)')
  await phone.front.getByRole('spinbutton').fill('2')
  await phone.tap('确定')
  await badge(phone, 1)
  await phone.front.getByRole('button', { name: '购物车 1' }).tap()

  await phone.sees('小计：¥588')
  await phone.tap('全选')
  await phone.tap('结算')
  await expect(phone.front.getByRole('dialog')).toContainText('¥588')
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.sees('支付成功...')
  await phone.isOn('pages/paysuccess')
  await phone.sees('实付：¥588')
  const number = await phone.front.getByText(/^\d{20}$/).textContent()
  await phone.goBack()
  await phone.sees('购物车空空如也~')

  await phone.open('/pages/mine/order')
  await expect(phone.front.getByRole('article').first()).toContainText(number!)
  await expect(phone.front.getByRole('article').first()).toContainText('已付款')
  await openNewestOrder(phone)
  await phone.tap('应援文字')
  await phone.tap('确定')
  await phone.sees('请输入备注信息')
  await phone.front.getByRole('dialog').getByRole('textbox').fill('<b>生日快乐')
  await phone.tap('确定')
  await phone.sees('备注信息修改成功')
  const asked = phone.page.waitForEvent('filechooser')
  await phone.tap('上传')
  await (await asked).setFiles(PICTURE)
  await phone.sees('媒体信息上传成功')
  await phone.tap('负责管家')
  await phone.tap(/小V/)
  await phone.sees('客服选择成功')

  const [material] = await service.desk('materials')
  await service.operate('materials', '通过', { id: material!.id })
  await phone.reload()
  await phone.sees('<b>生日快乐')
  await phone.sees('小V')
  await expect(phone.front.getByRole('button', { name: '已上传' })).toBeDisabled()
})

test('a user who has paid an order on another phone is not charged again', async ({
  phone,
  service,
  phoneOf,
}) => {
  await phone.signIn()
  await openCart(phone, service, STATION)
  await phone.tap('全选')
  await phone.tap('结算')
  await phone.tap('立即支付')
  await phone.pay('取消')
  await phone.sees('支付已取消')
  const orders = await service.desk('orders')

  const other = await phoneOf('13800000001')
  await openNewestOrder(other)
  await other.tap('重新付款¥14,400')
  await other.tap('立即支付')
  await other.pay('完成')
  await other.isOn('pages/paysuccess')
  await phone.tap('立即支付')
  await phone.sees('该订单已支付，请勿重复付款')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  expect(await service.desk('orders')).toHaveLength(orders.length)
})

test('an open checkout does not charge for an item that was ordered in another window', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await openCart(phone, service, STATION, SHELTER)
  await phone.tap('全选')
  await phone.tap('结算')
  await phone.sees('立即支付')

  const other = await new Phone(await phone.page.context().newPage(), service).watch()
  await other.open(CART)
  await card(other, STATION).getByRole('checkbox').tap()
  await other.tap('结算')
  await other.tap('立即支付')
  await other.pay('完成')
  await other.isOn('pages/paysuccess')
  const orders = await service.desk('orders')

  await phone.tap('立即支付')
  await phone.sees('购物车已变更，请重新结算')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  await expect(card(phone, STATION)).toHaveCount(0)
  await expect(card(phone, SHELTER)).toHaveCount(1)
  expect(await service.desk('orders')).toHaveLength(orders.length)
})

test('an item that is left out of an order stays in the cart, and both can be paid later', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await openCart(phone, service, STATION, SHELTER)
  await card(phone, SHELTER).getByRole('textbox').fill('朝东的一面')
  await phone.tap('结算')
  await phone.sees('请选择商品')
  await card(phone, STATION).getByRole('checkbox').tap()
  await phone.sees('已选(1)')
  await phone.tap('结算')
  await phone.tap('立即支付')
  await phone.pay('取消')
  await phone.sees('支付已取消')
  await expect(card(phone, STATION)).toHaveCount(0)
  await expect(card(phone, SHELTER).getByRole('textbox')).toHaveValue('朝东的一面')

  await openNewestOrder(phone)
  await phone.sees('待付款')
  await phone.tap('重新付款¥14,400')
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')

  await phone.open(CART)
  await phone.tap('全选')
  await phone.tap('结算')
  await phone.tap('转账截图')
  await phone.tap('立即支付')
  await phone.isOn('pages/resource/transfer')
  await phone.tap('提交审核')
  await phone.sees('请上传转账截图')
  // The service finds no transaction number. The next attempt uploads the screenshot again.
  const image = { thumb: '/upfile/eftimg/1.png', msg: '截图中没有转账单号' }
  await phone.interceptNext('**/upfile/main', (route) =>
    route.fulfill({ json: { code: 0, image } }),
  )
  await sendScreenshot(phone)
  await phone.sees('截图中没有转账单号')
  await phone.tap('提交审核')
  await phone.sees('转账截图资料提交成功')
  await phone.isOn('pages/mine/order')
  await expect(phone.front.getByRole('article').first()).toContainText('审核中')

  // Staff send the order back, and the user uploads another screenshot.
  const [order] = await service.desk('orders')
  await service.operate('orders', '退回', { id: order!.id })
  await phone.open('/pages/chat/sitemsg')
  await phone.front
    .getByRole('article')
    .filter({ hasText: '未查到您的转账' })
    .getByRole('button')
    .tap()
  await phone.isOn('pages/resource/order')
  await phone.tap('已经转账？联系客服退款')
  await phone.sees('您的应援小管家')
  await phone.goBack()
  await phone.tap('转账类型重新付款')
  // A user who leaves during the upload submits nothing.
  const arrive = await phone.holdAnswer('**/upfile/main')
  await sendScreenshot(phone)
  await phone.sees('转账截图上传中')
  await phone.goBack()
  await phone.sees('文件还在上传，再次返回将放弃上传')
  await phone.goBack()
  await expect(phone.page.getByText('文件还在上传')).toBeHidden()
  const stored = phone.page.waitForResponse('**/upfile/main')
  arrive()
  await stored
  await phone.settles()
  // The order is in review even if the user has closed the dialog before the response.
  await phone.tap('转账类型重新付款')
  const answer = await phone.holdAnswer('**/user/order/etfpay')
  const sent = phone.page.waitForRequest('**/user/order/etfpay')
  await sendScreenshot(phone)
  await sent
  await phone.goBack()
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  answer()
  await phone.sees('提交成功')
  await phone.sees('审核中')
  await expect(phone.front.getByText('删除订单')).toHaveCount(0)

  // Staff find the transfer while the provider's dialog is open. The provider then charges nothing.
  await service.operate('orders', '退回', { id: order!.id })
  await phone.reload()
  await phone.tap('重新付款¥588')
  await phone.tap('立即支付')
  await phone.page.getByRole('dialog', { name: '支付宝' }).waitFor()
  await service.operate('orders', '到账', { id: order!.id })
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
  await phone.sees('转账付款')
})

for (const [who, number, price, sum] of [
  ['a certified station pays the cooperation price', '13800000003', '¥4,200', '¥12,600'],
  ['a fan pays the normal price', '13800000002', '¥4,800', '¥14,400'],
] as const) {
  test(`${who}, in the cart and at the provider`, async ({ phone, service }) => {
    await phone.signIn(number)
    await openCart(phone, service, STATION)
    await phone.sees(price)
    await phone.tap('全选')
    await phone.tap('结算')
    await expect(phone.front.getByRole('dialog')).toContainText(sum)
    await phone.tap('立即支付')
    await expect(phone.page.getByRole('dialog', { name: '支付宝' })).toContainText(
      sum.replace(',', ''),
    )
  })
}

test('a discount card applies only to the open checkout, even with a withdrawn item in the cart', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  const shop = await service.desk('resources')
  const { id } = shop.find(({ text }) => text.includes(SHELTER))!
  await service.operate('resources', '下架', { id })
  await openCart(phone, service, STATION, SHELTER)
  await expect(card(phone, SHELTER)).toContainText('已下架')
  await expect(card(phone, SHELTER).getByRole('checkbox')).toBeDisabled()

  const sheet = phone.front.getByRole('dialog')
  const chooseCard = async () => {
    await phone.tap('结算')
    await phone.tap('技能卡')
    await phone.tap('应援八折卡')
    await phone.tap('确认使用')
    await expect(sheet).toContainText('¥14,300')
  }
  await phone.tap('全选')
  await chooseCard()
  await phone.tapAt(180, 90)
  await expect(sheet).toHaveCount(0)
  await phone.tap('结算')
  await expect(sheet).toContainText('¥14,400')
  await phone.tapAt(180, 90)
  await expect(sheet).toHaveCount(0)

  await chooseCard()
  await phone.tap('转账截图')
  const answer = await phone.holdAnswer('**/square/mine/vcards')
  await phone.tap('立即支付')
  await phone.sees('¥14,300')
  // The order is created, and uses the card and the days. The response is lost, and the phone discards the app.
  await phone.loseAnswer('**/resource/order/build')
  await sendScreenshot(phone)
  await phone.sees('未收到下单结果，请先在我的订单中查看')
  // The service answers only now whether the card can be used.
  answer()
  await phone.isOn('pages/mine/order')
  await phone.settles()
  await phone.reload()
  await phone.goBack()
  await phone.sees('¥14,300')
  await phone.tap('提交审核')
  await phone.sees('转账截图资料提交成功')
  // The transfer isn't offered again.
  await phone.reload()
  await phone.isOn('pages/mine/order')
  const [order, before] = await service.desk('orders')
  expect(order!.text).toContain('¥14300 · 审核中')
  expect(before!.text).not.toContain('审核中')
})

/** Books and pays for a placement as another user, for the same days as `openCart`. */
async function overtake(friend: Phone, service: Service, title: string) {
  await openCart(friend, service, title)
  await friend.tap('全选')
  await friend.tap('结算')
  await friend.tap('立即支付')
  await friend.pay('完成')
  await friend.isOn('pages/paysuccess')
}

test('a user whose day is taken or past has to choose another one before making a transfer', async ({
  phone,
  phoneOf,
  service,
}) => {
  await phone.signIn()
  await openCart(phone, service, SCREEN, STATION)
  await card(phone, STATION).getByRole('textbox').fill('蓝色海报')
  await phone.tap('全选')
  await overtake(await phoneOf('13800000002'), service, SCREEN)
  await phone.tap('结算')
  await phone.sees(`「${SCREEN}」投放时间已被预订`)
  await phone.sees('已选(1)')

  await card(phone, SCREEN).getByText('重新选择').tap()
  await phone.isOn('pages/resource/detail')
  const chooseDay = async (place: number) => {
    await phone.tap('加入购物车')
    await phone.tap('投放时间')
    await phone.front.locator('section').nth(2).getByRole('button').nth(place).tap()
    await phone.front.getByRole('button', { name: '确定' }).tap()
    await phone.sees('(1天)')
    await phone.tap('确定')
    await phone.sees('成功加入购物车')
    await phone.goBack()
    await phone.isOn('pages/resource/cart')
  }
  await chooseDay(20)
  await expect(card(phone, SCREEN).getByRole('checkbox')).toBeEnabled()
  await expect(card(phone, STATION).getByRole('textbox')).toHaveValue('蓝色海报')

  // The cart stays open until the days of both placements have passed.
  await phone.settles()
  await service.operate('clock', '快进', { hours: 24 * 100 })
  await phone.tap('全选')
  await phone.tap('结算')
  await phone.sees(`「${SCREEN}」投放时间已过`)
  await card(phone, STATION).getByText('移除').tap()
  await expect(phone.front.getByRole('article')).toHaveCount(1)
  await card(phone, SCREEN).getByText('重新选择').tap()
  await badge(phone, 1)
  await chooseDay(10)
  await phone.tap('全选')
  await phone.tap('结算')
  await phone.tap('转账截图')
  await phone.tap('立即支付')
  await phone.isOn('pages/resource/transfer')
  await sendScreenshot(phone)
  await phone.sees('转账截图资料提交成功')
})

test('a transfer is refused if its day, price or card has changed, and shows whom to contact for a refund', async ({
  phone,
  phoneOf,
  service,
}) => {
  await phone.signIn()
  await openCart(phone, service, SCREEN, SHELTER)
  await phone.tap('全选')
  await phone.tap('结算')
  await phone.tap('转账截图')
  await phone.tap('立即支付')
  await phone.isOn('pages/resource/transfer')
  await phone.sees('转账金额')
  // The page has to load while the day is still free.
  await phone.settles()
  await overtake(await phoneOf('13800000002'), service, SCREEN)
  await sendScreenshot(phone)
  await phone.sees(`「${SCREEN}」投放时间已被预订`)
  await phone.tap('已经转账？联系客服退款')
  await phone.sees('您的应援小管家')
  await phone.goBack()
  await expect(phone.front.getByText('提交审核')).toHaveCount(0)
  await phone.tap('返回修改')
  await phone.isOn('pages/resource/cart')
  await expect(card(phone, SCREEN)).toContainText('投放时间已被预订')

  // Only the other placement is left, and its price changes.
  await phone.tap('结算')
  await phone.tap('转账截图')
  await phone.tap('立即支付')
  await phone.sees('转账金额')
  await phone.settles()
  const ware = (await service.desk('prices')).find(({ text }) => text.includes(SHELTER))!
  await service.operate('prices', '涨价', { id: ware.id })
  await sendScreenshot(phone)
  await phone.sees('转账金额由¥588变为¥882')
  await phone.reload()
  await phone.sees('转账金额由¥588变为¥882')
  await expect(phone.front.getByText('提交审核')).toHaveCount(0)

  // The discount card expires before the screenshot is submitted.
  await phone.tap('返回修改')
  await phone.tap('全选')
  await phone.tap('结算')
  await phone.tap('技能卡')
  await phone.tap('十元代金卡')
  await phone.tap('确认使用')
  await phone.tap('转账截图')
  await phone.tap('立即支付')
  await phone.isOn('pages/resource/transfer')
  await phone.sees('¥872')
  // The page has to load the card while it is still valid.
  await phone.settles()
  await service.operate('clock', '快进', { hours: 24 * 4 })
  await sendScreenshot(phone)
  await phone.sees('转账金额由¥872变为¥882')
})

test('a transfer for an existing order does not change the cart, nor the page that is open later', async ({
  phone,
  service,
}) => {
  await phone.page.clock.install()
  await phone.signIn()
  await openCart(phone, service, STATION, SHELTER)
  await card(phone, STATION).getByRole('checkbox').tap()
  await phone.tap('结算')
  await phone.tap('立即支付')
  await phone.pay('取消')
  await expect(phone.front.getByRole('article')).toHaveCount(1)

  const [order] = await service.desk('orders')
  await phone.page.evaluate(() => {
    const list = [{ id: 1, title: '灯箱', price: 4800, days: 3, nums: 1 }]
    localStorage.setItem('dzPay', JSON.stringify({ list, price: '14400.00', resourceids: [1] }))
    localStorage.setItem('dzPaySurplus', '[]')
  })
  await phone.open(`/pages/resource/transfer?id=${order!.id}`)
  await phone.sees('城市：上海')
  await sendScreenshot(phone)
  await phone.sees('转账截图资料提交成功')
  await phone.open('/pages/resource/index')
  await phone.page.clock.runFor(3000)
  await phone.isOn('pages/resource/index')
  await badge(phone, 1)
  expect((await service.desk('orders'))[0]!.text).toContain('审核中')
})

test('a user who closes the checkout while the order is created does not order twice', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  const orders = (await service.desk('orders')).filter(({ text }) => text.includes('待付款')).length
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  await phone.page.route('**/resource/order/build', (route) => held.then(() => route.continue()))
  await openCart(phone, service, SHELTER, STATION)
  await card(phone, SHELTER).getByRole('checkbox').tap()
  await phone.tap('结算')
  await phone.tap('立即支付')
  await phone.tapAt(180, 90)
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  await phone.tap('结算')
  await phone.tap('立即支付')
  await phone.sees('订单提交中...')
  answer()
  await phone.pay('取消')
  await expect(card(phone, SHELTER)).toHaveCount(0)
  await expect(card(phone, STATION)).toHaveCount(1)
  const now = (await service.desk('orders')).filter(({ text }) => text.includes('待付款')).length
  expect(now).toBe(orders + 1)
})

test('an ordered item leaves the cart, even if the cart was reopened while the order was created', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  await phone.page.route('**/resource/order/build', (route) => held.then(() => route.continue()))
  await openCart(phone, service, SHELTER, STATION)
  await card(phone, STATION).getByRole('checkbox').tap()
  await phone.tap('结算')
  await phone.tap('立即支付')
  await phone.goBack()
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  await phone.front.getByRole('button', { name: '首页' }).tap()
  await phone.page.getByRole('navigation').getByText('应援').tap()
  await phone.front.getByRole('button', { name: '购物车 2' }).tap()
  await expect(card(phone, STATION)).toHaveCount(1)
  answer()
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
  await phone.goBack()
  await expect(phone.front.getByRole('article')).toHaveCount(1)
  await expect(card(phone, STATION)).toHaveCount(0)
})

test('a station whose sign-in ends while it submits a transfer can submit it again at its own price', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000003')
  await openCart(phone, service, STATION)
  await phone.tap('全选')
  await phone.tap('结算')
  await phone.tap('转账截图')
  await phone.tap('立即支付')
  await phone.isOn('pages/resource/transfer')
  const answer = await phone.holdAnswer('**/resource/order/build')
  const sent = phone.page.waitForRequest('**/resource/order/build')
  await sendScreenshot(phone)
  await sent
  await service.endSessions()
  answer()
  await phone.typeSignIn('13800000003')
  await phone.isOn('pages/resource/transfer')
  await expect(phone.front).toContainText('¥12,600')
  await expect(phone.front).not.toContainText('不要')
  await phone.tap('提交审核')
  await phone.sees('转账截图资料提交成功')
})

test('a cart can reload its prices after an error, and updates them when the user signs in', async ({
  phone,
  service,
}) => {
  await phone.interceptNext('**/resource/order/prices', (route) => route.fulfill())
  await openCart(phone, service, STATION)
  await phone.sees('网络不太稳定')
  await phone.tap('重试')
  await phone.fill({ 相关备注: '蓝色海报' })
  await phone.tap('全选')
  await phone.tap('结算')
  await phone.typeSignIn('13800000003')
  await phone.isOn('pages/resource/cart')
  // A certified station pays less.
  await phone.sees('总计：¥12,600')
  await expect(phone.front.getByLabel('相关备注')).toHaveValue('蓝色海报')
})

test('a cart is kept for its owner when the sign-in ends, and is not shown to another user', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await openCart(phone, service, STATION)
  await expect(card(phone, STATION)).toBeVisible()
  const signInAnew = async (account: string) => {
    await service.endSessions()
    await phone.returnToApp()
    // Any request may be the one that detects the end of the sign-in.
    await phone.page.waitForFunction(() => !localStorage.getItem('_TOKEN_'))
    await phone.tap('全选')
    await phone.tap('结算')
    await phone.typeSignIn(account)
  }
  await signInAnew('13800000001')
  await expect(card(phone, STATION)).toBeVisible()
  await signInAnew('13800000002')
  await phone.sees('购物车空空如也~')
})
