import { readFile } from 'node:fs/promises'
import { expect, picture, test, type Service } from './phone'

/** What the image says that was drawn last. */
async function captcha(service: Service) {
  await expect.poll(async () => (await service.desk('captchas')).length).toBeGreaterThan(0)
  return (await service.desk('captchas')).at(-1)?.text
}

test('a supporter asks for the money back, and the station gives it after an SMS check', async ({
  phone,
  service,
  meet,
}) => {
  await phone.signIn()
  await phone.open('/pages/idols/order?id=500002&issegs=0')
  const ask = async () => {
    await phone.tap('申请退款')
    await phone.front.getByPlaceholder('请输入退款原因').fill('时间冲突了')
    await phone.tap('确定')
    await phone.sees('申请成功,等待粉丝站审核.')
  }
  await ask()
  await phone.tap('取消退款')
  await phone.sees('订单取消退款操作成功.')

  const station = await meet('13800000003')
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
  // A choice that was left counts for nothing at the next visit.
  await station.page.goBack()
  await station.tap('订单操作')
  await expect(row).toHaveCount(1)
  await expect(ticked).toHaveCount(0)
  await row.getByText('查看').tap()
  await station.sees('退款理由：时间冲突了')
  await station.page.goBack()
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

  // Within the hour a word is enough.
  await station.front.getByRole('checkbox').first().tap()
  await station.tap('拒绝退款')
  await station.sees('您选中的订单中存在未申请退款的订单')
  await station.tap('确认退款')
  await station.tap('继续退款')
  await station.sees('订单退款处理完成.')
  await service.operate('clock', '快进', { hours: 1 })
  await station.reload()
  await station.front.getByRole('checkbox', { name: '一只栗子' }).first().tap()
  await station.tap('确认退款')
  await expect(sheet).toContainText('短信验证')
  // Somebody else was faster: nothing is left to confirm.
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

test('the certificate of a support opens to who has its link, without a word too much', async ({
  phone,
}) => {
  await phone.open('/pages/idols/paycertify?s=500002;10086201;0;')
  await phone.sees('付款用户')
  await expect(phone.front.getByText('小满')).toBeVisible()
  await expect(phone.front.getByText('分享凭证链接')).toHaveCount(0)
  expect(await phone.front.innerText()).not.toMatch(/1380000|锦绣路/)
  await phone.open('/pages/idols/paycertify?500002;10086202;0;')
  await phone.sees('凭证不存在')
})

test('the guarantee is claimed once, and its steps are told', async ({ phone, service }) => {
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
  await phone.page.goBack()
  // An older one lies in the archive.
  const old = phone.front.getByRole('article').filter({ hasText: '123.90' }).first()
  await old.getByText('查看详情').tap()
  await phone.tap('120天内可申请追回')
  await phone.tap('申请赔付')
  await phone.front.getByPlaceholder('追加问题描述').fill('发起人一直联系不上')
  await phone.give('添加图片', [await picture(), await picture()])
  await expect(phone.front.getByText('2/9')).toBeVisible()
  await phone.tap('确定提交')
  await sheet.getByText('确定').tap()
  await phone.sees('提交成功')
  await phone.isOn('pages/helpcenter/state')

  const [claim] = await service.desk('guarantees')
  await service.operate('guarantees', '下一步', { id: claim!.id, note: '正在联系' })
  await phone.page.goBack()
  await phone.tap('查看工单')
  await phone.sees('（正在联系）')
  await expect(phone.front.locator('.taken')).toHaveCount(2)
  await service.operate('guarantees', '结案', { id: claim!.id })
  await phone.reload()
  await phone.tap('再次提交')
  await sheet.getByText('确定').tap()
  await expect(phone.front.getByText('联系小管家')).toBeVisible()
})

test('a station withdraws what a project raised, once at a time, and can take it back', async ({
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
  await phone.page.goBack()
  await phone.tap('待转账')
  await expect(phone.front.getByRole('dialog')).toContainText('到账金额：¥4,985')
  await phone.tap('取消提现')
  await phone.front
    .getByRole('dialog')
    .getByRole('textbox')
    .fill((await captcha(service))!)
  await phone.front.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  await phone.sees('取消提现操作处理完成.')
  await phone.sees('最多可提现¥6,000')
  await phone.sees('1个技能卡可用')

  // What is paid out while its details are open can't be taken back there any more.
  await amount.fill('500')
  await phone.tap('提交')
  await phone.tap('待转账')
  await phone.sees('取消提现')
  const [asked] = await service.desk('withdrawals')
  await service.operate('withdrawals', '打款', { id: asked!.id })
  await phone.returnToApp()
  await phone.sees('已提现至指定账号')
  await expect(phone.front.getByText('取消提现')).toHaveCount(0)
})
