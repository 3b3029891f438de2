/*
 * Plays a station and its bidders on separate phones, while `service` approves projects and moves
 * the clock. `raise` submits a bid from the sheet of an open auction, and an accepted bid leads to
 * the checkout, where `payBid` takes over. The bids of a test build on each other, so a different
 * number of steps in one call shifts the sums expected after it.
 */
import { expect, test, type Phone } from './phone'

const sheet = (phone: Phone) => phone.front.getByRole('dialog')

/** Opens the bidding sheet, changes the bid by `steps` (down if negative), and submits it. */
async function raise(phone: Phone, steps: number) {
  await phone.tap('竞拍出价')
  await expect(sheet(phone)).toContainText('最小单次追加')
  // The sheet opens with a proposed bid, so 0 steps submits it unchanged, and -1 taps the minus
  // button once.
  for (let step = 0; step < Math.abs(steps); step++) {
    await sheet(phone)
      .getByRole('button', { name: steps < 0 ? '减少追加出价' : '增加追加出价' })
      .tap()
  }
  await phone.tap('立刻付款')
}

/** Pays at the open checkout and returns to the auction. */
async function payBid(phone: Phone, sum: string) {
  await phone.isOn('pages/mine/payment/idols_auction')
  await phone.payCheckout(sum)
}

test('a late bid extends an auction, and bidders who lose are refunded', async ({
  phone: station,
  service,
  phoneOf,
}) => {
  test.slow()
  await station.signIn('13800000003')
  await station.open('/pages/idols/apply_auction')
  await station.pickCroppedPicture('活动宣传图')
  await station.fill({ 标题: '林夏亲签海报竞拍', 简介: '只有一张', 商品名称: '亲签海报' })
  // 21 is one more than the limit of 20 winners. This error comes before the one about the terms,
  // which shows only after the number is corrected.
  await station.fill({ 中标人数: '21', 商品价格: '100', 每次加价: '10' })
  await station.pickCroppedPicture('商品图片')
  // The refunds checked at the end depend on this switch. Once somebody has bid, it is locked.
  await station.toggleSwitch('未中标自动退款')
  await station.sees('开启自动退款将无法获得Kiv币奖励')
  await station.tap('发布')
  await station.sees('中标人数应在1,20之间')
  await expect(station.front.getByLabel('中标人数')).toHaveAttribute('aria-invalid', 'true')
  await station.fill({ 中标人数: '1' })
  await station.tap('发布')
  await station.sees('请同意项目发起者协议')
  await station.front.getByRole('checkbox').tap()
  // Read now, because submitting leaves the form. The clock is later moved relative to this date.
  const end = await station.front.getByLabel('截止日期').inputValue()
  await station.tap('发布')
  await station.isOn('pages/idols/waiting')
  // The list starts with the newest project, so the first entry is the one just submitted.
  const { id } = (await service.desk('projects'))[0]!
  await service.operate('projects', '通过', { id })

  const fan = await phoneOf('13800000001')
  await fan.open(`/pages/idols/detail?id=${id}`)
  await fan.sees('还没有人参与')
  // The first bid starts at the price of 100, and two steps of 10 make it 120. The checkout lists
  // the two parts separately.
  await raise(fan, 2)
  await expect(fan.front.getByText('起拍价')).toBeVisible()
  await expect(fan.front.getByText('¥100')).toBeVisible()
  await expect(fan.front.getByText('¥20')).toBeVisible()
  await payBid(fan, '¥120.00')

  // After the first bid, the goods and their price can't be changed. Other fields can.
  await station.open(`/pages/idols/apply_auction?id=${id}`)
  // Labels otherwise match on a part of their text, so `exact` keeps a longer label from matching
  // too.
  for (const fixed of ['标题', '商品名称', '商品价格', '每次加价']) {
    await expect(station.front.getByLabel(fixed, { exact: true })).toBeDisabled()
  }
  await expect(station.front.getByRole('switch', { name: '未中标自动退款' })).toBeDisabled()
  await station.fill({ 商品描述: '附编号卡' })
  await station.tap('发布')
  await station.isOn('pages/idols/waiting')

  const friend = await phoneOf('13800000002')
  await friend.open(`/pages/idols/detail?id=${id}`)
  // The sheet starts with the lowest valid bid. Lower bids are refused.
  await raise(friend, -1)
  await expect(sheet(friend)).toContainText('附编号卡')
  await friend.sees('当前出价不能少于120元')
  await sheet(friend).locator('.van-stepper__plus').tap()
  await friend.tap('立刻付款')
  await payBid(friend, '¥130.00')

  // The fan bids 140 but has already paid 120, so only 20 is due. The same holds for the friend
  // later: 150 - 130 = 20.
  await raise(fan, 0)
  // Wait for the goods first: a count of zero would also hold before the checkout has rendered.
  await expect(fan.front.getByText('亲签海报')).toBeVisible()
  await expect(fan.front.getByText('起拍价')).toHaveCount(0)
  await payBid(fan, '¥20.00')
  const leader = (phone: Phone) => phone.front.getByRole('listitem').first()
  await expect(leader(fan)).toContainText('¥140')

  // Time until the end date. The steps above have taken a few minutes.
  const left = Date.parse(`${end.replace(' ', 'T')}+08:00`) - Date.now()
  // Stops two minutes before the end, so that the next bid is late enough to extend the auction.
  // With 24 hours left, the clock moves by about 23.97 hours.
  await service.operate('clock', '快进', { hours: (left - 120_000) / 3_600_000 })
  await raise(friend, 0)
  await payBid(friend, '¥20.00')
  await friend.sees('第1次加时')

  // The fan's page was opened before the extension. It shows the new end once the old one is reached.
  await expect(fan.front.getByText('第1次加时')).toHaveCount(0)
  await fan.tap('竞拍出价')
  // These two minutes reach the old end. The sheet has to stay open, since the auction goes on.
  await service.operate('clock', '快进', { hours: 2 / 60 })
  await fan.sees('第1次加时')
  await expect(sheet(fan)).toContainText('立刻付款')
  await expect(leader(fan)).toContainText('¥150')
  await service.operate('clock', '快进', { hours: 5 / 60 })
  await fan.sees('应援活动已结束')
  await expect(sheet(fan)).toHaveCount(0)
  await expect(fan.front.getByRole('button', { name: '已结束' })).toBeDisabled()
  await fan.sees('¥150')
  await expect(leader(fan)).toContainText('¥150')
  await fan.open('/pages/mine/order?current=1')
  await fan.filter('状态', '已退款')
  // The fan paid twice, 120 and then 20, and each payment is an order of its own.
  await expect(fan.front.getByText('林夏亲签海报竞拍')).toHaveCount(2)
  await friend.open('/pages/chat/sitemsg')
  await friend.sees('您在「林夏亲签海报竞拍」中标')
})

