import { expect, test, type Phone } from './phone'

const balance = async (phone: Phone) =>
  Number((await phone.front.locator('.balance b').innerText()).replaceAll(',', ''))

async function choosePackage(phone: Phone) {
  await phone.signIn()
  await phone.open('/pages/other/kivbiPay')
  await expect.poll(() => balance(phone)).toBeGreaterThan(0)
  await phone.tap('¥10')
  await phone.tap('立刻充值')
  await expect(phone.front.getByRole('dialog', { name: '支付' }).getByText('¥10')).toBeVisible()
}

/**
 * Opens the payment provider. The returned function pays there, as in another app: this one learns nothing of it.
 */
async function openProvider(phone: Phone) {
  const charge = phone.page.waitForRequest('**/phone/charge/*')
  await phone.front.getByRole('button', { name: /^(立即|确认)支付$/ }).tap()
  const url = (await charge).url()
  await expect(phone.page.getByRole('dialog', { name: '支付宝' })).toBeVisible()
  return () => fetch(url, { method: 'POST' })
}

test('purchased coins are added to the balance once, even after a restart', async ({
  phone,
  service,
}) => {
  await choosePackage(phone)
  const before = await balance(phone)
  const orders = (await service.desk('orders')).length
  const pay = phone.front.getByRole('button', { name: '立即支付' })
  // A double tap must pay only once.
  await pay.dispatchEvent('click')
  await pay.dispatchEvent('click')
  await phone.pay('完成')
  await phone.sees('支付成功...')
  await phone.isOn('pages/mine/order')
  expect((await service.desk('orders')).length).toBe(orders + 1)

  await phone.goBack()
  await expect.poll(() => balance(phone)).toBe(before + 110)
  await phone.reload()
  await expect.poll(() => balance(phone)).toBe(before + 110)
})

test('a cancelled payment leaves an unpaid order', async ({ phone, service }) => {
  await choosePackage(phone)
  const before = await balance(phone)
  await phone.tap('立即支付')
  await phone.pay('取消')
  await phone.sees('支付已取消')
  expect((await service.desk('orders'))[0]!.text).toMatch(/Kiv币充值 ¥10 · 待付款/)
  expect(await balance(phone)).toBe(before)
})

test('no order is created if the phone does not support the payment method', async ({
  phone,
  service,
}) => {
  await service.operate('offers', '切换', { id: 'payment/wxpay' })
  const orders = await service.desk('orders')
  await choosePackage(phone)
  await phone.front.getByText('微信').tap()
  await phone.tap('立即支付')
  await phone.sees('该支付方式无法使用哟')
  expect(await service.desk('orders')).toEqual(orders)
})

test('a checkout that is reopened creates one order, and a lost payment confirmation is looked up', async ({
  phone,
  service,
}) => {
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  await phone.page.route('**/payment/build', (route) => held.then(() => route.continue()))
  await choosePackage(phone)
  const before = await balance(phone)
  const orders = (await service.desk('orders')).length
  await phone.tap('立即支付')
  await phone.tapAt(180, 90)
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  await phone.tap('立刻充值')
  await phone.tap('立即支付')
  await phone.sees('订单提交中...')

  await service.operate('confirmations', '丢失')
  answer()
  await phone.pay('完成')
  await phone.sees('支付成功...')
  await phone.isOn('pages/mine/order')
  await expect(phone.page.getByRole('dialog', { name: '支付宝' })).toHaveCount(0)
  expect((await service.desk('orders')).length).toBe(orders + 1)
  await phone.goBack()
  await expect.poll(() => balance(phone)).toBe(before + 110)
})

test('a user who has paid can load the result again if the service was busy', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/market/detail?idstr=musical-notes-5es')
  await phone.tap('立刻购买')
  await openProvider(phone)
  const recover = await service.refuse('/user/order/detail')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
  const again = phone.front.getByRole('button', { name: '重试' })
  await expect(again).toBeVisible()
  await recover()
  await again.tap()
  await phone.sees(/^实付：/)
})

test('a payment with an unknown result is shown as paid only once it is confirmed', async ({
  phone,
  service,
}) => {
  await phone.page.clock.install()
  await choosePackage(phone)
  await phone.payUnheard()
  await phone.sees('支付结果确认中')
  await expect(phone.front.getByText('支付成功')).toHaveCount(0)

  await phone.interceptNext('**/user/order/detail', (route) => route.fulfill())
  await phone.reload()
  await phone.sees('订单没有加载成功')
  await phone.tap('重试')
  await phone.sees('支付结果确认中')
  const [order] = await service.desk('orders')
  await service.operate('orders', '到账', { id: order!.id })
  await phone.tap('刷新')
  await phone.sees('实付：¥10')
})

