import { expect, test, type Phone } from './phone'

const sheet = (phone: Phone) => phone.front.getByRole('dialog')

async function checkIn(phone: Phone, says: string) {
  await phone.tap('立即签到')
  await expect(sheet(phone)).toContainText(says)
  await phone.tap('结算')
  await phone.isOn('pages/mine/payment/idols_sign')
  await phone.payCheckout('¥5.00')
}

test('a fan checks in daily, and the mode of the project decides whether a missed day resets the count', async ({
  phone: station,
  service,
  phoneOf,
}) => {
  test.slow()
  await station.signIn('13800000003')
  await station.open('/pages/idols/apply_sign')
  await station.pickCroppedPicture('活动宣传图')
  await station.fill({ 标题: '陪林夏三十天', 简介: '每天一次' })
  await station.front.getByRole('checkbox').tap()
  await station.tap('发布')
  await station.sees('请输入打卡最低金额')
  await station.fill({ 打卡最低金额: '5' })
  const kind = station.front.getByRole('textbox', { name: '统计打卡模式' })
  await kind.tap()
  await station.tap('连续')
  await expect(kind).toHaveValue('连续')
  await station.toggleSwitch('是否展示统计明细')
  await station.tap('发布')
  await station.isOn('pages/idols/waiting')
  const { id } = (await service.desk('projects'))[0]!
  await service.operate('projects', '通过', { id })

  const fan = await phoneOf('13800000001')
  // The fan's phone is a day behind. The app takes the time from the service.
  await fan.page.addInitScript(() => {
    const { now } = Date
    Date.now = () => now() - 24 * 3_600_000
  })
  await fan.open(`/pages/idols/detail?id=${id}`)
  await checkIn(fan, '您已连续打卡0天')
  await fan.tap('立即签到')
  await expect(sheet(fan)).toContainText('您已连续打卡1天')
  await expect(sheet(fan).getByRole('button', { name: '本日已签到' })).toBeDisabled()

  // The open sheet notices the next day.
  await service.operate('clock', '快进', { hours: 24 })
  await expect(sheet(fan).getByRole('button', { name: '结算' })).toBeEnabled()
  await fan.goBack()
  await checkIn(fan, '您已连续打卡1天')
  await fan.tap('立即签到')
  await expect(sheet(fan)).toContainText('您已连续打卡2天')
  await fan.goBack()
  await service.operate('clock', '快进', { hours: 48 })
  await checkIn(fan, '您已连续打卡0天')
  await fan.tap('连续打卡名单')
  await fan.isOn('pages/idols/join_sign')
  await expect(fan.front.getByText('1天')).toBeVisible()

  // The station switches to counting all days. The price can't be changed.
  await station.open(`/pages/idols/apply_sign?id=${id}`)
  await expect(station.front.getByLabel('打卡最低金额')).toBeDisabled()
  await kind.tap()
  await station.tap('累计')
  await station.tap('发布')
  await station.isOn('pages/idols/waiting')
  await fan.goBack()
  await fan.reload()
  // The service's clock is three days ahead. The countdown follows it, even just after a restart.
  await expect(fan.front.getByRole('timer')).toContainText('03 天')
  await fan.tap('立即签到')
  await expect(sheet(fan)).toContainText('您已累计打卡3天')
})
