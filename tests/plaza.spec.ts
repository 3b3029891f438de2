import exifr from 'exifr'
import { expect, picture, test, TYPED, type Phone } from './phone'

test('a user chooses a discount card for a payment', async ({ phone }) => {
  await phone.signIn()
  await phone.openPiece('discountCard')
  // A third card for this area has expired.
  await phone.sees('2个技能卡可用')
  await phone.tap('技能卡')
  await phone.isOn('pages/index/plaza/setCard')

  const card = (name: string) => phone.front.getByRole('button', { name })
  await expect(card('过期的五元卡')).toContainText('已过期')
  await expect(card('十元代金卡')).toContainText('不可用')
  await expect(card('商城九折卡')).toHaveCount(0)
  await phone.sees('¥40')

  await phone.tap('应援八折卡')
  await phone.sees('¥32')
  await phone.tap('应援八折卡')
  await phone.tap('确认使用')
  await phone.sees('请选择技能卡')

  await phone.tap('应援八折卡')
  await phone.tap('确认使用')
  await phone.isOn('pieces/index')
  await phone.sees('抵扣¥8')
})

test('a signed-out user who opens the discount cards is asked to sign in', async ({ phone }) => {
  await phone.openPiece('discountCard')
  await phone.sees('0个技能卡可用')
  await phone.tap('技能卡')
  await phone.sees('请先登录账号!!!')
  await phone.isOn('pages/signin/login')
})

test('the page of discount cards closes if it is opened without a price', async ({ phone }) => {
  await phone.signIn()
  await phone.openPiece('discountCard')
  const opened = phone.page.waitForURL(/setCard/)
  await phone.follow('/pages/index/plaza/setCard?ustype=2&price=x')
  await opened
  await phone.isOn('pieces/index')
})

test('a user buys a card with coins, and the card opens the page where it can be used', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/index/plaza/list_card')
  await phone.front.getByRole('button', { name: '价格' }).tap()
  await phone.front.getByPlaceholder('最小Kiv币').fill('50')
  await phone.front.getByPlaceholder('最大Kiv币').fill('100')
  await phone.front.getByText('确定').locator('visible=true').tap()
  await phone.filter('类型', '折扣卡')
  await expect(phone.front.getByText(/^\d+Kiv币$/)).toHaveText(['60Kiv币', '90Kiv币'])

  await phone.tap('应援九折卡')
  await phone.tap('立刻兑换')
  await phone.sees('您确认花费60个Kiv币来兑换“应援九折卡”吗？')
  await phone.tap('确定')
  await phone.sees('兑换成功')
  await phone.sees('库存：162')

  await phone.open('/pages/index/plaza/list_card')
  await phone.tap('技能五元卡')
  await expect(phone.front.getByRole('button', { name: '暂无库存' })).toBeDisabled()
  await phone.goBack()
  await phone.tap('林夏签名海报')
  await phone.tap('立刻兑换')
  await phone.sees('您的真爱值未达标，无法购买')

  await phone.open('/pages/mine/index')
  await phone.sees('2,426')
  await phone.tap('福利卡')
  for (const [name, place] of [
    ['应援九折卡', 'pages/resource/list'],
    ['提现手续费五折卡', 'pages/mine/wallet'],
  ] as const) {
    const card = phone.front.locator('section').filter({ hasText: name })
    await card.getByText('立刻使用').tap()
    await phone.isOn(place)
    await phone.goBack()
  }
})

