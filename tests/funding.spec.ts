import { readFile } from 'node:fs/promises'
import { expect, test, type Phone } from './phone'

const fill = (phone: Phone, label: string, text: string) =>
  phone.front.getByLabel(label, { exact: true }).last().fill(text)

const sheet = (phone: Phone) => phone.front.getByRole('dialog')

/** Finds a project by some words, and opens the sheet with its goods. */
async function choose(phone: Phone, words: string, title: string) {
  await phone.open('/pages/idols/index')
  const search = phone.front.getByRole('searchbox')
  await search.fill(words)
  await search.press('Enter')
  await phone.isOn('pages/idols/list')
  await phone.tap(title)
  await phone.isOn('pages/idols/detail')
  await phone.tap('立刻购买')
  await expect(sheet(phone)).toContainText('购买数量')
}

test('a project is launched, refused, changed, bought up and shipped', async ({
  phone: station,
  service,
  meet,
}) => {
  test.slow()
  const TITLE = '林夏生日 · 路灯应援'
  await station.signIn('13800000003')
  await station.open('/pages/idols/index')
  await station.front.getByLabel('发起活动').tap()
  await station.tap('筹集模式')
  await station.isOn('pages/idols/apply')
  await station.giveCut('活动宣传图')
  await fill(station, '标题', TITLE)
  await fill(station, '简介', '一起点亮回家的路')
  await station.turn('实物发货')
  await fill(station, '常规地区邮费', '6')
  await fill(station, '偏远地区邮费', '15')
  await fill(station, '商品名称', '礼包A')
  await fill(station, '商品库存', '3')
  await fill(station, '商品价格', '12.5')
  await fill(station, '限购', '2')
  await station.giveCut('商品图片')
  await station.turn('隐藏金额')

  await station.tap('发布')
  await station.sees('请同意项目发起者协议')
  await station.front.getByRole('checkbox').tap()
  await station.tap('发布')
  await station.isOn('pages/idols/waiting')
  await station.sees('等待审核')

  const [project] = await service.desk('projects')
  expect(project!.text).toContain(TITLE)
  await service.operate('projects', '拒绝', { id: project!.id, memo: '封面看不清' })
  await station.page.reload()
  await station.sees('被拒原因：封面看不清')
  await station.tap('修改方案')
  await expect(station.front.getByLabel('商品价格')).toHaveValue('12.5')
  await expect(station.front.getByLabel('偏远地区邮费')).toHaveValue('15')
  await expect(station.front.getByLabel('简介')).toHaveValue('一起点亮回家的路')
  await station.tap('发布')
  await station.sees('等待审核')
  await service.operate('projects', '通过', { id: project!.id })

  // The friend lives in a remote province.
  const friend = await meet('13800000002')
  await choose(friend, ' 路灯', TITLE)
  const number = sheet(friend).getByRole('spinbutton')
  await number.fill('5')
  await friend.sees('商品库存不足,无法增加了哟!')
  await expect(number).toHaveValue('0')
  await number.fill('2')
  await expect(sheet(friend)).toContainText('￥25.00')
  await friend.tap('结算')
  await friend.isOn('pages/mine/payment/idols')
  await friend.sees('¥15.00')
  await friend.sees('¥40.00')
  await friend.front.getByRole('checkbox', { name: '安心应援' }).tap()
  await friend.sees('¥42.00')
  await friend.tap('确认支付')
  await expect(friend.page.getByRole('dialog', { name: '支付宝' })).toContainText('¥42.00')
  await friend.pay('完成')
  await friend.sees('支付成功,感谢您的支持.')
  await friend.isOn('pages/paysuccess')
  await friend.page.goBack()
  await friend.isOn('pages/idols/detail')
  await friend.tap('立刻购买')
  await sheet(friend).locator('.van-stepper__plus').tap()
  await friend.sees('已达限购上限,不允许购买更多了哟!')

  const fan = await meet('13800000001')
  await choose(fan, '林夏', TITLE)
  await sheet(fan).locator('.van-stepper__plus').tap()
  await fan.tap('结算')
  await fan.sees('¥18.50')
  await fan.tap('确认支付')
  await fan.pay('完成')
  await fan.isOn('pages/paysuccess')
  await fan.page.goBack()
  await expect(fan.front.getByText('¥40')).toBeVisible()
  await expect(fan.front.getByText('¥18.5').first()).toBeVisible()

  await station.page.reload()
  await station.sees('已卖3件/获得58.5元')
  await station.page.route('**/shipexport*', (route) => route.fulfill({ status: 500 }), {
    times: 1,
  })
  await station.tap('发货名单')
  await station.sees('下载请求处理失败...')
  const download = station.page.waitForEvent('download')
  await station.tap('发货名单')
  const list = await readFile(await (await download).path(), 'utf8')
  expect(list).toContain('西藏拉萨市城关区')
  expect(list).toContain('上海浦东新区')
})

test('a private project opens with its code, and the next time by itself', async ({ phone }) => {
  await phone.open('/pages/idols/detail?id=2')
  await expect(sheet(phone)).toContainText('隐私模式')
  await phone.page.touchscreen.tap(180, 60)
  await sheet(phone).getByRole('textbox').fill('Lx0520')
  await phone.tap('确定')
  await phone.sees('验证码不正确')
  await sheet(phone).getByRole('textbox').fill('Lx0520bj')
  await phone.tap('确定')
  await phone.sees('已售件数')
  await expect(sheet(phone)).toHaveCount(0)
  await phone.page.reload()
  await phone.sees('已售件数')
})

test('who has no station reads what it takes to launch a project', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/idols/index')
  await phone.front.getByLabel('发起活动').tap()
  await phone.isOn('pages/idols/explain')
  await phone.sees('应援站（未认证）')
  await phone.tap('发起经费筹集')
  await phone.isOn('pages/site-certify')
})

test('the balance of a deposit is set once, when the project is over', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/idols/waiting?id=6')
  await phone.tap('定金补缴')
  await phone.sees('只能在活动结束后提交')
  await service.operate('clock', '快进', { hours: 5 * 24 })
  await phone.page.reload()
  await phone.sees('剩余0天')
  await phone.tap('定金补缴')
  await phone.tap('确定')
  await phone.sees('请填写补款金额，若无需补款请填0')
  const balance = sheet(phone).getByLabel('应援棒补缴金额')
  await balance.fill('30')
  await phone.tap('确定')
  await expect(sheet(phone)).toHaveCount(0)
  await phone.tap('定金补缴')
  await expect(balance).toHaveValue('30')
  await expect(sheet(phone).getByText('确定')).toHaveCount(0)
})