/** Buys one piece of the goods on the current page. */
async function buyOne(phone: Phone) {
  await phone.tap('立刻购买')
  await phone.front.getByRole('dialog').locator('.van-stepper__plus').first().tap()
  await phone.tap('结算')
}

for (const { what, path, choose, orders } of [
  {
    what: 'a project, whose checkout closes itself',
    path: 'pages/idols/detail?id=6',
    choose: buyOne,
    orders: 'pages/mine/order',
  },
  {
    what: 'goods of the mall',
    path: 'pages/mall/detail?id=1',
    choose: buyOne,
    orders: 'pages/mine/order',
  },
  {
    what: 'pomelos, whose orders have their own list',
    path: 'pages/activity/welfare/detail?s=801',
    async choose(phone: Phone) {
      await phone.tap('参与TA发起的拼团')
      await phone.tap('结算')
    },
    orders: 'pages/activity/welfare/orders',
  },
]) {
  test(`a user who returns to a restarted app is told that they have paid for ${what}`, async ({
    phone,
    service,
  }) => {
    await service.beStrict()
    await phone.signIn()
    await phone.open(`/${path}`)
    await choose(phone)
    // The total includes the postage to the user's address.
    await phone.settles()
    const payOutside = await openProvider(phone)
    await payOutside()
    await phone.reload()
    await phone.sees('支付成功...')
    await phone.isOn('pages/paysuccess')
    await phone.sees(/实付/)
    await phone.tap('查看订单')
    await phone.isOn(orders)
    await phone.goBack()
    await phone.isOn(path.split('?')[0]!)
  })
}

test('a payment is reported once and only to its user, however long the service is unreachable', async ({
  phone,
  service,
}) => {
  await choosePackage(phone)
  const before = await balance(phone)
  const payOutside = await openProvider(phone)
  await payOutside()
  const restore = await phone.intercept('**/user/order/detail', (route) => route.abort())
  await phone.reload()
  const lookup = () => phone.page.waitForRequest('**/user/order/detail')
  await lookup()
  await phone.reload()
  await lookup()
  await phone.settles()
  restore()

  const signInAgain = async (account: string) => {
    await service.endSessions()
    await phone.reload()
    await phone.tap('登录')
    await phone.typeSignIn(account)
    await phone.isOn('pages/other/kivbiPay')
  }
  await signInAgain('13800000002')
  await phone.settles()
  await signInAgain('13800000001')
  await phone.isOn('pages/paysuccess')
  await phone.sees('实付：¥10')
  await phone.goBack()
  await expect.poll(() => balance(phone)).toBe(before + 110)
})

test('a user whose bank confirms a payment late learns it before they pay again', async ({
  phone,
  service,
}) => {
  await phone.page.clock.install()
  await choosePackage(phone)
  const payOutside = await openProvider(phone)
  let lookups = 0
  phone.page.on('response', (response) => {
    if (response.url().endsWith('/user/order/detail')) lookups++
  })
  await phone.reload()
  const stopsLooking = async () => {
    await phone.page.clock.runFor(4000)
    return lookups
  }
  await expect.poll(stopsLooking).toBe(5)
  await payOutside()
  const orders = (await service.desk('orders')).length
  await phone.tap('¥10')
  await phone.tap('立刻充值')
  await phone.tap('立即支付')
  await phone.sees('上一笔订单已支付，请勿重复付款')
  await phone.isOn('pages/paysuccess')
  await phone.sees('实付：¥10')
  await phone.goBack()
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  expect(await service.desk('orders')).toHaveLength(orders)

  await phone.returnToApp()
  await phone.settles()
  await phone.page.clock.runFor(4000)
  await phone.isOn('pages/other/kivbiPay')
})

/** Restarts the app after a payment in another app. The returned function lets it learn of the payment. */
async function restartPaid(phone: Phone) {
  await phone.page.clock.install()
  await choosePackage(phone)
  const payOutside = await openProvider(phone)
  await payOutside()
  const answer = await phone.holdAnswer('**/user/order/detail')
  await phone.reload()
  return async () => {
    answer()
    await phone.sees('支付成功...')
    await phone.page.clock.runFor(6000)
  }
}

