import { expect, picture, test, TYPED, type Phone } from './phone'

const FAN = '13800000001'
const SELLER = '13800000002'

const sheet = (phone: Phone) => phone.front.getByRole('dialog')
const cards = (phone: Phone) => phone.front.getByRole('button', { name: /¥/ })

async function find(phone: Phone, title: string) {
  await phone.open(`/pages/market/list?s=${encodeURIComponent(title)}`)
  await cards(phone).filter({ hasText: title }).tap()
  await phone.isOn('pages/market/detail')
}

test('a user finds goods by category, by words and by budget', async ({ phone }) => {
  await phone.open()
  await phone.page.getByRole('navigation').getByText('集市').tap()
  await phone.front.getByRole('tab', { name: '小卡' }).tap()
  await expect(cards(phone)).toHaveCount(4)
  await expect(cards(phone).filter({ hasText: '透明卡册' })).toBeVisible()

  await phone.front.getByLabel('搜索二手物品').tap()
  await phone.isOn('pages/market/list')
  await phone.front.getByRole('button', { name: '预算' }).tap()
  await phone.front.getByPlaceholder('最小金额').fill('20')
  await phone.front.getByPlaceholder('最大金额').fill('50')
  await phone.page.keyboard.press('Enter')
  await expect(cards(phone).filter({ hasText: '应援棒' })).toBeVisible()
  const prices = () => cards(phone).getByText(/^¥\d+/).allTextContents()
  const all = (await prices()).map((price) => Number(price.slice(1)))
  expect(all.length).toBeGreaterThan(5)
  expect(all.filter((price) => price < 20 || price > 50)).toEqual([])

  // A filter has no effect until the user confirms it.
  await phone.front.getByRole('button', { name: '类型' }).tap()
  await phone.front.getByRole('button', { name: '手幅' }).tap()
  await phone.front.getByRole('button', { name: '类型' }).tap()
  const search = phone.front.getByPlaceholder('搜索二手物品名称')
  await search.fill('熊猫')
  await search.press('Enter')
  await phone.sees('暂无数据')
  await search.fill('毛巾')
  await search.press('Enter')
  await expect(cards(phone)).toHaveText([/演唱会纪念毛巾/])
})

test('each question is sent once, although the user composes the next one before the response arrives', async ({
  phone,
}) => {
  // On iPhones, a tap on a button doesn't leave the field.
  await phone.page.addInitScript(() => {
    addEventListener('mousedown', (event) => event.preventDefault(), true)
  })
  await phone.signIn(FAN)
  await find(phone, '纪念毛巾')
  const field = phone.front.getByLabel('留言')
  const ask = phone.front.getByRole('button', { name: '留言' })
  await field.focus()
  await phone.page.keyboard.insertText('掉色吗')
  const answer = await phone.holdAnswer('**/market/iask')
  await ask.tap()
  const keyboard = await phone.page.context().newCDPSession(phone.page)
  const word = { text: 'size', selectionStart: 4, selectionEnd: 4 }
  await keyboard.send('Input.imeSetComposition', word)
  answer()
  await phone.sees('留言提交成功')
  await ask.tap()
  await expect(field).toHaveValue('')
  await expect(phone.front.getByRole('button', { name: /掉色吗|size/ })).toHaveCount(2)
})

test('only the seller can answer a question about an item', async ({ phone, phoneOf }) => {
  await phone.signIn(FAN)
  await find(phone, '纪念毛巾')
  await phone.front.getByLabel('留言').fill('洗过以后会掉色吗？')
  await phone.front.getByRole('button', { name: '留言' }).tap()
  await phone.sees('留言提交成功')
  await expect(phone.front.getByLabel('留言')).toHaveValue('')
  const question = (person: Phone) => person.front.getByRole('button', { name: /会掉色吗/ })

  const other = await phoneOf('13800000006')
  await find(other, '纪念毛巾')
  await question(other).tap()
  await other.page.waitForTimeout(300)
  await expect(sheet(other)).toHaveCount(0)

  const seller = await phoneOf(SELLER)
  await find(seller, '纪念毛巾')
  await question(seller).tap()
  await seller.front.getByPlaceholder('回复：小满').fill('不会，放心')
  await seller.tap('发送')
  await seller.sees(/回复小满：不会，放心/)

  await phone.reload()
  await expect(question(phone).locator('..')).toContainText(/卖家.*回复小满：不会，放心/)
})

