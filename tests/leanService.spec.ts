import { expect, test, type Phone } from './phone'

/*
 * The local service sends fields that other services omit or format differently. These features must work without them.
 */

/** Passes every field of all responses through `revive`. Returning `undefined` removes the field. */
const receives = (phone: Phone, revive: (name: string, value: object) => unknown) =>
  phone.page.addInitScript(`{
    const parse = JSON.parse
    JSON.parse = (text) => parse(text, ${revive})
  }`)

const sheet = (phone: Phone) => phone.front.getByRole('dialog')

test('a service without a status can be booked on its own page', async ({ phone }) => {
  await receives(phone, (name, value) => (name === 'status' ? undefined : value))
  await phone.signIn()
  await phone.open('/pages/skill/detailv2?idstr=film-frames-6k5')
  await phone.tap('立刻预约')
  await sheet(phone).getByLabel('增加购买数量').tap()
  await phone.tap('结算')
  await phone.fill({ 备注: '暖一点' })
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.sees('支付成功')
})

test('a pet without an id or an organisation is adopted by the id in the page address', async ({
  phone,
}) => {
  await receives(phone, (name, value) =>
    name === 'pet' ? { ...value, id: undefined, orgs: [] } : value,
  )
  await phone.signIn()
  await phone.open('/pages/activity/petsite')
  await phone.tap('橘子')
  await phone.sees('助养记录')
  await expect(phone.front.locator('.org')).toHaveCount(0)
  await phone.tap('领养')
  await phone.tap('代表捐赠人')
  await phone.tap('林夏')
  await phone.tap('确认')
  await phone.tap('结算')
  await phone.fill({ 备注: '微信 xiaoman' })
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
  await phone.goBack()
  await phone.sees('已被领养')
})

test('a purchase of pomelos counts for the group in the page address', async ({ phone }) => {
  await receives(phone, (name, value) => (name === 'datas' ? { ...value, id: undefined } : value))
  await phone.signIn()
  await phone.open('/pages/activity/welfare/detail?s=801')
  await phone.tap('参与TA发起的拼团')
  await phone.tap('结算')
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.sees('支付成功,感谢您的支持.')
  await expect(phone.front).toContainText('小满')
})

test('pomelo parcels show the regions of their campaign, and open without the totals of the user', async ({
  phone,
}) => {
  await receives(phone, (name, value) => {
    if ('treeWeight' in Object(value)) return { ...value, citys: { 2: '华东地区' } }
    return name === 'mine' && 'ltimes' in Object(value) ? undefined : value
  })
  await phone.signIn()
  await phone.open('/pages/activity/welfare/orders')
  await phone.sees(/地址：华东地区/)
  await phone.sees('待发货0斤')
  await phone.tap('新增发货订单')
  await phone.sees('剩余0份')
})

test('pomelos that are no longer on sale can be shipped, also to an old address without a region', async ({
  phone,
}) => {
  await receives(phone, (name, value) => {
    if (name === 'goods' && Array.isArray(value)) return value.slice(1)
    return name === 'attchs' ? { ...value, citykey: 0, city: null, address: null } : value
  })
  await phone.signIn()
  await phone.open('/pages/activity/welfare/orders')
  await expect(phone.front.locator('article').first()).toContainText('5斤白柚')
  await phone.tap('修改')
  await phone.sees('剩余2份')
  await phone.tap('确认')
  await phone.sees('请选择所在地区')
  await phone.tap('取消')

  await phone.tap('新增发货订单')
  await phone.tap('白柚')
  await phone.sees('剩余1份')
  await sheet(phone).getByRole('spinbutton').fill('1')
  await phone.toggleSwitch('党支部处理')
  await phone.tap('确认')
  await expect(sheet(phone)).toHaveCount(0)
  await expect(phone.front.locator('article')).toHaveCount(4)
})

test('a campaign without some of its data shows the rest, and sells nothing without a price', async ({
  phone,
}) => {
  await receives(phone, (name, value) => (/^(amount|datas|news|wish)$/.test(name) ? null : value))
  await phone.signIn()
  await phone.open('/pages/activity/petfood/index')
  await phone.sees('暂不支持')
  await expect(phone.front).toContainText('林夏')
  await phone.open('/pages/activity/vow')
  await phone.sees('已收集许愿')
  await phone.tap('立即许愿')
  await phone.sees('许愿金暂未公布，请稍后再试')
  await phone.tap('我的愿望')
  await phone.front.getByText('查看详情').first().tap()
  await phone.isOn('pages/activity/vow_order')
  await phone.tap('愿望管家留言')
  await phone.isOn('pages/helpcenter/present')
})

test('stars with equal donations share a place if the service sends no ranks', async ({
  phone,
}) => {
  await receives(phone, (name, value) =>
    name === 'amount' ? 100 : name === 'rank' ? undefined : value,
  )
  await phone.open('/pages/benefit/rank?id=8')
  await expect(phone.front.getByAltText('第1名').nth(3)).toBeVisible()
})

