import { expect, test } from './phone'

test('a new fan registers, finds the community of her star, and receives her first purchase', async ({
  phone,
  service,
}) => {
  const { front } = phone
  const tabs = phone.page.getByRole('navigation', { name: '主导航' })
  const back = () => front.getByRole('button', { name: '返回', exact: true }).tap()
  await phone.open()
  await tabs.getByText('我的').tap()
  await phone.tap('立刻登录')
  await phone.tap('注册账号')
  const password = 'xia-2026'
  await phone.fill({ 用户名: '阿夏', 手机号码: '13900000009', 密码: password, 确认密码: password })
  await phone.fill({ 验证码: await phone.getSmsCode() })
  await front.getByRole('checkbox').tap()
  await phone.tap('注册')
  await phone.isOn('pages/mine/index')

  await phone.tap('选择明星')
  await phone.tap('林夏')
  await phone.tap('选择完毕')
  await phone.isOn('pages/mine/index')
  await tabs.getByText('首页').tap()
  await phone.tap('明星社区')
  await phone.isOn('pages/star/index')
  await expect(front.getByRole('tab', { name: '林夏' })).toBeVisible()
  await back()

  await tabs.getByText('集市').tap()
  await front.getByRole('tab', { name: '自营' }).tap()
  await phone.tap('星河明信片')
  await phone.tap('立刻购买')
  const sheet = front.getByRole('dialog')
  await sheet.locator('.van-stepper__plus').tap()
  await sheet.getByText('结算').tap()
  await phone.tap('新增收货地址')
  await phone.fill({ 收货人: '阿夏', 手机号码: '13900000009' })
  await phone.tap('所在地区')
  await sheet.getByText('江苏').tap()
  await phone.fill({ '市(区/县)': '南京市鼓楼区', 详细地址: '中山北路 105 号' })
  await phone.tap('保存')
  await expect(sheet).toContainText('总计¥21')
  await sheet.getByText('立即支付').tap()
  await phone.pay('完成')

  await phone.tap('查看订单')
  const parcel = async (action: string) => {
    const [order] = await service.desk('orders')
    await service.operate('orders', action, { id: order!.id })
    await phone.tap(/查看详情/)
    await front.getByRole('button', { name: '查看物流' }).tap()
  }
  await expect(front.getByRole('article')).toContainText('已付款')
  await parcel('发货')
  await phone.sees('发货状态：已发货')
  await back()
  await back()
  await parcel('签收')
  await phone.sees('发货状态：已签收')
  await phone.sees('快件已送达')
})
