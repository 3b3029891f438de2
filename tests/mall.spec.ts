import { expect, test } from './phone'

test('goods of the mall are found, chosen within their limits, and paid with their freight', async ({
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
  await expect(sheet).toContainText('￥24.80')
  await sheet.getByText('绝版月亮').tap()
  await sheet.getByRole('spinbutton').fill('10')
  await phone.sees('商品库存不足,无法增加了哟!')
  await expect(sheet.getByRole('spinbutton')).toHaveValue('0')
  await sheet.getByText('结算').tap()
  await expect(sheet).toContainText('运费¥6.00')
  await expect(sheet).toContainText('总计¥30.80')
  await sheet.getByText('立即支付').tap()
  await expect(phone.page.getByRole('dialog', { name: '支付宝' })).toContainText('30.80')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
  await phone.page.goBack()
  await expect(phone.front).toContainText('已售件数3')

  // Two of the limited ones are all that one person can have.
  await buy()
  await sheet.getByText('限定星星').tap()
  await sheet.getByRole('spinbutton').fill('3')
  await phone.sees('已达限购上限,不允许购买更多了哟!')
  const [paid] = await service.desk('orders')
  await service.operate('orders', '退款', { id: paid!.id })
  await phone.page.reload()
  await expect(phone.front).toContainText('已售件数0')
})

test('what a shop asks for must be answered, and who subscribes stays subscribed', async ({
  phone,
  meet,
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
  await phone.page.reload()
  await expect(phone.front.getByRole('button', { name: '已订阅' })).toBeVisible()
  const other = await meet('13800000002')
  await other.open('/pages/mall/shop?id=2')
  await expect(other.front.getByRole('button', { name: '+订阅' })).toBeVisible()
})