test('a user whose payment got no response pays once, also after another user or a reload', async ({
  phone,
}) => {
  const exchange = async () => {
    await phone.tap('立刻兑换')
    await phone.tap('确定')
  }
  const signInAs = async (account: string) => {
    await phone.goBack()
    await phone.open('/pages/mine/index')
    await phone.tap('退出登录')
    await phone.open('/pages/index/plaza/list_card')
    await phone.tap('应援九折卡')
    await phone.tap('立刻兑换')
    await phone.typeSignIn(account)
    await phone.isOn('pages/index/plaza/detail_convert')
  }
  const loseExchange = async () => {
    await phone.loseAnswer('**/square/index/doCash')
    await exchange()
    await phone.sees('网络出现了波动,请重试')
  }
  await phone.signIn()
  await phone.open('/pages/index/plaza/list_card')
  await phone.tap('应援九折卡')
  await loseExchange()
  await signInAs('13800000003')
  await exchange()
  await phone.sees('兑换成功')
  await signInAs('13800000001')
  await exchange()
  await phone.sees('刚才那次已经成功，没有重复提交')

  await loseExchange()
  // The dialog closes when the balance has been reloaded.
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  await phone.reload()
  await exchange()
  await phone.sees('刚才那次已经成功，没有重复提交')
})

test('a user who has reached the purchase limit sees a message, and the dialog closes', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/index/plaza/list_card')
  await phone.tap('追星手账本')
  for (const said of ['兑换成功', '您的兑换数量已达上限']) {
    await phone.tap('立刻兑换')
    await phone.tap('确定')
    await phone.sees(said)
    await expect(phone.page.getByRole('dialog')).toHaveCount(0)
  }
})

test('each game costs coins, and a user can turn off its confirmation for the day', async ({
  phone,
}) => {
  await phone.page.clock.install()
  await phone.signIn()
  await phone.open('/pages/index/plaza/index')
  const popup = phone.front.getByRole('dialog')
  const close = () => popup.getByRole('button', { name: '关闭' }).tap()
  /** Plays a game and skips its animation. */
  const play = async (button: string, path: string, delay: number) => {
    const played = phone.page.waitForResponse(`**${path}`)
    await phone.tap(button)
    await played
    await phone.page.clock.runFor(delay)
  }
  await play('摇一摇', '/square/index/doShake', 5600)
  await expect(popup).toContainText('恭喜获得')
  const prize = await popup.getByRole('paragraph').textContent()
  await phone.tap('前往查看')
  await phone.isOn('pages/index/plaza/myCard')
  await expect(phone.front.locator('section').first()).toContainText(prize!)
  await phone.goBack()
  await play('摇一摇', '/square/index/doShake', 5600)
  await expect(popup).toContainText('谢谢参与')
  await close()

  await phone.tap('翻牌赢应援好礼')
  await phone.isOn('pages/index/plaza/detail_draw')
  const turn = (card: number) => phone.front.getByRole('button', { name: `第${card}张卡片` }).tap()
  await turn(1)
  await phone.tap('今日不再提示')
  await phone.tapAt(20, 100)
  await expect(popup).toHaveCount(0)
  // The choice "don't ask again today" counts only if the user confirms the dialog.
  await turn(1)
  await phone.tap('今日不再提示')
  await play('确定', '/square/acts/doLottery', 1300)
  await expect(popup).toContainText('恭喜获得')
  await phone.sees('已有327人次参与')
  await close()
  for (const delay of [1300, 1000, 2000]) await phone.page.clock.runFor(delay)
  const second = phone.front.getByRole('button', { name: '第2张卡片' })
  await expect(second).toHaveAttribute('aria-disabled', 'false')
  await second.tap()
  await phone.sees('已有328人次参与')

  await phone.open('/pages/mine/index')
  await phone.sees('2,456')
})

