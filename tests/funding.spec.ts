import { readFile } from 'node:fs/promises'
import { expect, test, type Phone } from './phone'

const fill = (phone: Phone, label: string, text: string) =>
  phone.front.getByLabel(label, { exact: true }).last().fill(text)

const sheet = (phone: Phone) => phone.front.getByRole('dialog')

/** Searches for a project and opens the sheet with its goods. */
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

test('a station corrects a refused project, sells out, and downloads the shipping list', async ({
  phone: station,
  service,
  phoneOf,
}) => {
  test.slow()
  const TITLE = '林夏生日 · 路灯应援'
  await station.signIn('13800000003')
  await station.open('/pages/idols/index')
  await station.front.getByLabel('发起活动').tap()
  await station.tap('筹集模式')
  await station.isOn('pages/idols/apply')
  await station.pickCroppedPicture('活动宣传图')
  await fill(station, '标题', TITLE)
  await fill(station, '简介', '一起点亮回家的路')
  await station.toggleSwitch('实物发货')
  await fill(station, '常规地区邮费', '6')
  await fill(station, '偏远地区邮费', '15')
  await fill(station, '商品名称', '礼包A')
  await fill(station, '商品库存', '3')
  await fill(station, '商品价格', '12.5')
  await fill(station, '限购', '2')
  await station.pickCroppedPicture('商品图片')
  await station.toggleSwitch('隐藏金额')

  await station.tap('发布')
  await station.sees('请同意项目发起者协议')
  await station.front.getByRole('checkbox').tap()
  await station.tap('发布')
  await station.isOn('pages/idols/waiting')
  await station.sees('等待审核')

  const [project] = await service.desk('projects')
  expect(project!.text).toContain(TITLE)
  await service.operate('projects', '拒绝', { id: project!.id, memo: '封面看不清' })
  await station.reload()
  await station.sees('被拒原因：封面看不清')
  await station.tap('修改方案')
  await expect(station.front.getByLabel('商品价格')).toHaveValue('12.5')
  await expect(station.front.getByLabel('偏远地区邮费')).toHaveValue('15')
  await expect(station.front.getByLabel('简介')).toHaveValue('一起点亮回家的路')
  await station.tap('发布')
  await station.sees('等待审核')
  await station.goBack()
  await station.isOn('pages/idols/index')
  await station.page.goForward()
  await station.isOn('pages/idols/waiting')
  await service.operate('projects', '通过', { id: project!.id })

  // This user's address is in a remote province.
  const friend = await phoneOf('13800000002')
  await choose(friend, ' 路灯', TITLE)
  const number = sheet(friend).getByRole('spinbutton')
  await number.fill('5')
  await friend.sees('商品库存不足,无法增加了哟!')
  await expect(number).toHaveValue('0')
  await number.fill('2')
  await expect(sheet(friend)).toContainText('¥25')
  await friend.tap('结算')
  await friend.isOn('pages/mine/payment/idols')
  await friend.sees('¥15')
  await friend.sees('¥40')
  await friend.front.getByRole('checkbox', { name: '安心应援' }).tap()
  await friend.sees('¥42')
  await friend.tap('确认支付')
  await expect(friend.page.getByRole('dialog', { name: '支付宝' })).toContainText('¥42.00')
  await friend.pay('完成')
  await friend.sees('支付成功,感谢您的支持.')
  await friend.isOn('pages/paysuccess')
  await friend.goBack()
  await friend.isOn('pages/idols/detail')
  await friend.tap('立刻购买')
  await sheet(friend).locator('.van-stepper__plus').tap()
  await friend.sees('已达限购上限,不允许购买更多了哟!')

  const fan = await phoneOf('13800000001')
  await choose(fan, '林夏', TITLE)
  await sheet(fan).locator('.van-stepper__plus').tap()
  await fan.tap('结算')
  await fan.sees('¥18.50')
  await fan.tap('确认支付')
  await fan.pay('完成')
  await fan.isOn('pages/paysuccess')
  await fan.goBack()
  await expect(fan.front.getByText('¥40').last()).toBeVisible()
  await expect(fan.front.getByText('¥18.50').first()).toBeVisible()

  await station.reload()
  await station.sees('已卖3件/获得¥58.50')
  await station.interceptNext('**/shipexport*', (route) => route.fulfill({ status: 500 }))
  await station.tap('发货名单')
  await station.sees('下载请求处理失败...')
  const download = station.page.waitForEvent('download')
  await station.tap('发货名单')
  const list = await readFile(await (await download).path(), 'utf8')
  expect(list).toContain('西藏拉萨市城关区')
  expect(list).toContain('上海浦东新区')
})

