/*
 * Follows battles between stations, from the code that links their projects to the bars that
 * compare their income. `buy` runs from the detail page through the payment, and `seesBars` then
 * checks the result on whichever page is open. `publish` is `send` plus the check that the project
 * was accepted, so `send` alone is for forms that may be refused. Projects have to be approved
 * through `service` before fans buy.
 */
import { expect, test, type Phone } from './phone'

const sheet = (phone: Phone) => phone.front.getByRole('dialog')

/** Checks how full each bar of a battle is, and the amount in it. */
async function seesBars(phone: Phone, ...bars: [filled: string, sum: string][]) {
  const shown = phone.front.getByRole('progressbar')
  for (const [index, [filled, sum]] of bars.entries()) {
    // The order of the arguments is the order of the bars on the page.
    await expect(shown.nth(index)).toHaveAttribute('aria-valuenow', filled)
    await expect(shown.nth(index)).toHaveText(sum)
  }
}

async function buy(phone: Phone, id: unknown, pieces: number) {
  await phone.open(`/pages/idols/detail?id=${id}`)
  await phone.tap('立刻购买')
  await sheet(phone).getByRole('spinbutton').fill(`${pieces}`)
  await phone.tap('结算')
  await phone.isOn('pages/mine/payment/idols')
  await phone.payCheckout()
}

/** Fills in the goods, accepts the terms and submits the form. */
async function send(phone: Phone) {
  // With this price, four pieces make 2,000 and one makes 500. The bars in the first test rely on
  // it.
  await phone.fill({ 商品名称: '礼包A', 商品价格: '500' })
  await phone.pickCroppedPicture('商品图片')
  await phone.front.getByRole('checkbox').tap()
  await phone.tap('发布')
}

async function publish(phone: Phone) {
  await send(phone)
  await phone.isOn('pages/idols/waiting')
}