test('a prize is shown once other popups are closed, or as a message if the user has left the page', async ({
  phone,
}) => {
  await phone.page.clock.install()
  await phone.signIn()
  await phone.open('/pages/index/index')
  await phone.follow('/pages/index/plaza/index')
  const popup = phone.front.getByRole('dialog')
  const share = async () => {
    await phone.front.getByRole('button', { name: '分享' }).tap()
    await expect(popup).toHaveAccessibleName('分享')
  }
  const shake = async () => {
    const played = phone.page.waitForResponse('**/square/index/doShake')
    await phone.tap('摇一摇')
    await played
  }
  await shake()
  await share()
  await phone.page.clock.runFor(5600)
  await expect(popup).toHaveAccessibleName('分享')
  await phone.goBack()
  await expect(popup).toContainText('恭喜获得')
  await popup.getByRole('button', { name: '关闭' }).tap()

  await shake()
  await phone.page.clock.runFor(5600)
  await expect(popup).toContainText('谢谢参与')
  await popup.getByRole('button', { name: '关闭' }).tap()
  await shake()
  await phone.goBack()
  await phone.isOn('pages/index/index')
  await phone.page.clock.runFor(5600)
  await phone.sees(/恭喜获得「.+」，请到“我的卡片”查看/)
})

/** Enters a bid and submits it. */
async function bid(who: Phone, coins: string) {
  await who.tap('竞拍出价')
  const field = who.front.getByLabel('追加出价', { exact: true })
  await field.press('Control+a')
  await field.pressSequentially(coins)
  // Corrects the last digit.
  await field.press('Backspace')
  await field.press(coins.at(-1)!)
  await who.tap('立刻出价')
}

test('a late bid extends an auction, and a bidder who loses gets coins back', async ({
  phone,
  phoneOf,
  service,
}) => {
  await service.operate('clock', '快进', { hours: 72 - 2 / 60 })
  // For this phone's clock, the auction has already ended.
  await phone.page.addInitScript(() => {
    const { now } = Date
    Date.now = () => now() + 2.5 * 60_000
  })
  await phone.signIn()
  await phone.open('/pages/index/plaza/detail_auction?id=62')
  await bid(phone, '195.5')
  await phone.sees('请确认是否花费190个Kiv币？')
  await phone.tap('确定')
  await phone.sees('出价成功')
  await phone.sees('第1次加时')
  await expect(phone.front.getByRole('timer')).toContainText('06')

  const station = await phoneOf('13800000003')
  await station.open('/pages/index/plaza/detail_auction?id=62')
  await bid(station, '0')
  await station.sees('当前出价不能少于10个Kiv币')
  await station.goBack()
  await expect(station.front.getByRole('dialog')).toHaveCount(0)
  await bid(station, '110')
  await station.tap('确定')
  await station.sees('出价成功')
  await expect(station.front.getByRole('listitem').first()).toContainText('200')

  await phone.tap('竞拍出价')
  await expect(phone.front.getByRole('dialog')).toContainText('立刻出价')
  await service.operate('clock', '快进', { hours: 1 })
  await phone.sees('活动已结束.')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  await expect(phone.front.getByRole('button', { name: '活动结束' })).toBeDisabled()
  await phone.open('/pages/mine/coin')
  await phone.sees('竞拍「林夏演唱会前排手幅」未中标退还')
  await phone.sees('152')
  await station.open('/pages/index/plaza/myCard')
  await station.sees('林夏演唱会前排手幅')
})

test('a bid whose response is lost counts once, and a second equal bid counts, too', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/index/plaza/detail_auction?id=62')
  await phone.loseAnswer('**/square/acts/doAuction')
  for (const total of ['60', '120']) {
    await bid(phone, '60')
    await phone.tap('确定')
    await phone.sees('出价成功')
    await expect(phone.front.getByRole('list').getByText(total, { exact: true })).toBeVisible()
  }

  // The connection fails for a moment, so the app can't find out either whether the bid was accepted.
  await bid(phone, '60')
  await phone.loseAnswer('**/square/acts/doAuction')
  const restore = await phone.loseService('**/{minPrice,wallet}')
  await phone.tap('确定')
  await phone.sees('未收到出价结果，请先查看已付Kiv币')
  await phone.page.waitForTimeout(1000)
  restore()
  await phone.tap('竞拍出价')
  await expect(phone.front.getByRole('dialog')).toContainText('已付Kiv币180')
})