const STATION = '13800000003'
const DAY = 24

/** Opens the selling form from the tab 集市, fills it in, and returns the price sheet. */
async function sell(seller: Phone, title: string, price: string, mode?: string) {
  await seller.open('/pages/mall/index')
  await seller.front.getByLabel('发布宝贝').tap()
  return describe(seller, title, price, mode)
}

async function describe(seller: Phone, title: string, price: string, mode?: string) {
  await seller.isOn('pages/market/apply')
  await seller.pickCroppedPicture('宣传图')
  if (mode) {
    await seller.tap('交易模式')
    await sheet(seller).getByText(mode).tap()
  }
  await seller.front.getByPlaceholder(/在这里详细描述/).fill(`只拆封看过\n${TYPED}`)
  await seller.front.getByPlaceholder('宝贝名称').fill(title)
  await seller.front.getByPlaceholder('选择分类').tap()
  await sheet(seller).getByText('玩偶').tap()
  await seller.tap('开个价')
  await sheet(seller).getByLabel('¥').fill(price)
  return sheet(seller)
}

test('a location stays hidden if the seller hides it before the phone has found it', async ({
  phone,
}) => {
  const context = phone.page.context()
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ longitude: 121.47, latitude: 31.23 })
  await phone.signIn(SELLER)
  await phone.open('/pages/market/apply')
  const place = phone.front.getByRole('button', { name: /^位置/ })
  async function choose(choice: string) {
    await place.tap()
    await sheet(phone).getByText(choice, { exact: true }).tap()
  }
  const find = await phone.holdAnswer('**/address?at=*')
  const found = phone.page.waitForResponse('**/address?at=*')
  await choose('公开')
  await choose('不公开')
  find()
  await (await found).finished()
  await phone.settles()
  await expect(place).toContainText('不公开')
  await choose('公开')
  await expect(place).toContainText('上海市浦东新区')
})

/** Adds an address during a purchase and selects it. */
async function addAddress(buyer: Phone) {
  await buyer.tap('新增收货地址')
  await buyer.isOn('pages/mine/selectAddress')
  await buyer.tap('新增收货地址')
  await buyer.isOn('pages/mine/setAddress')
  await buyer.front.getByPlaceholder('请填写收货人姓名').fill('夏夏')
  await buyer.front.getByPlaceholder(/请输入手机号码/).fill('13800000003')
  await buyer.front.getByPlaceholder('请选择所在地区').tap()
  await buyer.page.getByText('江苏').tap()
  await buyer.front.getByPlaceholder('XX市XX区/县').fill('南京市鼓楼区')
  await buyer.front.getByPlaceholder('街道、楼牌号等').fill('中山北路 105 号')
  await buyer.tap('保存')
  await buyer.isOn('pages/mine/selectAddress')
  await buyer.tap(/夏夏/)
  await buyer.isOn('pages/market/detail')
}

/** Pays in the open sheet and returns to the item. */
async function pay(buyer: Phone, sum: string) {
  await expect(sheet(buyer).getByText(sum, { exact: true }).last()).toBeVisible()
  await buyer.tap('立即支付')
  await buyer.pay('完成')
  await buyer.isOn('pages/paysuccess')
  await buyer.tap('返回上页')
  await buyer.isOn('pages/market/detail')
}

/** Opens the newest second-hand order, or the newest one for an item. */
async function openOrder(buyer: Phone, title = '') {
  await buyer.open('/pages/mine/order?current=2')
  const order = buyer.front.getByRole('article').filter({ hasText: title }).first()
  await order.getByText('查看详情').tap()
  await buyer.isOn('pages/market/order2')
}

/** Enters the tracking number of a sold item. */
async function send(seller: Phone, title: string, remark = '') {
  await seller.open('/pages/mine/market')
  const goods = seller.front.getByRole('article').filter({ hasText: title })
  await goods.getByText('上传运单').tap()
  await expect(sheet(seller)).toContainText(remark)
  await sheet(seller).getByText('快递公司').tap()
  await seller.page.getByRole('dialog').getByText('中通快递').tap()
  await sheet(seller).getByPlaceholder('请输入运单号').fill(' ZT7788 ')
  await seller.tap('确定')
  await seller.sees('运单上传成功')
  await expect(goods).toContainText('已传运单')
  return goods
}