test('an auction without a start price begins with one step', async ({
  phone: station,
  service,
  phoneOf,
}) => {
  await station.signIn('13800000003')
  await station.open('/pages/idols/apply_auction')
  await station.pickCroppedPicture('活动宣传图')
  await station.fill({ 标题: '空白唱片竞拍', 简介: '从零开始', 商品名称: '唱片' })
  // The price is left empty, so the lowest bid is 0 + 10 = 10.
  await station.fill({ 中标人数: '1', 每次加价: '10' })
  await station.pickCroppedPicture('商品图片')
  await station.front.getByRole('checkbox').tap()
  await station.tap('发布')
  await station.isOn('pages/idols/waiting')
  const { id } = (await service.desk('projects'))[0]!
  await service.operate('projects', '通过', { id })

  const fan = await phoneOf('13800000001')
  await fan.open(`/pages/idols/detail?id=${id}`)
  await fan.sees('¥10起')
  await raise(fan, 0)
  await payBid(fan, '¥10.00')
})

test('a station can only change an auction in favour of its bidders, and cannot bid itself', async ({
  phone,
  service,
}) => {
  const { id } = (await service.desk('projects')).find(({ text }) => text.includes('亲签拍立得'))!
  await phone.signIn('13800000003')
  await phone.open(`/pages/idols/apply_auction?id=${id}`)
  const winners = phone.front.getByLabel('中标人数')
  // The sample auction has three winners and at least one bid. Two winners are therefore refused,
  // while four are accepted.
  await expect(winners).toHaveValue('3')
  await winners.fill('2')
  await phone.front.getByRole('checkbox').tap()
  await phone.tap('发布')
  await phone.sees('已有人出价，中标人数不能减少')
  await expect(winners).toHaveAttribute('aria-invalid', 'true')
  await winners.fill('4')
  await phone.tap('发布')
  await phone.isOn('pages/idols/waiting')
  await phone.open(`/pages/idols/detail?id=${id}`)
  await phone.tap('竞拍出价')
  await phone.sees('应援站成员不能参与本站的竞拍')
  // Checked after the message, when the tap has had its effect.
  await expect(sheet(phone)).toHaveCount(0)
})