test('the link to the shipping list shows addresses only while its user works for the station', async ({
  phone: head,
  phoneOf,
  browser,
}) => {
  const finance = await phoneOf('13800000005')
  await finance.open('/pages/idols/waiting?id=1')
  await finance.page.evaluate(() => {
    navigator.clipboard.writeText = async (text) => void (document.title = text)
  })
  await finance.tap('复制链接')
  await finance.sees('链接地址复制成功！')
  const [link] = /http\S+/.exec(await finance.page.title())!
  const computer = await browser.newPage()
  await computer.goto(link)
  await expect(computer.getByRole('table')).toContainText('陈小满')

  await head.signIn('13800000003')
  await head.open('/pages/idols/station/power_index?sid=801')
  await head.front.getByRole('checkbox', { name: '选择阿柚' }).tap()
  await head.tap('删除')
  await head.tap('确认')
  await head.sees('删除成功')

  await computer.getByRole('button', { name: '提交' }).click()
  await expect(computer.getByRole('heading')).toHaveText('链接已失效，请至后台重新复制')
  await expect(computer.getByRole('table')).toHaveCount(0)
  await computer.close()
  await finance.tap('复制链接')
  await finance.sees('您还没有应援站')
})

test('a private project asks for its code once, and then opens without it', async ({
  phone,
  service,
}) => {
  await phone.open('/pages/idols/detail?id=2')
  await expect(sheet(phone)).toContainText('隐私模式')
  await phone.tapAt(180, 60)
  await phone.tap('联系项目发起人')
  await phone.isOn('pages/idols/station/order')
  await phone.goBack()
  await sheet(phone).getByRole('textbox').fill('Lx0520')
  await phone.tap('确定')
  await phone.sees('验证码不正确')
  await sheet(phone).getByRole('textbox').fill('Lx0520bj')
  const recover = await service.refuse('/idols/detail')
  await phone.tap('确定')
  await phone.sees('服务器忙,请稍后再试.')
  await recover()
  await phone.tap('确定')
  await phone.sees('已售件数')
  await expect(sheet(phone)).toHaveCount(0)
  await phone.reload()
  await phone.sees('已售件数')
})

test('a user without a station sees what is required to launch a project', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/idols/index')
  await phone.front.getByLabel('发起活动').tap()
  await phone.isOn('pages/idols/explain')
  await phone.sees('应援站（未认证）')
  await phone.tap('发起经费筹集')
  await phone.isOn('pages/site-certify')

  await phone.open('/pages/idols/apply?id=1')
  await phone.sees('您还没有应援站')
  await phone.tap('查看发起条件')
  await phone.isOn('pages/idols/explain')
})

test('a station sets the balance of a deposit once, on the last day, and the fan pays it after the project has ended', async ({
  phone,
  service,
  phoneOf,
}) => {
  const fan = await phoneOf('13800000001')
  await fan.open('/pages/idols/detail?id=6')
  await fan.tap('立刻购买')
  const more = sheet(fan).locator('.van-stepper__plus')
  await more.tap()
  await more.tap()
  await sheet(fan).getByText('结算').tap()
  await fan.payCheckout('¥50.00')

  await phone.signIn('13800000003')
  await phone.open('/pages/idols/waiting?id=6')
  await phone.tap('定金补缴')
  await phone.sees('只能在活动结束后提交')
  await service.operate('clock', '快进', { hours: 4.5 * 24 })
  await phone.reload()
  await phone.sees('剩余1天')
  await phone.tap('定金补缴')
  await phone.tap('确定')
  await phone.sees('请填写补款金额，若无需补款请填0')
  const balance = sheet(phone).getByLabel('应援棒补缴金额')
  await balance.fill('50')
  // Another administrator is faster. The form then shows the saved amount, not the typed one.
  const other = await phoneOf('13800000006')
  await other.open('/pages/idols/waiting?id=6')
  await other.tap('定金补缴')
  await sheet(other).getByLabel('应援棒补缴金额').fill('30')
  await other.tap('确定')
  await expect(sheet(other)).toHaveCount(0)
  await other.tap('定金补缴')
  await expect(sheet(other).getByLabel('应援棒补缴金额')).toHaveValue('30')
  await phone.tap('确定')
  await phone.sees('定金补款已经提交')
  await expect(balance).toHaveValue('30')
  await expect(sheet(phone).getByText('确定')).toHaveCount(0)

  await fan.reload()
  await fan.tap('立刻购买')
  await expect(sheet(fan)).toContainText('此为定金，另需补差价¥30/件')
  await service.operate('clock', '快进', { hours: 24 })
  // The sheet closes with the project. Its step back in the browser's history could cancel the next page.
  await expect(sheet(fan)).toHaveCount(0)
  await fan.open('/pages/chat/sitemsg')
  await fan.sees('还需支付¥60')
  await fan.front.getByText('立即查看').first().tap()
  await fan.sees('需补差价：¥60')
  await fan.tap('支付差价')
  await expect(sheet(fan)).toContainText('¥60')
  // The balance payment is in no order list. If the response is lost, the user retries in the same sheet.
  await fan.loseAnswer('**/idols/join/prepaid')
  await sheet(fan).getByText('立即支付').tap()
  await fan.sees('未收到下单结果，请重试')
  await sheet(fan).getByText('立即支付').tap()
  await fan.pay('完成')
  await fan.isOn('pages/paysuccess')
  await fan.goBack()
  await fan.sees('已补差价：¥60')
  await expect(fan.front).toContainText('合计：¥110')
})

