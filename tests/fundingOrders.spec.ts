import { readFile } from 'node:fs/promises'
import { expect, picture, test } from './phone'

test('a supporter asks for a refund, and the station pays it after an SMS check', async ({
  phone,
  service,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open('/pages/idols/order?id=500002&issegs=0')
  const reason = phone.front.getByPlaceholder('请输入退款原因')
  const ask = async () => {
    await phone.tap('申请退款')
    await reason.fill('时间冲突了')
    await phone.tap('确定')
    await phone.sees('申请成功,等待粉丝站审核.')
  }
  await phone.tap('申请退款')
  const long = '长'.repeat(141)
  await reason.fill(long)
  await phone.tap('确定')
  await phone.sees('退款原因不能超过140字')
  await expect(reason).toHaveValue(long)
  await phone.tap('取消')
  await ask()
  await phone.tap('取消退款')
  await phone.sees('订单取消退款操作成功.')

  const station = await phoneOf('13800000003')
  await station.open('/pages/idols/waiting?id=1')
  await station.tap('订单操作')
  const row = station.front.getByRole('article').filter({ hasText: '申请退款' })
  const ticked = station.front.getByRole('checkbox', { checked: true })
  await station.front.getByRole('checkbox').first().tap()
  await ask()
  await station.tap('拒绝退款')
  await station.sees('您选中的订单中存在未申请退款的订单')
  await expect(row).toHaveCount(1)
  await expect(ticked).toHaveCount(1)
  // Leaving the page clears the selection.
  await station.goBack()
  await station.tap('订单操作')
  await expect(row).toHaveCount(1)
  await expect(ticked).toHaveCount(0)
  await row.getByText('查看').tap()
  await station.sees('退款理由：时间冲突了')
  await station.goBack()
  await row.getByRole('checkbox').tap()
  await station.tap('确认退款')
  const sheet = station.front.getByRole('dialog')
  await sheet.getByText('确定').tap()
  await station.sees('请获取短信验证码')
  const code = await station.getSmsCode()
  await sheet.getByPlaceholder('请输入验证码').fill('0000')
  await sheet.getByText('确定').tap()
  await station.sees('短信验证码错误')
  await sheet.getByPlaceholder('请输入验证码').fill(code)
  await sheet.getByText('确定').tap()
  await station.sees('订单退款处理完成.')
  await phone.reload()
  await phone.sees('已退款')

  // For an hour after the SMS check, a simple confirmation is enough.
  await station.front.getByRole('checkbox').first().tap()
  await station.tap('拒绝退款')
  await station.sees('您选中的订单中存在未申请退款的订单')
  await station.tap('确认退款')
  await station.tap('继续退款')
  await station.sees('订单退款处理完成.')
  await station.front.getByRole('checkbox', { name: '一只栗子' }).first().tap()
  await station.tap('确认退款')
  await station.sees('您确认要给选中的用户做退款处理吗？')
  await service.operate('clock', '快进', { hours: 1 })
  await station.tap('继续退款')
  await expect(sheet).toContainText('短信验证')
  // The order is refunded elsewhere in the meantime, so nothing is left to confirm.
  const orders = await service.desk('orders')
  const paid = orders.find(({ text }) => text.startsWith('一只栗子 · 经费'))
  await service.operate('orders', '退款', { id: paid!.id })
  await sheet.getByPlaceholder('请输入验证码').fill(await station.getSmsCode())
  await sheet.getByText('确定').tap()
  await expect(sheet).toHaveCount(0)
  await station.open('/pages/idols/waiting_sales?id=1')
  await expect(station.front.getByRole('row').last()).toContainText(/总计.*¥[1-9]/)
  const download = station.page.waitForEvent('download')
  await station.tap('下载物品明细清单')
  expect(await readFile(await (await download).path(), 'utf8')).toContain('"小满"')
})

test('a refund request that is withdrawn while the station confirms it is not paid', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open('/pages/idols/order?id=500002&issegs=0')
  await phone.tap('申请退款')
  await phone.front.getByPlaceholder('请输入退款原因').fill('时间冲突了')
  await phone.tap('确定')
  await phone.sees('申请成功,等待粉丝站审核.')

  const station = await phoneOf('13800000003')
  await station.open('/pages/idols/refund?id=1')
  const row = station.front.getByRole('article').filter({ hasText: '申请退款' })
  await row.getByRole('checkbox').tap()
  await station.tap('确认退款')
  const sheet = station.front.getByRole('dialog')
  await sheet.getByPlaceholder('请输入验证码').fill(await station.getSmsCode())

  await phone.tap('取消退款')
  await phone.sees('订单取消退款操作成功.')
  await sheet.getByText('确定').tap()
  await station.sees('选中的退款申请已撤销或已处理，请重新选择')
  // The order is deselected, so that a second tap can't refund it, either.
  await expect(sheet).toHaveCount(0)
  await expect(station.front.getByRole('checkbox', { checked: true })).toHaveCount(0)
  await phone.reload()
  await expect(phone.front.getByText('申请退款')).toBeVisible()
})

test('anybody with the link can open a certificate of support, which shows no private data', async ({
  phone,
}) => {
  const comeBack = await phone.loseService('**/idols/detail')
  await phone.open('/pages/idols/paycertify?s=500002;10086201;0;')
  // A certificate without its project would prove nothing, so the page shows an error.
  await phone.sees('凭证没有加载成功')
  comeBack()
  await phone.tap('重试')
  await phone.sees('付款用户')
  await phone.sees('林夏 25 岁生日 · 地铁灯箱应援')
  await expect(phone.front.getByText('小满')).toBeVisible()
  await expect(phone.front.getByText('分享凭证链接')).toHaveCount(0)
  expect(await phone.front.innerText()).not.toMatch(/1380000|锦绣路/)
  await phone.open('/pages/idols/paycertify?500002;10086202;0;')
  await phone.sees('凭证不存在')
})