/** Confirms the receipt of the newest purchase. */
async function receive(buyer: Phone) {
  await openOrder(buyer)
  await buyer.tap(/中通快递 -- ZT7788/)
  await buyer.isOn('pages/mine/logistics')
  await buyer.sees('快件已揽收')
  await buyer.tap('确认收货')
  await sheet(buyer).getByText('确定').tap()
  await buyer.sees('物品已确认签收')
}

test('a seller gets the money once the buyer has confirmed the receipt', async ({
  phone: seller,
  phoneOf,
}) => {
  test.slow()
  await seller.signIn(SELLER)
  const price = await sell(seller, '巡演小熊', '30')
  // Some keyboards have a comma instead of a decimal point. It stays when the seller corrects the digit after it.
  await price.getByLabel('运费').pressSequentially('7,8')
  await seller.page.keyboard.press('Backspace')
  await seller.page.keyboard.press('5')
  await seller.page.keyboard.press('Escape')
  await seller.sees('现价:¥30，邮费:¥7.5')
  await seller.tap('发布')
  await seller.sees('二手交易物品发布成功.')
  await seller.isOn('pages/market/detail')

  const buyer = await phoneOf(STATION)
  await find(buyer, '巡演小熊')
  await buyer.sees(TYPED)
  await buyer.tap('立刻购买')
  await buyer.tap('立即支付')
  await buyer.sees('请添加收货地址')
  await addAddress(buyer)
  await buyer.front.getByPlaceholder('卖家要求留下备注信息').fill('请发顺丰')

  // The price is the same, but the item has changed, so the buyer has to review it.
  await seller.open('/pages/mine/market')
  await seller.front.getByText('重新编辑').first().tap()
  await seller.front.getByPlaceholder('宝贝名称').fill('巡演小熊 少一只耳朵')
  await seller.tap('重选编辑')
  await seller.sees('二手交易物品发布成功.')
  await buyer.tap('立即支付')
  await buyer.sees('内容有变动，请确认后重新购买')
  await expect(sheet(buyer)).toContainText('少一只耳朵')
  await pay(buyer, '¥37.50')
  await buyer.sees('已售出')

  const goods = await send(seller, '巡演小熊', '请发顺丰')
  await receive(buyer)
  await buyer.sees('发货状态：已签收')

  await seller.open('/pages/mine/market')
  await goods.getByText('已入账钱包').tap()
  await seller.isOn('pages/mine/wallet')
  await seller.sees('¥37.50')
})

test('an item sold for charity appears in the sale of its star, and its seller in the ranking', async ({
  phone: seller,
  phoneOf,
}) => {
  // Not the seller's current star.
  const sale = '/pages/activity/oldpay/index?starid=6'
  const novel = (person: Phone) => cards(person).filter({ hasText: '旧小说一本' })
  await seller.signIn(SELLER)
  await seller.open(sale)
  await seller.sees('0件')
  await seller.tap('发布我的旧物')
  await describe(seller, '旧小说一本', '30')
  await seller.page.keyboard.press('Escape')
  await seller.tap('发布')
  await seller.isOn('pages/market/detail')
  await seller.goBack()
  await seller.sees('1件')
  await expect(novel(seller)).toBeVisible()

  const buyer = await phoneOf(FAN)
  await buyer.open(sale)
  await novel(buyer).tap()
  await buyer.isOn('pages/market/detail')
  await buyer.tap('立刻购买')
  await pay(buyer, '¥30')
  await buyer.goBack()
  await expect(novel(buyer).getByText('已售出')).toBeVisible()
  await send(seller, '旧小说一本')
  await receive(buyer)
  await buyer.open(sale)
  await buyer.tap('贡献榜')
  await expect(buyer.front).toContainText(/一只栗子\s*30/)
})