test('a station can manage its battle even if the project comes without the battle code', async ({
  phone,
  service,
}) => {
  await receives(phone, (name, value) => (name === 'pkgroup' ? undefined : value))
  const battle = (await service.desk('projects')).find(({ text }) => text.includes('花墙'))!
  await phone.signIn('13800000003')
  await phone.open(`/pages/idols/waiting?id=${battle.id}`)
  await phone.tap('组队管理')
  await phone.isOn('pages/idols/pkgroup')
  await expect(phone.front.getByRole('article')).toHaveCount(2)
})

/** Returns the project in a response as if staff had taken it offline again. */
const offline = (name: string, value: object) =>
  name === 'datas' ? { ...value, status: 2, pkgroup: null } : value

test('goods that somebody has bought stay in a project that is offline again', async ({
  phone,
}) => {
  await receives(phone, offline)
  await phone.signIn('13800000003')
  await phone.open('/pages/idols/apply?id=1')
  await phone.tap('+添加商品')
  await expect(phone.front.getByRole('button', { name: '删除商品' })).toHaveCount(1)
})

test('a stored battle project without a code opens, and its code is optional', async ({
  phone,
}) => {
  await receives(phone, offline)
  await phone.signIn('13800000003')
  await phone.open('/pages/idols/apply_pk?id=14')
  await phone.tap('未选择')
  await expect(sheet(phone)).toContainText('组队PK')
  await phone.goBack()
  await expect(sheet(phone)).toHaveCount(0)
  await phone.isOn('pages/idols/apply_pk')
})

test('battles and certificates open without the data of their stations and users', async ({
  phone,
}) => {
  await receives(phone, (name, value) => (/^(site|user)$/.test(name) ? null : value))
  await phone.open('/pages/idols/detail?id=14')
  await phone.tap('PK比拼情况')
  await phone.isOn('pages/idols/detail_pk')
  await phone.open('/pages/idols/paycertify?s=500002;10086201;0;')
  await phone.sees('购买商品：')
  await expect(phone.front.getByText('付款用户：')).toHaveCount(0)
})

test('shipping to a remote province costs more even if its key is a number', async ({ phone }) => {
  await receives(phone, (name, value) => (name === 'citykey' ? Number(value) : value))
  // This user's address is in 西藏.
  await phone.signIn('13800000002')
  await phone.open('/pages/mall/detail?id=1')
  await phone.tap('立刻购买')
  await sheet(phone).locator('.van-stepper__plus').tap()
  await phone.tap('结算')
  await expect(sheet(phone)).toContainText('运费¥15')
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
})

test('a fan without statistics has a page', async ({ phone }) => {
  await receives(phone, (name, value) => (name === 'stats' ? null : value))
  await phone.open('/pages/star/fans/home?id=10086203')
  await phone.sees(/0\s*获赞/)
})

test('an empty ranking of albums still shows its note', async ({ phone }) => {
  await receives(phone, (name, value) => (name === 'list' ? [] : value))
  await phone.open('/pages/star/album/index')
  await phone.sees('暂无数据')
  await expect(phone.front.getByText(/^\* /)).toBeVisible()
})

test('an auction without a list of bidders appears among the other goods', async ({ phone }) => {
  await receives(phone, (name, value) => (name === 'jusers' ? undefined : value))
  await phone.open('/pages/market/list?s=')
  await expect(phone.front.getByRole('button', { name: /¥/ }).nth(5)).toBeVisible()
})

test('a withdrawal starts with the first fee plan that is offered', async ({ phone }) => {
  await receives(phone, (name, value) =>
    name === '1' && 'ratio' in Object(value) ? undefined : value,
  )
  await phone.signIn('13800000003')
  await phone.open('/pages/idols/withdraw?id=1')
  await expect(phone.front).toContainText(/手续费1.00%（¥\d+.*当日到账/)
})

test('pages without any rows open even if their empty lists are missing', async ({ phone }) => {
  await receives(phone, (name, value) =>
    Array.isArray(value) && /^(btorgs|category|items?|list|users)$/.test(name) ? undefined : value,
  )
  await phone.signIn()
  for (const [path, text] of [
    ['benefit/detail?id=1', '捐赠提示'],
    ['benefit/index', '公益组织'],
    ['benefit/upload', '相关明星'],
    ['activity/petdesc?id=1', '领养'],
    ['activity/petfood/index', '累计捐赠口粮'],
    ['activity/welfare/detail?s=801', '倒计时'],
    ['activity/welfare/dotuan', '认领数量(棵)'],
    ['idols/detail?id=8', '竞拍结束'],
  ]) {
    await phone.open(`/pages/${path}`)
    await expect(phone.front).toContainText(text!)
  }
})
