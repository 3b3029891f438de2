import type { Page } from '@playwright/test'
import writeXlsxFile from 'write-excel-file/node'
import { expect, picture, test, type Phone } from './phone'

const HEAD = '13800000003'
const LEDGER = '/pages/idols/bill/index?sid=801'

/** Finds the row of a form or list by its label. */
const beside = (phone: Phone, name: string) =>
  phone.front.locator('.van-cell').filter({ hasText: name })

async function choose(phone: Phone, field: string, choice: string) {
  await beside(phone, field).tap()
  await phone.page.getByRole('dialog').getByRole('button', { name: choice }).tap()
  await expect(phone.page.getByRole('dialog')).toHaveCount(0)
}

test('a station adds an expense to its ledger, corrects it and deletes it', async ({
  phone,
  service,
}) => {
  await phone.signIn(HEAD)
  await phone.open('/pages/idols/bill/list')
  await phone.tap('使用应援记账')
  await phone.sees('¥12,200.80')
  const spent = phone.front.getByText('支出：')
  await expect(spent).toContainText('¥15,799.20')
  // The page stays open overnight.
  await service.operate('clock', '快进', { hours: 24 })

  await phone.front.getByRole('button', { name: '新增账单' }).tap()
  await phone.tap('保存')
  await phone.sees('请选择项目')
  await choose(phone, '项目', '地铁灯箱')
  await choose(phone, '类型', '支出')
  await phone.tap('保存')
  await phone.sees('输入的金额必须大于0')
  await phone.fill({ 金额: '12.5' })
  await phone.front.getByPlaceholder('请填写备注').fill('补一张海报')
  await phone.pickFiles('添加图片', [await picture(), await picture()])
  await expect(phone.front.getByRole('button', { name: '添加图片 2/9' })).toBeVisible()
  await phone.tap('保存')
  await phone.sees('新增成功')
  await phone.isOn('pages/idols/bill/index')
  await phone.sees('¥12,188.30')
  await expect(spent).toContainText('¥15,811.70')

  const row = phone.front.getByRole('button', { name: /补一张海报/ })
  await row.tap()
  await expect(phone.front.getByRole('button', { name: '查看大图' })).toHaveCount(2)
  await phone.front.getByRole('button', { name: '更多' }).tap()
  await phone.tap('编辑')
  await choose(phone, '项目', '生日应援')
  await phone.fill({ 金额: '20' })
  await phone.tap('保存')
  await phone.sees('编辑成功')
  await phone.isOn('pages/idols/bill/detail')
  await phone.sees('¥20')
  await phone.sees('生日应援')
  await phone.goBack()
  await expect(row).toContainText('生日应援')
  await phone.sees('¥12,180.80')

  // The page needs two requests. One retry repeats both.
  const restore = await phone.loseService('**/idols/bills/**')
  await row.tap()
  await phone.sees('账单没有加载成功')
  restore()
  await phone.tap('重试')
  await phone.sees('补一张海报')
  await phone.front.getByRole('button', { name: '更多' }).tap()
  await phone.tap('删除')
  await phone.tap('确认')
  await phone.sees('删除成功')
  await phone.isOn('pages/idols/bill/index')
  await phone.sees('¥12,200.80')
  await expect(row).toHaveCount(0)

  await phone.tap('财务图表')
  await expect(phone.front.locator('figure').first()).toContainText('其他')
})