test('two stations join a battle by its code, fans support them, and the first station postpones the end', async ({
  phone: first,
  service,
  phoneOf,
}) => {
  test.slow()
  await first.signIn('13800000003')
  await first.open('/pages/idols/apply')
  const openForm = () => first.follow('/pages/idols/apply_pk')
  await openForm()
  const code = sheet(first).getByRole('textbox')
  await expect(code).toBeVisible()
  // Without a code, the user can only go back.
  await first.goBack()
  await first.isOn('pages/idols/apply')
  await openForm()
  await expect(code).toBeVisible()
  // Neither a tap at this point nor Escape may close the sheet: the next step still types into it.
  await first.tapAt(180, 100)
  await first.page.keyboard.press('Escape')
  // As long as `first001`, which is accepted in the other test, but with a hyphen.
  await code.fill('ab-12345')
  await first.tap('确认创建')
  await first.sees('组队PK号不符合要求')
  await first.tap('随机生成')
  await expect(code).toHaveValue(/^\d{6}[a-zA-Z0-9]{8}$/)
  const pkgroup = await code.inputValue()

  // If the request fails, the app doesn't know whether the code is free.
  const fail = { status: 500, body: '' }
  // Only the next check fails, so the second tap on the same button gets through with the same
  // code.
  await first.interceptNext('**/pkgcheck', (route) => route.fulfill(fail))
  await first.tap('确认创建')
  await first.sees('网络出现了波动,请重试')
  await expect(sheet(first)).toContainText('组队PK')
  await first.tap('确认创建')
  await expect(sheet(first)).toHaveCount(0)
  await first.pickCroppedPicture('活动宣传图')
  await first.fill({ 标题: '花墙之战', 简介: '谁的花墙更大' })

  // The code is free for both stations. The one that submits later has to choose another code, or join.
  const second = await phoneOf('13800000004')
  await second.open('/pages/idols/apply_pk')
  await sheet(second).getByRole('textbox').fill(pkgroup)
  await second.tap('确认创建')
  await expect(sheet(second)).toHaveCount(0)
  // Has to come after the second station's check and before its submission. That way the code is
  // free when checked and taken when used.
  await publish(first)
  await second.pickCroppedPicture('活动宣传图')
  await second.fill({ 标题: '灯海之战', 简介: '谁的灯更亮' })
  await send(second)
  await second.sees('该组队号已存在,无法创建,请重新输入')
  // The code on the form opens the sheet again. Creating is still refused, and only joining works.
  await second.tap(pkgroup)
  await second.tap('确认创建')
  await second.sees('该组队号已存在,无法创建,请重新输入')
  await second.tap('确认加入')
  // Joining replaces what the station had typed with the title of the first project, so the title
  // is filled in again below.
  await expect(second.front.getByLabel('标题')).toHaveValue('花墙之战')
  await expect(second.front.getByLabel('截止日期')).toBeDisabled()
  await second.front.locator('.van-cell').filter({ hasText: '截止日期' }).tap()
  await second.sees('若您要修改PK截止时间')
  await second.goBack()
  await second.fill({ 标题: '灯海之战' })
  await second.tap('发布')
  await second.isOn('pages/idols/waiting')
  // The newest project comes first, and the second station submitted last.
  const [joined, leading] = await service.desk('projects')
  for (const { id } of [joined!, leading!]) await service.operate('projects', '通过', { id })

  const fan = await phoneOf('13800000001')
  const friend = await phoneOf('13800000002')
  await buy(fan, leading!.id, 4)
  await buy(friend, joined!.id, 1)
  // The larger sum fills its bar, and the other is measured against it: 500 / 2,000 = 25%. The
  // order stays the same on both projects' pages.
  await seesBars(friend, ['100', '¥2,000'], ['25', '¥500'])
  await friend.tap('林夏应援站')
  await expect(friend.front.getByRole('heading', { name: '花墙之战' }).last()).toBeVisible()
  await seesBars(friend, ['100', '¥2,000'], ['25', '¥500'])
  await friend.tap('PK比拼情况')
  await friend.isOn('pages/idols/detail_pk')
  await expect(friend.front.getByRole('columnheader')).toHaveText([
    '时间',
    '林夏应援站',
    '林夏的小行星',
  ])
  // The texts of the cells run together without a space: 2000 for the first station, 500 for the
  // second.
  await expect(friend.front.getByRole('row').last()).toContainText('2000500')
  await friend.open('/pages/idols/list_battle')
  await seesBars(friend, ['100', '¥2,000'], ['25', '¥500'])

  await first.reload()
  await first.tap('组队管理')
  await first.tap('修改结束时间')
  const end = first.front.getByLabel('结束时间：')
  await expect(end).toHaveValue(/^\d{4}-/)
  // `parseInt` stops at the first hyphen, so 2030-05-01 gives 2030, and the year to pick is 2031.
  const year = `${parseInt(await end.inputValue()) + 1}`
  await end.tap()
  await first.page.locator('.van-picker-column').first().getByText(`${year}年`).tap()
  await first.page.locator('.van-picker__confirm').tap()
  await expect(end).toHaveValue(new RegExp(`^${year}`))
  await first.tap('确认')
  await first.sees('结束时间修改成功')
  // This is the other station's project: the new end applies to the whole battle. A year more
  // gives the timer at least three digits of days.
  await fan.open(`/pages/idols/detail?id=${joined!.id}`)
  await expect(fan.front.getByRole('timer')).toContainText(/\d{3}\s*天/)

  // The page was loaded before the projects were approved and has to be loaded again to offer the
  // battle's controls.
  await second.reload()
  await second.tap('组队管理')
  await expect(second.front.getByRole('article')).toHaveCount(2)
  await second.tap('退出')
  await second.tap('确认')
  await second.isOn('pages/idols/waiting')
  // The project continues on its own, and its station may change the end date.
  await expect(second.front.getByText('组队管理')).toHaveCount(0)
  await second.tap('内容修改')
  await expect(second.front.getByLabel('截止日期')).toBeEnabled()
  await expect(second.front.getByText('组队PK号')).toHaveCount(0)
  await first.reload()
  await expect(first.front.getByRole('article')).toHaveCount(1)
  await expect(first.front.getByRole('article')).toContainText('花墙之战')
})

test('a project can only switch to a battle whose code was checked, and keeps its remark fields', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/idols/apply_pk')
  await sheet(phone).getByRole('textbox').fill('first001')
  await phone.tap('确认创建')
  await phone.pickCroppedPicture('活动宣传图')
  await phone.fill({ 标题: '第一战', 简介: '开始吧' })
  await phone.toggleSwitch('额外备注')
  await phone.front.getByLabel('自定义1').fill('微博ID')
  await publish(phone)
  const [project] = await service.desk('projects')
  await service.operate('projects', '拒绝', { id: project!.id })

  await phone.open(`/pages/idols/apply_pk?id=${project!.id}`)
  // The remark field has to come back from the saved project, as the form is opened afresh.
  await expect(phone.front.getByLabel('自定义1')).toHaveValue('微博ID')
  await phone.tap('first001')
  await sheet(phone).getByRole('textbox').fill('other002')
  await phone.page.getByRole('button', { name: '关闭' }).tap()
  // Closing the sheet drops the typed code, so the form still shows the old one. This tap would
  // find nothing otherwise.
  await phone.tap('first001')
  // The sample battle has already started. A project that joins it is still reviewed.
  await sheet(phone).getByRole('textbox').fill('260520linxia')
  await phone.tap('确认加入')
  await expect(phone.front.getByLabel('标题')).toHaveValue(/两站对决/)
  await phone.tap('发布')
  await phone.sees('等待审核')
})