test('a fan can bid in an auction whose ranking is refused, and sees the ranking later', async ({
  phone,
  service,
}) => {
  const end = await service.refuse('/square/acts/auctionStats')
  await phone.signIn()
  await phone.open('/pages/index/plaza/detail_auction?id=62')
  await expect(phone.front.getByRole('alert')).toContainText('服务器忙,请稍后再试.')
  await end()
  await bid(phone, '60')
  await phone.tap('确定')
  await phone.sees('出价成功')
  await expect(phone.front.getByRole('list').getByText('60', { exact: true })).toBeVisible()
})

test('a station offers an item for coins, and a fan has it shipped', async ({ phone, phoneOf }) => {
  const station = await phoneOf('13800000003')
  await station.open('/pages/index/plaza/list_card')
  await station.front.getByRole('button', { name: '发布福利品' }).tap()
  await station.pickCroppedPicture('宣传图')
  const file = await picture()
  await station.pickFiles('添加图片', [file, file, file])
  await station.fill({ 物品名称: '林夏应援毛巾', Kiv币: '100', 库存: '5' })
  await station.front.getByPlaceholder('比如:700分').fill('0')
  await station.front.getByPlaceholder('在这里描述一下福利品的详细内容').fill(TYPED)
  const pictures = station.front.getByRole('button', { name: '删除图片' })
  await expect(pictures).toHaveCount(3)
  await station.tap('发布')
  await station.sees('提交成功')
  await station.isOn('pages/index/plaza/detail_convert')
  const id = station.page.url().split('id=')[1]!

  const fan = await phoneOf('13800000001')
  await fan.open(`/pages/index/plaza/detail_convert?id=${id}`)
  await fan.tap('立刻兑换')
  await fan.sees('您确认花费100个Kiv币')

  await station.open(`/pages/index/plaza/apply?s=${id}`)
  await expect(pictures).toHaveCount(3)
  await station.fill({ Kiv币: '80' })
  await station.tap('发布')
  await station.isOn('pages/index/plaza/detail_convert')
  await station.sees('80Kiv币')
  await station.sees(TYPED)

  // A fan only pays the price that the dialog has shown.
  await fan.tap('确定')
  await fan.sees('价格有变动，请确认后重新兑换')
  await fan.sees('80Kiv币')

  // The published pictures must not reveal where they were taken.
  const placeOf = (bytes: Buffer) =>
    exifr.parse(bytes, { gps: true }).then((tags) => tags?.GPSLatitude)
  expect(await placeOf(file.buffer)).toBeTruthy()
  const seen: string[] = []
  phone.page.on('response', (response) => {
    if (/upfile\/.*\.png$/.test(response.url())) seen.push(response.url())
  })
  await phone.open(`/pages/index/plaza/detail_convert?id=${id}`)
  await phone.front.locator('img').last().scrollIntoViewIfNeeded()
  await expect.poll(() => seen.length).toBeGreaterThan(2)
  for (const address of seen) {
    const sent = await phone.page.request.get(address)
    expect(await placeOf(await sent.body())).toBeUndefined()
  }

  await phone.signIn()
  await phone.open(`/pages/index/plaza/detail_convert?id=${id}`)
  await phone.tap('立刻兑换')
  await phone.tap('确定')
  await phone.sees('兑换成功')
  await phone.open('/pages/index/plaza/myCard')
  await phone.tap('填写地址')
  const address = phone.front.getByRole('dialog').getByRole('button', { name: '收件管理' })
  await expect(address).toContainText('锦绣路 1001 弄 8 号 602 室')
  // Choosing another address doesn't submit it yet.
  await address.tap()
  await phone.isOn('pages/mine/selectAddress')
  await phone.tap(/公司/)
  await phone.isOn('pages/index/plaza/myCard')
  await expect(address).toContainText('文一西路')
  await phone.tap('确定')
  await phone.sees('物流地址设置成功')
  await phone.sees(/小满\(公司\),13800000001,.*文一西路/)
})