test('the result of an earlier payment is not taken for that of the next order, which can then be paid', async ({
  phone,
}) => {
  const learn = await restartPaid(phone)
  await phone.follow('/pages/idols/detail?id=1')
  await buyOne(phone)
  await phone.front.getByPlaceholder('必填备注').fill('小满')
  await learn()
  await phone.tap('确认支付')
  await phone.sees('上一笔订单已支付，请勿重复付款')
  // The user leaves the result before it has loaded.
  await phone.holdAnswer('**/user/order/detail')
  await phone.isOn('pages/paysuccess')
  await phone.goBack()
  await phone.tap('确认支付')
  await phone.pay('完成')
  await phone.sees('支付成功,感谢您的支持.')
})

test('the result of an earlier payment waits until a form has been sent', async ({ phone }) => {
  const learn = await restartPaid(phone)
  await phone.follow('/pages/star/anony/add')
  await phone.front.getByPlaceholder('请写一个有吸引力的小标题').fill('散场后的夜路')
  await phone.front.getByPlaceholder('这一刻的想法...').fill('有人同路吗')
  await phone.sees('月亮背面的人')
  const arrive = await phone.holdAnswer('**/anonymous/dopost')
  await phone.tap('发表')
  await learn()
  await phone.isOn('pages/star/anony/add')
  arrive()
  await phone.sees('发布成功')
  await phone.isOn('pages/paysuccess')
  await phone.goBack()
  await phone.isOn('pages/other/kivbiPay')
})

test('a cancelled payment keeps card, address and remark, and the card can be used for other goods', async ({
  phone,
}) => {
  await phone.signIn()
  const sheet = phone.front.getByRole('dialog').last()
  const buy = async (title: string) => {
    await phone.open('/pages/mall/list')
    await phone.front.getByPlaceholder('搜索商品名称').fill(title)
    await phone.front.getByPlaceholder('搜索商品名称').press('Enter')
    await phone.tap(title)
    await phone.tap('立刻购买')
    await sheet.locator('.van-stepper__plus').tap()
    await sheet.getByText('结算').tap()
  }
  await buy('应援色针织围巾')
  await sheet.getByRole('textbox').first().fill('均码')
  await sheet.getByText('收件管理').tap()
  await phone.tap(/文一西路/)
  await sheet.getByText('技能卡', { exact: true }).tap()
  await phone.tap('商城九折卡')
  await phone.tap('确认使用')
  const sum = await sheet.getByText('总计').locator('..').innerText()
  await phone.tap('立即支付')
  await phone.pay('取消')
  await phone.sees('支付已取消')
  await expect(sheet.getByRole('textbox').first()).toHaveValue('均码')
  await expect(sheet).toContainText('文一西路')
  await expect(sheet).toContainText('抵扣')
  expect(await sheet.getByText('总计').locator('..').innerText()).toBe(sum)

  // The unpaid order doesn't block the card.
  await buy('向日葵徽章')
  await sheet.getByText('技能卡', { exact: true }).tap()
  await phone.tap('商城九折卡')
  await phone.tap('确认使用')
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
})

test('the remark of a buyer is kept when the checkout closes, but not for the next order', async ({
  phone,
}) => {
  await phone.signIn()
  const sheet = phone.front.getByRole('dialog')
  const choose = async (checkOut: string) => {
    await phone.tap('立刻购买')
    await sheet.locator('.van-stepper__plus').tap()
    await phone.tap(checkOut)
  }
  const writeAndPay = async (checkOut: () => Promise<void>, text: RegExp) => {
    const remark = sheet.getByPlaceholder(text)
    await checkOut()
    await remark.fill('小满收')
    await sheet.getByRole('button', { name: '关闭' }).tap()
    await checkOut()
    await expect(remark).toHaveValue('小满收')
    // The postage depends on the address.
    await expect(sheet.getByText('加载中...')).toHaveCount(0)
    await phone.tap('立即支付')
    await phone.pay('完成')
    await expect(sheet).toHaveCount(0)
    await phone.page.waitForURL(/paysuccess|mine/)
    await phone.goBack()
    await checkOut()
    await expect(remark).toHaveValue('')
  }

  await phone.open('/pages/mall/detail?id=2')
  await writeAndPay(() => choose('结算'), /尺码/)

  await phone.open('/pages/market/list?s=生日限定玩偶')
  await phone.tap('林夏生日限定玩偶')
  await writeAndPay(() => choose('立刻付款'), /备注/)

  await phone.open('/pages/index/kmall')
  await phone.front.getByPlaceholder('请输入数量').fill('2')
  await phone.front.getByPlaceholder('请输入运费').fill('10')
  await writeAndPay(() => phone.tap('确认支付'), /备注/)
})