test('a user claims the guarantee once, and can follow the progress', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/idols/detail?id=1')
  await phone.tap('立刻购买')
  const sheet = phone.front.getByRole('dialog')
  await sheet.locator('.van-stepper__plus').tap()
  await sheet.getByText('结算').tap()
  await phone.front.getByPlaceholder('必填备注').fill('小满')
  await phone.front.getByRole('checkbox', { name: '安心应援' }).tap()
  await phone.tap('确认支付')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')

  await phone.open('/pages/mine/order?current=1')
  await phone.front.getByText('查看详情').first().tap()
  await expect(phone.front.getByText('120天内可申请追回')).toBeVisible()
  await phone.goBack()
  // An older order, from the archive.
  const old = phone.front.getByRole('article').filter({ hasText: '123.90' }).first()
  await old.getByText('查看详情').tap()
  await phone.tap('120天内可申请追回')
  await phone.tap('申请赔付')
  await phone.front.getByPlaceholder('追加问题描述').fill('发起人一直联系不上')
  await phone.pickFiles('添加图片', [await picture(), await picture()])
  await expect(phone.front.getByText('2/9')).toBeVisible()
  await phone.tap('确定提交')
  await sheet.getByText('确定').tap()
  await phone.sees('提交成功')
  await phone.isOn('pages/helpcenter/state')

  const [claim] = await service.desk('guarantees')
  await service.operate('guarantees', '下一步', { id: claim!.id, note: '正在联系' })
  await phone.goBack()
  await phone.tap('查看工单')
  await phone.sees('（正在联系）')
  await expect(phone.front.locator('.taken')).toHaveCount(2)
  // Without its ticket, the page can't tell how to go on. It still shows the conditions and the deadline.
  const recover = await service.refuse('/hcenter/event/detail')
  await phone.reload()
  await phone.sees('服务器忙,请稍后再试.')
  await expect(phone.front).toContainText('赔付截止时间')
  await expect(phone.front.getByText('确定提交')).toHaveCount(0)
  await recover()
  await service.operate('guarantees', '结案', { id: claim!.id })
  await phone.reload()
  await phone.tap('再次提交')
  await sheet.getByText('确定').tap()
  await expect(phone.front.getByText('联系小管家')).toBeVisible()
})

test('a station can refund, see its sales and withdraw while the service refuses other parts of these pages', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000003')
  await service.refuse('/idols/mine/status')
  await phone.open('/pages/idols/refund?id=1')
  await phone.front.getByRole('checkbox').first().tap()
  await phone.tap('确认退款')
  await expect(phone.front.getByRole('dialog')).toContainText('验证码')
  await phone.open('/pages/idols/waiting_sales?id=1')
  await phone.sees('总计')
  await phone.tap('下载物品明细清单')
  await phone.sees('服务器忙,请稍后再试.')

  const over = (await service.desk('projects')).find(({ text }) => text.includes('影厅包场'))!
  await service.refuse('/idols/mine/doqueue')
  await phone.open(`/pages/idols/withdraw?id=${over.id}`)
  await phone.fill({ 资金用途: '影厅尾款' })
  await phone.front.getByPlaceholder('金额').fill('500')
  await phone.tap(/次日到账/)
  await phone.tap(/^排队提现/)
  await phone.tap('提交')
  await phone.sees('服务器忙,请稍后再试.')
  await phone.front.getByRole('dialog').getByText('确定').tap()
  await phone.sees('提现申请提交成功.')
})

test('a station can make one withdrawal from a project at a time, and can cancel it', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000003')
  const over = (await service.desk('projects')).find(({ text }) => text.includes('影厅包场'))!
  await phone.open(`/pages/idols/withdraw?id=${over.id}`)
  await phone.sees('最多可提现¥6,000')
  const amount = phone.front.getByPlaceholder('金额')
  await amount.fill('7000')
  await expect(amount).toHaveValue('6000.00')
  await phone.sees('（¥36）')
  await amount.fill('5000')
  await phone.sees('（¥30）')
  await phone.front.getByPlaceholder('请填写提现的资金用途').fill('影厅尾款')
  await phone.tap('1个技能卡可用')
  await phone.tap('提现手续费五折卡')
  await phone.tap('确认使用')
  await phone.sees('（实付手续费¥15）')
  await phone.tap('提交')
  await phone.sees('未开启安全提现：')
  await phone.tap('继续')
  await phone.sees('提现申请提交成功.')
  await phone.sees('最多可提现¥1,000')

  await amount.fill('500')
  await phone.tap('提交')
  await phone.sees('状态受限')
  await phone.goBack()
  await phone.tap('待转账')
  await expect(phone.front.getByRole('dialog')).toContainText('到账金额：¥4,985')
  await phone.tap('取消提现')
  await phone.passCaptcha()
  await phone.sees('取消提现操作处理完成.')
  await phone.sees('最多可提现¥6,000')
  await phone.sees('1个技能卡可用')

  // A withdrawal that is paid out while its details are open can no longer be cancelled there.
  await amount.fill('500')
  await phone.tap(/次日到账/)
  await phone.tap(/^当日到账/)
  await phone.tap('提交')
  await phone.sees(/(\d\d-\d\d) 申请，计划 \1 到账/)
  await phone.tap('待转账')
  await phone.sees('取消提现')
  const [asked] = await service.desk('withdrawals')
  await service.operate('withdrawals', '打款', { id: asked!.id })
  await phone.returnToApp()
  await phone.sees('已提现至指定账号')
  await expect(phone.front.getByText('取消提现')).toHaveCount(0)
})