test('fans comment on an entry, and only invited users can see a closed ledger', async ({
  phone,
  phoneOf,
}) => {
  const fan = await phoneOf('13800000001')
  await fan.open(LEDGER)
  await fan.tap('账目状态')
  await expect(fan.page.getByRole('dialog')).toHaveCount(0)
  await expect(fan.front.getByRole('button', { name: '新增账单' })).toHaveCount(0)
  await fan.tap('所有项目')
  await fan.page.getByRole('dialog').getByRole('button', { name: '打投会员' }).tap()
  await fan.tap('确定')
  await expect(fan.front.getByRole('button', { name: /地铁灯箱/ })).toHaveCount(0)
  await fan.tap('数据表工具')
  await fan.tap('写留言')
  const words = fan.front.getByPlaceholder('请填写您的留言...')
  await words.fill('什么工具呀')
  // The dialog covers the back button of the page. A tap there only closes the dialog and keeps the draft.
  await fan.tapAt(22, 22)
  await expect(words).toHaveCount(0)
  await fan.tap('写留言')
  await fan.tap('提交')
  await fan.sees('评论成功')
  const entry = new URL(fan.page.url()).hash.slice(1)

  const head = await phoneOf(HEAD)
  await head.open(entry)
  await head.tap('什么工具呀')
  await head.front.getByPlaceholder('回复小满...').fill('在线表格')
  await head.tap('提交')
  await head.sees('评论成功')
  await fan.reload()
  await fan.tap(/在线表格/)
  await fan.front.getByPlaceholder('回复林夏应援站...').fill('明白了')
  await fan.tap('提交')
  const own = fan.front.getByRole('button', { name: /明白了/ })
  // The app has to know that the comment is the user's own.
  await fan.settles()
  await own.tap()
  await fan.tap('确认')
  await fan.sees('删除成功')
  await expect(own).toHaveCount(0)

  await head.open(LEDGER)
  await head.tap('账目状态')
  await head.tap('限时公开')
  await head.tap('确定')
  await head.sees('修改成功')
  await expect(beside(head, '账目状态')).toContainText('内部查阅')
  await fan.reload()
  await fan.sees('暂无权限查看,可联系站长开通')

  await head.tap('监督人')
  await head.tap('新增')
  await head.fill({ 邀请次数: '1', 失效时间: '2' })
  const made = head.page.waitForResponse('**/idols/bills/inviteLink')
  await head.page.evaluate(() => {
    navigator.clipboard.writeText = async (text) => void (document.title = text)
  })
  await head.tap('生成')
  await made
  await head.sees('邀请链接已复制至剪切板')
  const invitation = new URL(await head.page.title()).hash.slice(1)

  // The invited user has to sign in, and then has access.
  await phone.open(invitation)
  await phone.typeSignIn('13800000002')
  await expect(phone.front.getByRole('row', { name: /一只栗子/ })).toBeVisible()
  await phone.open(LEDGER)
  await phone.sees('¥12,200.80')
  await fan.open(invitation)
  await fan.sees('邀请链接已失效')
  await expect(fan.front.getByText('重试')).toHaveCount(0)

  await head.reload()
  await head.tap('编辑')
  const row = head.front.getByRole('row', { name: /一只栗子/ })
  await row.getByRole('checkbox').tap()
  await head.tap('删除')
  await head.tap('确定')
  await head.sees('监督人删除成功')
  await expect(row).toHaveCount(0)
  // When the user returns to the app, an open ledger page no longer shows any data.
  await phone.returnToApp()
  await phone.sees('暂无权限查看,可联系站长开通')
  await expect(phone.front.getByText('¥12,200.80')).toHaveCount(0)
})

const HEADS = ['日期', '项目', '类型（收入/支出）', '金额', '备注']

/** Copies the link for the import, and opens it on a computer. */
async function openImport(phone: Phone): Promise<Page> {
  await phone.page.evaluate(() => {
    navigator.clipboard.writeText = async (text) => void (document.title = text)
  })
  await phone.tap('复制链接')
  await phone.sees('链接地址复制成功！')
  const computer = await phone.page.context().newPage()
  await computer.goto(/http\S+/.exec(await phone.page.title())![0])
  return computer
}

async function upload(computer: Page, table: (string | number)[][]) {
  const buffer = await writeXlsxFile(table).toBuffer()
  const file = { name: '账目.xlsx', mimeType: 'application/octet-stream', buffer }
  await computer.getByLabel('表格').setInputFiles(file)
  await computer.getByRole('button', { name: '上传' }).click()
}

test('a station imports a spreadsheet on a computer, once all its projects exist', async ({
  phone,
}) => {
  await phone.signIn(HEAD)
  const answer = await phone.holdAnswer('**/user/basicv2')
  await phone.open('/pages/idols/bill/editBill?sid=801')
  // The button must not appear before it works.
  await expect(phone.front.getByText('批量导入')).toHaveCount(0)
  answer()
  await phone.tap('批量导入')
  await phone.tap('下载')
  await phone.sees('文件打开成功.')
  const computer = await openImport(phone)
  const table = [
    HEADS,
    ['2024/12/20', '生日应援', '支出', 12.5, '贴纸'],
    ['2024/12/21', '星星计划', '收入', 300, '众筹'],
  ]
  const send = () => upload(computer, table)
  await send()
  await expect(computer.getByRole('status')).toContainText('第3行：项目“星星计划”不存在')

  await phone.open('/pages/idols/bill/projects?sid=801')
  await phone.tap('新增')
  await phone.fill({ 应援项目: '星星计划' })
  // The project is created, but the response is lost, and the user doesn't retry.
  await phone.loseAnswer('**/idols/bills/editProject')
  await phone.tap('确定')
  await phone.sees('网络出现了波动,请重试')
  await phone.goBack()
  await expect(phone.front.getByRole('cell', { name: '星星计划', exact: true })).toBeVisible()
  await send()
  await expect(computer.getByRole('status')).toContainText('成功导入2笔账目')
  await phone.open(LEDGER)
  await phone.sees('¥12,488.30')
})

