import { expect, test } from './phone'

test('a user buys goods within their stock and purchase limits, and pays for shipping', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open()
  await phone.page.getByRole('navigation').getByText('集市').tap()
  await phone.front.getByRole('tab', { name: '自营' }).tap()
  await phone.front.getByRole('tab', { name: '应援物' }).tap()
  await phone.tap('向日葵徽章')
  await phone.isOn('pages/mall/detail')

  const buy = async () => {
    await phone.tap('立刻购买')
    await expect(sheet.getByText('购买数量')).toBeVisible()
  }
  const sheet = phone.front.getByRole('dialog')
  const more = sheet.locator('.van-stepper__plus')
  await buy()
  await more.tap()
  await more.tap()
  await sheet.getByText('小太阳').tap()
  await more.tap()
  await expect(sheet).toContainText('¥24.80')
  await sheet.getByText('绝版月亮').tap()
  await sheet.getByRole('spinbutton').fill('10')
  await phone.sees('商品库存不足,无法增加了哟!')
  await expect(sheet.getByRole('spinbutton')).toHaveValue('0')
  await sheet.getByText('结算').tap()
  await expect(sheet).toContainText('运费¥6')
  await expect(sheet).toContainText('总计¥30.80')
  await sheet.getByText('技能卡', { exact: true }).tap()
  await phone.tap('商城九折卡')
  await phone.tap('确认使用')
  await sheet.getByText('立即支付').tap()
  await expect(phone.page.getByRole('dialog', { name: '支付宝' })).toContainText('27.72')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
  await phone.goBack()
  await expect(phone.front).toContainText('已售件数3')

  // Each user can buy at most two of the limited edition.
  await buy()
  await sheet.getByText('限定星星').tap()
  await sheet.getByRole('spinbutton').fill('3')
  await phone.sees('已达限购上限,不允许购买更多了哟!')
  const [paid] = await service.desk('orders')
  await service.operate('orders', '退款', { id: paid!.id })
  await phone.reload()
  await expect(phone.front).toContainText('已售件数0')
})

test('a buyer who pays before the postage is known has to agree to the new total', async ({
  phone,
  service,
}) => {
  // Such a service doesn't know which total the buyer has seen.
  await service.beStrict()
  await phone.signIn()
  await phone.open('/pages/mall/detail?id=2')
  const sheet = phone.front.getByRole('dialog')
  const answer = await phone.holdAnswer('**/user/address/lists')
  await phone.tap('立刻购买')
  await sheet.locator('.van-stepper__plus').tap()
  await sheet.getByText('结算').tap()
  await sheet.getByPlaceholder(/尺码/).fill('均码')
  await expect(sheet).toContainText('总计¥69')
  await phone.tap('立即支付')
  answer()
  await phone.sees('价格有变动，请确认后重新付款')
  await expect(sheet).toContainText('总计¥75')
  await phone.tap('立即支付')
  await expect(phone.page.getByRole('dialog', { name: '支付宝' })).toContainText('¥75.00')
})

test('a buyer has to fill in the required remarks, and a subscription to a shop is kept', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open('/pages/mall/list')
  await phone.front.getByPlaceholder('搜索商品名称').fill('围巾')
  await phone.front.getByPlaceholder('搜索商品名称').press('Enter')
  await phone.tap('应援色针织围巾')
  await phone.tap('立刻购买')
  const sheet = phone.front.getByRole('dialog')
  await sheet.locator('.van-stepper__plus').tap()
  await sheet.getByText('结算').tap()
  await sheet.getByText('立即支付').tap()
  await phone.sees("请填写'尺码'备注信息，此信息为必填")

  await phone.open('/pages/mall/shop?id=2')
  await expect(phone.front).toContainText('订阅 7')
  await phone.tap('+订阅')
  await expect(phone.front).toContainText('订阅 8')
  await phone.reload()
  await expect(phone.front.getByRole('button', { name: '已订阅' })).toBeVisible()
  const other = await phoneOf('13800000002')
  await other.open('/pages/mall/shop?id=2')
  await expect(other.front.getByRole('button', { name: '+订阅' })).toBeVisible()
})

test('a buyer can change an order until it is shipped, and can track an archived one', async ({
  phone,
  service,
}) => {
  // This user's address is in 西藏.
  await phone.signIn('13800000002')
  await phone.open('/pages/mall/detail?id=1')
  const sheet = phone.front.getByRole('dialog')
  await phone.tap('立刻购买')
  await sheet.locator('.van-stepper__plus').tap()
  await sheet.getByText('结算').tap()
  await expect(sheet).toContainText('运费¥15')
  await sheet.getByText('立即支付').tap()
  await phone.pay('完成')
  await phone.tap('查看订单')
  await phone.front.getByText('查看详情').first().tap()
  await phone.isOn('pages/mall/order')

  await phone.tap('附加备注')
  await sheet.getByRole('textbox').fill('放在门口')
  await sheet.getByText('确定').tap()
  await phone.sees('订单备注修改成功!')
  const askBack = async () => {
    await phone.tap('申请退款')
    await sheet.getByRole('textbox').fill('买错了')
    await sheet.getByText('确定').tap()
    await phone.sees('申请成功,等待粉丝站审核.')
  }
  await askBack()
  await phone.tap('取消退款')
  await phone.sees('订单取消退款操作成功.')
  await askBack()
  const [asked] = await service.desk('orders')
  await service.operate('orders', '同意退款', { id: asked!.id })
  await phone.reload()
  await expect(phone.front).toContainText('付款状态已退款')
  await expect(phone.front).toContainText('放在门口')

  const old = (await service.desk('orders')).find(({ text }) => /栗子.*应援灯.*已付款/.test(text))!
  await phone.open('/pages/mine/order')
  const row = phone.front.getByRole('article').filter({ hasText: '官方应援灯' }).first()
  await row.getByText('查看详情').tap()
  await expect(phone.front.getByText('修改地址')).toBeVisible()
  await service.operate('orders', '发货', { id: old.id })
  await phone.reload()
  await phone.front.getByRole('button', { name: '查看物流' }).tap()
  await phone.isOn('pages/mine/logistics')
  await expect(phone.front).toContainText('发货状态：已发货')
  await phone.goBack()
  await expect(phone.front.getByText('修改地址')).toHaveCount(0)
})
