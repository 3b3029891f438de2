import { expect, test, TYPED, type Phone } from './phone'

const FAN = '13800000001'
const CHESTNUT = '13800000002'
const STATION = '13800000003'

const cards = (phone: Phone) => phone.front.getByRole('button', { name: /¥/ })
const sheet = (phone: Phone) => phone.front.getByRole('dialog').last()

/** Fills in one of the services in the shop form. `place` starts at 0. */
async function describe(phone: Phone, place: number, title: string, price: string) {
  await phone.front.getByLabel('技能服务').nth(place).fill(title)
  await phone.front.getByText('技能类型').nth(place).tap()
  await sheet(phone).getByText('手账').tap()
  await phone.front.getByLabel('服务价格').nth(place).fill(price)
  await phone.front.getByLabel('服务描述').nth(place).fill(`按张计价\n${TYPED}`)
}

async function search(phone: Phone, words: string) {
  await phone.open(`/pages/skill/list?s=${encodeURIComponent(words)}`)
}

test('a fan opens a shop, and another user finds and buys its services', async ({
  phone: seller,
  phoneOf,
  service,
}) => {
  test.slow()
  await seller.signIn(CHESTNUT)
  await seller.open('/pages/skill/index')
  await seller.front.getByLabel('发布').tap()
  await seller.tap('服务')
  await seller.isOn('pages/skill/apply')
  await seller.pickCroppedPicture('封面图')
  await seller.front.getByLabel('店铺名').fill('栗子修图')
  await describe(seller, 0, '精修照片', '0')
  await seller.tap('发布')
  await seller.sees('服务价格应该在1-99999之间')
  await seller.front.getByLabel('服务价格').fill('19.9')
  await seller.loseAnswer('**/skill/doMerchant')
  await seller.tap('发布')
  await seller.sees('网络发生的波动，请稍后再试')
  await seller.tap('发布')
  await seller.sees('刚才那次已经成功，没有重复提交')
  await seller.isOn('pages/skill/order')
  const [shop] = await service.desk('skillShops')
  await service.operate('skillShops', '上架', { id: shop!.id })

  await seller.open('/pages/skill/apply')
  await seller.tap('+添加服务')
  await describe(seller, 1, '拼图精修', '30')
  await seller.tap('重选编辑')
  await seller.sees('技能服务发布成功')

  const buyer = await phoneOf(FAN)
  await search(buyer, '精修')
  await expect(cards(buyer)).toHaveText([/精修照片/, /拼图精修/, /路透图精修/])
  await buyer.front.getByRole('button', { name: '预算' }).tap()
  await buyer.front.getByPlaceholder('最大金额').fill('20')
  await buyer.front.getByText('确定').locator('visible=true').tap()
  await expect(cards(buyer)).toHaveText([/精修照片/])

  await cards(buyer).tap()
  await buyer.sees(TYPED)
  await buyer.tap('立刻预约')
  await sheet(buyer).getByLabel('购买数量', { exact: true }).fill('2')
  await sheet(buyer).getByLabel('增加购买数量').tap()
  await expect(sheet(buyer)).toContainText('¥59.70')
  await buyer.tap('结算')
  await buyer.tap('立即支付')
  await buyer.sees('请填写备注!')
  await sheet(buyer).getByLabel('备注').fill('暖一点')
  await sheet(buyer).getByRole('button', { name: '关闭' }).tap()
  await buyer.tap('结算')
  await expect(sheet(buyer).getByLabel('备注')).toHaveValue('暖一点')
  await buyer.tap('技能卡')
  await buyer.tap('十元代金卡')
  await buyer.tap('确认使用')
  await buyer.isOn('pages/skill/detailv2')
  await expect(sheet(buyer).getByLabel('备注')).toHaveValue('暖一点')
  await buyer.tap('立即支付')
  await expect(buyer.page.getByRole('dialog', { name: '支付宝' })).toContainText('49.70')
  await buyer.pay('完成')
  await buyer.isOn('pages/paysuccess')
  await buyer.open('/pages/mine/order')
  await expect(buyer.front.getByRole('article').first()).toContainText(/精修照片.*购买数量：3/)
  await buyer.front.getByText('查看详情').first().tap()
  await buyer.isOn('pages/skill/order_detail')
  await expect(buyer.front).toContainText(/已付款：¥59.70\s*其中技能卡抵扣：¥10/)
  // The page shows the order and its service, not the buyer's other tasks and purchases.
  await expect(buyer.front.getByRole('article')).toHaveCount(2)
  const steps = buyer.front.getByRole('article').last().getByRole('button')
  await expect(steps).toHaveText(['申请退款', '联系对方', '验收付款'])
  await steps.last().tap()
  await buyer.tap('确定')
  await expect(steps).toHaveText(['联系对方', '评分'])

  await seller.open('/pages/skill/order')
  const ordered = seller.front.getByRole('article').filter({ hasText: '我来完成' }).first()
  await expect(ordered).toContainText(/精修照片.*购买数量：3.*买家备注：暖一点/s)
  await seller.open('/pages/skill/apply')
  await seller.front.getByLabel('删除服务').first().tap()
  await seller.tap('重选编辑')
  await seller.isOn('pages/skill/order')
  await ordered.getByRole('button', { name: '联系对方' }).tap()
  await seller.isOn('pages/chat/detail')
  await steps.first().tap()
  await buyer.isOn('pages/chat/detail')
  await buyer.tap('精修照片')
  await expect(buyer.front.getByRole('button', { name: '未上架' })).toBeDisabled()
})