test('the charts and the filter show the current projects after the user has edited them', async ({
  phone,
}) => {
  await phone.signIn(HEAD)
  await phone.open(LEDGER)
  await phone.tap('所有项目')
  const filter = phone.front.getByRole('dialog', { name: '所有项目' })
  await filter.getByText('山区图书角').tap()
  await filter.getByText('确定').tap()
  await expect(phone.front.getByText('地铁灯箱')).toHaveCount(0)
  await phone.tap('财务图表')
  const names = phone.front.locator('figure').first()
  await expect(names).toContainText('地铁灯箱')

  await phone.tap('应援项目')
  await phone.front.getByText('地铁灯箱').tap()
  await phone.fill({ 应援项目: '地铁海报' })
  await phone.tap('确定')
  await phone.sees('地铁海报')
  await phone.tap('编辑')
  await phone.front
    .getByRole('row', { name: /山区图书角/ })
    .getByRole('checkbox')
    .tap()
  await phone.tap('删除')
  await phone.tap('确定')
  await expect(phone.front.getByText('山区图书角')).toHaveCount(0)
  await phone.goBack()
  await expect(names).toContainText('地铁海报')
  await phone.tap('收支明细')
  await expect(phone.front.getByRole('button', { name: '所有项目' })).toBeVisible()
  await expect(phone.front.getByText('地铁海报').first()).toBeVisible()
})

test('an entry that the user deletes far down in a long ledger leaves the list', async ({
  phone,
}) => {
  await phone.signIn(HEAD)
  await phone.open('/pages/idols/bill/editBill?sid=801')
  await phone.tap('批量导入')
  const computer = await openImport(phone)
  const today = new Date().toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' })
  const entries = Array.from({ length: 105 }, (_, n) => [today, '生日应援', '支出', 1, `第${n}笔`])
  await upload(computer, [HEADS, ...entries])
  await expect(computer.getByRole('status')).toContainText('成功导入105笔账目')

  await phone.open(LEDGER)
  const rows = phone.front.getByRole('button', { name: /第\d+笔/ })
  const scroll = async () => {
    await rows.last().scrollIntoViewIfNeeded()
    return rows.count()
  }
  await expect.poll(scroll, { intervals: [50] }).toBe(105)
  await phone.settles()
  // The next page of the list is still loading when the user comes back.
  await phone.holdAnswer('**/idols/bills/listBill')
  const next = phone.page.waitForRequest('**/idols/bills/listBill')
  await phone.page.keyboard.press('End')
  await next
  const row = phone.front.getByRole('button', { name: '第2笔' })
  await row.tap()
  await phone.front.getByRole('button', { name: '更多' }).tap()
  await phone.tap('删除')
  await phone.tap('确认')
  await phone.isOn('pages/idols/bill/index')
  await expect(row).toHaveCount(0)
  await expect(rows).toHaveCount(104)
})

test('an administrator who may only add entries begins a ledger with its first project', async ({
  phone,
  phoneOf,
}) => {
  const head = await phoneOf('13800000004')
  await head.open('/pages/idols/station/power_edit?sid=802')
  await head.front.getByRole('searchbox').fill('13800000002')
  await head.front.getByRole('searchbox').press('Enter')
  await head.front.getByRole('dialog').getByText('一只栗子').tap()
  await head.front.getByRole('checkbox', { name: /^编辑账单/ }).tap()
  await head.tap('确定提交')
  await head.tap('确认')
  await head.sees('成功新增管理员。。。')

  await phone.signIn('13800000002')
  await phone.open('/pages/idols/bill/editBill?sid=802')
  await beside(phone, '项目').tap()
  await phone.isOn('pages/idols/bill/projects')
  await phone.tap('新增')
  await phone.front.getByPlaceholder('应援项目名称').fill('手幅')
  await phone.tap('确定')
  await phone.sees('新增成功')
  // The form reloads its projects, but the user is faster.
  const answer = await phone.holdAnswer('**/idols/bills/stats')
  await phone.goBack()
  await phone.isOn('pages/idols/bill/editBill')
  await choose(phone, '项目', '手幅')
  answer()
  await choose(phone, '类型', '支出')
  await phone.fill({ 金额: '12.5' })
  await phone.tap('保存')
  await phone.sees('新增成功')
})