test('a buyer who pays after somebody else was faster is refunded, or not charged at all', async ({
  phone: fan,
  phoneOf,
}) => {
  const buy = async (buyer: Phone, title: string) => {
    await find(buyer, title)
    await buyer.tap('立刻购买')
    await expect(sheet(buyer)).toContainText('总计')
  }
  await fan.signIn(FAN)
  const station = await phoneOf(STATION)
  await buy(fan, '纪念毛巾')
  await fan.tap('立即支付')
  await expect(fan.page.getByRole('dialog', { name: '支付宝' })).toBeVisible()
  await buy(station, '纪念毛巾')
  await addAddress(station)
  await pay(station, '总计')
  await fan.pay('完成')
  await fan.sees('该宝贝已售出，款项已原路退回')
  await expect(sheet(fan)).toHaveCount(0)
  await fan.sees('已售出')
  await openOrder(fan)
  await expect(fan.front.getByText('付款状态').locator('..')).toContainText(/已退款.*该宝贝已售出/)
  const number = await fan.front.getByText(/^订单：\d/).textContent()
  await fan.open(`/pages/paysuccess?s=${number!.replace('订单：', '')}`)
  await fan.sees('付款已退回')

  await buy(fan, '透明卡册')
  await fan.tap('立即支付')
  await fan.pay('取消')
  await fan.sees('支付已取消')
  await openOrder(fan, '透明卡册')
  await fan.tap(/重新付款¥/)
  await buy(station, '透明卡册')
  await pay(station, '总计')
  await fan.tap('立即支付')
  await fan.sees('该宝贝已售出')
  await fan.sees('交易关闭')
})

test('bidders outbid each other, and the one who loses is refunded', async ({
  phone: fan,
  phoneOf,
  service,
}) => {
  test.slow()
  const title = '舞台同款吉他拨片'
  const bid = async (bidder: Phone, raise: number) => {
    await bidder.tap('立刻购买')
    await sheet(bidder).getByRole('spinbutton').fill(String(raise))
    await sheet(bidder).getByRole('spinbutton').blur()
    await bidder.tap('立刻付款')
  }
  await fan.signIn(FAN)
  // The goods are for sale even if the service refuses to send the bids.
  const endRefusal = await service.refuse('/market/auction/stats')
  await find(fan, title)
  await bid(fan, 0)
  await pay(fan, '¥100')
  await endRefusal()

  const station = await phoneOf(STATION)
  await find(station, title)
  await bid(station, 0)
  await station.sees('当前出价不能少于100元')
  await sheet(station).getByRole('button').nth(1).tap()
  await station.tap('立刻付款')
  await addAddress(station)
  await pay(station, '¥101')

  await bid(fan, 1)
  await fan.sees('当前出价不能少于1元')
  await sheet(fan).getByRole('spinbutton').fill('2')
  await sheet(fan).getByRole('spinbutton').blur()
  await fan.tap('立刻付款')
  await pay(fan, '¥2')
  await expect(fan.front.getByRole('list').getByRole('listitem').first()).toContainText('¥102')

  await service.operate('clock', '快进', { hours: 6 * DAY })
  await station.open('/pages/chat/sitemsg')
  await station.front
    .getByRole('article')
    .filter({ hasText: `您未拍得「${title}」` })
    .getByRole('button')
    .tap()
  await station.tap('立即退款')
  await station.sees('退款成功')
  await expect(station.front.getByText('付款状态').locator('..')).toContainText('已退款')
})

test('a bidder whose sign-in ends can pay the same bid after signing in again', async ({
  phone,
  service,
}) => {
  await phone.signIn(FAN)
  await find(phone, '舞台同款吉他拨片')
  await phone.tap('立刻购买')
  await phone.tap('立刻付款')
  await expect(sheet(phone)).toContainText('总计')
  await phone.settles()
  await service.endSessions()
  await phone.tap('立即支付')
  await phone.typeSignIn(FAN)
  await pay(phone, '¥100')
})