test('a service is removed from its shop only when the change is saved', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn(STATION)
  const buyer = await phoneOf(FAN)
  const found = async () => {
    await search(buyer, '生日海报设计')
    await expect(buyer.front.getByText(/^¥|暂无数据/).first()).toBeVisible()
    return cards(buyer).count()
  }

  await phone.open('/pages/skill/apply')
  await phone.front.getByLabel('删除服务').nth(1).tap()
  await phone.front.getByLabel('技能服务').first().fill(' ')
  await phone.tap('重选编辑')
  await phone.sees('请填写技能服务名称')
  expect(await found()).toBe(1)

  await phone.front.getByLabel('技能服务').first().fill('应援视频剪辑')
  await phone.tap('重选编辑')
  await phone.sees('技能服务发布成功')
  expect(await found()).toBe(0)
})

test('a shop sells its services only to other users who are signed in', async ({
  phone,
  phoneOf,
}) => {
  await phone.open('/pages/skill/detail?idstr=poster-31c')
  await phone.tap('立刻预约')
  await sheet(phone).getByText('手幅排版').tap()
  await sheet(phone).getByLabel('增加购买数量').tap()
  await expect(sheet(phone)).toContainText('¥35')
  await phone.tap('结算')
  await phone.sees('请先登录账号!!!')
  await phone.open('/pages/skill/index_task')
  await phone.tap('演唱会路透调色')
  await phone.tap('接受任务')
  await phone.sees('请先登录账号!!!')

  await phone.open('/pages/skill/detail?idstr=none')
  await phone.sees('该技能店铺不存在')
  await expect(phone.front.getByText('立刻预约')).toHaveCount(0)

  const owner = await phoneOf('13800000004')
  await owner.open('/pages/skill/detail?idstr=poster-31c')
  await owner.tap('我的服务')
  await owner.isOn('pages/skill/order')
})

test('a user can search the task board, which marks expired tasks, and the market page hides them', async ({
  phone,
  service,
}) => {
  await phone.open('/pages/skill/index')
  const strip = phone.front.getByRole('listitem')
  await expect(strip).toHaveCount(6)
  const first = await strip.first().textContent()
  await phone.tap('急需板报')
  await phone.isOn('pages/skill/index_task')
  await phone.front.getByRole('tab', { name: '手账' }).tap()
  const box = phone.front.getByPlaceholder('搜索资源')
  await box.fill('手账')
  await box.press('Enter')
  await expect(cards(phone)).toHaveText([/票根手账内页/, /手账封面烫金图/])

  await phone.goBack()
  await phone.isOn('pages/skill/index')
  expect(await strip.first().textContent()).toBe(first)
  await expect(strip).toHaveCount(6)

  await service.operate('clock', '快进', { hours: 24 * 60 })
  await phone.open('/pages/skill/index_task')
  await expect(cards(phone).first().getByText('已过期')).toBeVisible()
  await phone.reload()
  await phone.open('/pages/skill/index')
  await expect(cards(phone).first()).toBeVisible()
  await expect(phone.front.getByText('急需板报')).toHaveCount(0)
})