test('forms and checkouts report what others have changed in a project, and keep the typed text', async ({
  phone,
  phoneOf,
}) => {
  const openForm = async (manager: Phone) => {
    await manager.tap('内容修改')
    await manager.front.getByRole('checkbox').tap()
  }
  const save = async (manager: Phone, fields: Record<string, string>) => {
    await manager.fill(fields)
    await manager.tap('发布')
    await manager.isOn('pages/idols/waiting')
  }
  const price = phone.front.getByLabel('商品价格').first()
  const raisePrice = async () => {
    await price.fill('35')
    await phone.tap('发布')
  }
  await phone.signIn('13800000003')
  await phone.open('/pages/idols/waiting?id=5')
  await openForm(phone)
  const colleague = await phoneOf('13800000006')
  await colleague.open('/pages/idols/waiting?id=5')
  await openForm(colleague)
  await colleague.toggleSwitch('额外备注')
  await colleague.tap('添加')
  await save(colleague, { 自定义1: '微博ID', 自定义2: '想说的话' })
  await raisePrice()
  await phone.sees('其他人刚刚修改过，请重新打开后修改')
  await phone.sees('已更新他人的修改')
  await expect(phone.front.getByLabel('自定义1', { exact: true })).toHaveValue('微博ID')
  await expect(price).toHaveValue('35')

  const fan = await phoneOf('13800000001')
  await fan.open('/pages/idols/detail?id=5')
  await fan.tap('立刻购买')
  await sheet(fan).locator('.van-stepper__plus').first().tap()
  await fan.tap('结算')
  await fan.fill({ 微博ID: '小满', 想说的话: '加油' })
  await phone.goBack()
  await openForm(phone)
  await save(phone, { 自定义1: '尺码' })
  await fan.tap('确认支付')
  await fan.sees('卖家要求的备注有变动')
  await expect(fan.front.getByLabel('想说的话')).toHaveValue('加油')
  await expect(fan.front.getByLabel('尺码')).toHaveValue('')
  await fan.fill({ 尺码: 'M' })

  await phone.tap('内容修改')
  await expect(price).toHaveValue('20')
  await fan.payCheckout('¥20')
  await raisePrice()
  await phone.sees('「数字专辑激活码」已有人购买')
  await expect(price).toHaveValue('35')
})

test('a station can change the stock of goods on sale, unless each piece has its own code', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/idols/apply?id=5')
  const stock = phone.front.getByLabel('商品库存', { exact: true })
  const endless = phone.front.getByRole('switch', { name: '是否允许超库存' })
  await expect(stock).toHaveValue('5')
  await expect(stock).toBeDisabled()
  await expect(endless.first()).toBeDisabled()
  await endless.last().tap()
  await stock.last().fill('80')
  await phone.front.getByRole('checkbox').tap()
  await phone.tap('发布')
  await phone.isOn('pages/idols/waiting')
})

test.describe('in another time zone', () => {
  test.use({ timezoneId: 'America/Los_Angeles' })

  test('saving a project does not change its end date', async ({ phone }) => {
    await phone.signIn('13800000003')
    await phone.open('/pages/idols/apply?id=1')
    const end = phone.front.getByLabel('截止日期')
    await expect(end).toHaveValue(/:/)
    const time = await end.inputValue()
    await phone.front.getByRole('checkbox').tap()
    await phone.tap('发布')
    await phone.isOn('pages/idols/waiting')
    await phone.follow('/pages/idols/apply?id=1')
    await phone.isOn('pages/idols/apply')
    await expect(end).toHaveValue(time)
  })
})