test('a seller refuses a draw that has missed its target, and all buyers are refunded', async ({
  phone: seller,
  phoneOf,
  service,
}) => {
  test.slow()
  await seller.signIn(SELLER)
  await sell(seller, '抽一只小熊', '10', '随缘送')
  await seller.page.keyboard.press('Escape')
  await seller.tap('发布')
  await seller.sees('数据保存成功,请耐心等待审核.')
  const goods = (await service.desk('market')).find(({ text }) => text.includes('抽一只小熊'))!
  await service.operate('market', '通过', { id: goods.id })

  const take = async (buyer: Phone, shares: string) => {
    await find(buyer, '抽一只小熊')
    await buyer.tap('立刻购买')
    await sheet(buyer).getByRole('spinbutton').fill(shares)
    await sheet(buyer).getByRole('spinbutton').blur()
    await buyer.tap('立刻付款')
  }
  const fan = await phoneOf(FAN)
  await take(fan, '2')
  await pay(fan, '¥2')
  const station = await phoneOf(STATION)
  await take(station, '1')
  await addAddress(station)
  await pay(station, '¥1')
  await station.sees('30%')

  await service.operate('clock', '快进', { hours: 7 * DAY })
  await seller.open('/pages/mine/market')
  await seller.tap('同意：以成交价发货')
  await expect(sheet(seller)).toContainText('当前成交价：¥3')
  // One buyer is refunded in the meantime, so the seller would get less.
  await openOrder(station)
  await station.tap('立即退款')
  await station.sees('退款成功')
  await sheet(seller).getByText('确定').tap()
  await seller.sees('成交价有变动，请核对')
  await expect(sheet(seller)).toContainText('当前成交价：¥2')
  await seller.tap('取消')
  await seller.tap('拒绝：不发货')
  await sheet(seller).getByText('确定').tap()
  await seller.sees('已拒绝发货')
  for (const buyer of [fan, station]) {
    await openOrder(buyer)
    await buyer.sees('已退款')
  }
})

test('a buyer is refunded if customer service decides so, or if the seller stays silent for two days', async ({
  phone: fan,
  service,
}) => {
  test.slow()
  const request = async (title: string) => {
    await find(fan, title)
    await fan.tap('立刻购买')
    await pay(fan, '总计')
    await openOrder(fan)
    await fan.tap('申请退款')
    await fan.isOn('pages/mine/refund')
    await fan.tap('不想要了')
    await fan.front.getByPlaceholder('请描述您的退款理由').fill(TYPED)
    const stored = fan.page.waitForResponse('**/upfile/main')
    await fan.pickFiles('添加图片', await picture())
    await stored
    await fan.tap('提交')
    await fan.sees('退款申请提交成功')
    await fan.isOn('pages/market/order2')
    await fan.tap('退款进度')
    await fan.sees(TYPED)
    await fan.sees(/剩余时间 ?47 ?小时 ?59 ?分/)
  }
  await fan.signIn(FAN)
  await request('灯牌收纳包')
  const ticket = (await service.desk('tickets')).find(({ text }) => text.includes('不想要了'))!
  await service.operate('tickets', '卖家拒绝', { id: ticket.id, why: '已经寄出了' })
  // Without the ticket, the buyer still sees the steps and can withdraw the request.
  const endRefusal = await service.refuse('/hcenter/event/detail')
  await fan.reload()
  await fan.sees('撤销退款')
  await endRefusal()
  await fan.tap(/点此重试/)
  await fan.sees('卖家已【拒绝退款】')
  await fan.sees('拒绝理由：已经寄出了')
  await service.operate('tickets', '买家申请裁决', { id: ticket.id })
  await service.operate('tickets', '裁决退款', { id: ticket.id })
  const state = fan.front.getByText('付款状态').locator('..')
  await fan.goBack()
  await expect(state).toContainText('已退款')

  await request('应援色渔夫帽')
  await service.operate('clock', '快进', { hours: 48 })
  await fan.sees('卖家已【同意退款】')
  await expect(fan.front.getByText('撤销退款')).toHaveCount(0)
  await fan.goBack()
  await expect(state).toContainText('已退款')
})

test('viewing the address of an order does not change the address of the next one', async ({
  phone,
}) => {
  await phone.signIn(FAN)
  await phone.open('/pages/mine/order?current=2')
  const order = (title: string) => phone.front.getByRole('article').filter({ hasText: title })
  await order('演唱会限定小熊').getByText('查看详情').tap()
  await phone.tap('修改地址')
  await expect(sheet(phone)).toContainText('文一西路')
  await find(phone, '熊猫公仔')
  await phone.tap('立刻购买')
  await expect(sheet(phone)).toContainText('锦绣路')

  await phone.open('/pages/mine/order?current=2')
  await order('星河演唱会灯牌').getByText('查看详情').tap()
  await phone.tap(/顺丰速运 -- /)
  await phone.sees('快件已送达')
  await phone.sees(/收货地址：(上海|浙江|江苏)/)
})

test('a seller has to check an address that the buyer has changed in the meantime', async ({
  phone: seller,
  phoneOf,
}) => {
  const title = '演唱会限定小熊'
  await seller.signIn(SELLER)
  await seller.open('/pages/mine/market')
  const goods = seller.front.getByRole('article').filter({ hasText: title })
  await expect(goods).toBeVisible()

  const buyer = await phoneOf(FAN)
  await openOrder(buyer, title)
  const move = async (from: RegExp, to: RegExp) => {
    await buyer.tap('修改地址')
    await sheet(buyer).getByText(from).tap()
    await buyer.tap(to)
    await buyer.isOn('pages/market/order2')
    await buyer.tap('确定')
    await buyer.sees('订单配送地址编辑成功')
  }
  await move(/文一西路/, /锦绣路/)
  await goods.getByText('上传运单').tap()
  await expect(sheet(seller)).toContainText('锦绣路')

  await move(/锦绣路/, /文一西路/)
  await sheet(seller).getByText('快递公司').tap()
  await seller.page.getByRole('dialog').getByText('中通快递').tap()
  await sheet(seller).getByPlaceholder('请输入运单号').fill('ZT7788')
  await seller.tap('确定')
  await seller.sees('买家修改了收货地址，请核对')
  await expect(sheet(seller)).toContainText('文一西路')
  await seller.tap('确定')
  await seller.sees('运单上传成功')
})

test('a late response closes only its own dialog, not one that was opened since', async ({
  phone,
}) => {
  await phone.signIn(SELLER)
  await phone.open('/pages/mine/market')
  const listed = phone.front.getByRole('article').filter({ hasText: '下架物品' })
  await expect(listed.first()).toBeVisible()
  const before = await listed.count()
  /** Takes the first item off the market and closes the dialog before the response arrives. */
  async function takeDown() {
    await listed.first().getByText('下架物品').tap()
    const answer = await phone.holdAnswer('**/market/mine/status')
    await phone.tap('确定')
    await phone.tap('取消')
    await expect(sheet(phone)).toHaveCount(0)
    return answer
  }

  let answer = await takeDown()
  await phone.tap('上传运单')
  await sheet(phone).getByPlaceholder('请输入运单号').fill('SF10')
  answer()
  await expect(listed).toHaveCount(before - 1)
  await expect(sheet(phone).getByPlaceholder('请输入运单号')).toHaveValue('SF10')
  await phone.tap('取消')

  // The same question about another item is a separate popup.
  answer = await takeDown()
  await listed.last().getByText('下架物品').tap()
  answer()
  await expect(listed).toHaveCount(before - 2)
  await expect(sheet(phone)).toContainText('您确定下架当前的物品么')
})

test('a long text does not scroll while the user types, and the next tap hits its button', async ({
  phone,
}) => {
  await phone.signIn(SELLER)
  await phone.open('/pages/market/apply')
  await phone.front.getByPlaceholder(/在这里详细描述/).fill('九成新\n'.repeat(40))
  const add = phone.front.getByRole('button', { name: '添加图片' })
  await add.scrollIntoViewIfNeeded()
  const before = await add.boundingBox()
  await phone.page.keyboard.type('完')
  expect(await add.boundingBox()).toEqual(before)
  await phone.pickFiles('添加图片', await picture())
  await expect(add).toContainText('1/9')
})

test('a swipe on the categories scrolls them and does not change the pane', async ({ phone }) => {
  await phone.open('/pages/mall/index')
  // Without a Chinese font, all tabs would fit, and nothing could scroll.
  await phone.page.addStyleTag({ content: '[role=tab] { min-width: 20vw }' })
  const kinds = phone.front.getByRole('tablist').filter({ hasText: '小卡' })
  const { y, height } = (await kinds.boundingBox())!
  await phone.swipe([300, y + height / 2], [40, y + height / 2])
  await expect.poll(() => kinds.evaluate((list) => list.scrollLeft)).toBeGreaterThan(0)
  await expect(phone.front.getByLabel('搜索二手')).toBeInViewport()
  await phone.swipe([300, 500], [40, 500])
  await expect(phone.front.getByLabel('搜索商城')).toBeInViewport()
})
