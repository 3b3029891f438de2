/*
 * These tests cover what belongs to a user account: signing in and out, the wallet, passwords and
 * phone numbers, the profile, followed accounts, updates and invitations. They work through the
 * pages like a user, while `service` makes changes from outside and `phoneOf` adds a second phone.
 * To check a moment in between, a test holds back or loses an answer before the tap that asks for
 * it. Several tests change the user without leaving the app, since that is where data of the
 * previous one could remain.
 */
import { expect, test } from './phone'

test('the next user of a phone sees no data of the previous one, not even in open forms', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/identity-payment')
  // `exact` keeps longer labels with the same word out. The locator is looked up anew at each use,
  // so it also serves for the second user.
  const account = phone.front.getByLabel('支付宝', { exact: true })
  await expect(account).toHaveValue('linxia@*******ample')
  // This name is typed but never submitted. Its absence later shows that the open form itself was
  // emptied, not only the stored data.
  await phone.fill({ 收款人姓名: '林小夏' })
  await phone.follow('/pages/site-certify')
  await expect(phone.front.getByLabel('应援站名称')).toHaveValue('林夏应援站')

  // The sign-in ends, and another user signs in without restarting the app.
  await service.endSessions()
  await phone.returnToApp()
  // The page below has typed text, so the sign-in page opens at once.
  await phone.typeSignIn('13800000002')
  await phone.isOn('pages/site-certify')
  await expect(phone.front.getByLabel('应援站名称')).toHaveValue('')
  await phone.goBack()
  await phone.isOn('pages/identity-payment')
  await expect(account).toHaveValue('')
  await expect(phone.front.getByLabel('收款人姓名')).toHaveValue('')

  await phone.follow('/pages/identity-certify')
  await phone.isOn('pages/identity-certify')
  // The texts must occur in this order, each in a cell of its own. The masked number 138****0002
  // is that of the second user.
  await expect(phone.front.locator('.van-cell')).toContainText([
    '未采集',
    '人脸采集自动生成',
    '138****0002',
    '人脸采集自动生成',
  ])
})

test('the administration of a station opens after an SMS check, once per sign-in', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/index')
  const check = phone.page.getByRole('dialog', { name: '短信验证' })
  // A page path, which hides the global `console` inside this test.
  const console = 'pages/mine/station/index'

  await phone.tap('粉丝站管理后台')
  // An empty code has to be refused before the right one is tried.
  await check.getByRole('button', { name: '确定' }).tap()
  await phone.sees('请输入短信验证码')
  await check.getByPlaceholder('验证码').fill(await phone.getSmsCode())
  await check.getByRole('button', { name: '确定' }).tap()
  await phone.isOn(console)
  await phone.goBack()
  // The check was passed during this sign-in, so the second tap leads straight to the page.
  await phone.tap('粉丝站管理后台')
  await phone.isOn(console)
  await phone.goBack()

  await phone.tap('账号安全')
  await phone.tap('账号注销')
  await phone.tap('确定')
  await phone.sees('您是粉丝站成员，需要先解绑粉丝站才能注销账号哦')
  await phone.tap('取消')
  await phone.goBack()

  // The next sign-in needs its own SMS check.
  await phone.tap('退出登录')
  await phone.isOn('pages/index/index')
  await phone.page.getByRole('navigation').getByText('我的').tap()
  await phone.sees('登录后可查看“我的”页面')
  await phone.tap('立刻登录')
  await phone.typeSignIn('13800000003')
  await phone.isOn('pages/mine/index')
  await phone.tap('粉丝站管理后台')
  // The same user passed the check before, so it depends on the sign-in and not on the account.
  await expect(check).toBeVisible()
})

test('the tab 我的 shows the data of the current user, and none of the previous one', async ({
  phone,
}) => {
  await phone.open('/pages/mine/index')
  await phone.tap('立刻登录')
  const answer = await phone.holdAnswer('**/signin/phone')
  await phone.typeSignIn('13800000001')
  // The user goes back before the sign-in is finished, and sees the result on this page.
  await phone.goBack()
  await phone.isOn('pages/mine/index')
  answer()
  await expect(phone.front.getByRole('tab')).toHaveText(['林夏', '沈星禾'])
  await phone.front.getByRole('tab', { name: '沈星禾' }).tap()
  await phone.tap('2,486')
  // The two entries add up to the balance tapped above: 2,636 - 150 = 2,486.
  await phone.sees('+2,636')
  await phone.sees('-150')
  await phone.goBack()
  await phone.tap('我要建粉丝站')
  await phone.isOn('pages/idols/explain')
  await phone.goBack()

  await phone.tap('退出登录')
  await phone.isOn('pages/index/index')
  await phone.page.getByRole('navigation').getByText('我的').tap()
  await phone.tap('立刻登录')
  await phone.typeSignIn('13800000002')
  // An array of one text demands exactly one tab, so a tab left over from the previous user would
  // fail the test.
  await expect(phone.front.getByRole('tab')).toHaveText(['周屿'])
  await expect(phone.front.getByText(/小满|2,486/)).toHaveCount(0)
})

test('the tab 我的 shows new messages when the user returns to it', async ({ phone, service }) => {
  await phone.signIn()
  await phone.open('/pages/mine/index')
  const unread = async () => {
    const messages = phone.front.getByRole('button', { name: /^消息/ })
    // Takes the number after the comma of the label, so "消息,3" gives 3. A label without a comma
    // counts as 0.
    return parseInt((await messages.getAttribute('aria-label'))!.split(',')[1] ?? '0')
  }
  const before = await unread()
  const tabs = phone.page.getByRole('navigation')
  // The user leaves the tab before the reply is sent, so the higher number has to appear with the
  // return.
  await tabs.getByText('集市').tap()
  const [ticket] = await service.desk('tickets')
  await service.operate('tickets', '回复', { id: ticket!.id })
  await tabs.getByText('我的').tap()
  await expect.poll(unread).toBeGreaterThan(before)
})

test('a withdrawal leaves the wallet at once, returns if it fails, and is paid out minus the fee', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/mine/wallet')
  const button = phone.front.getByRole('button', { name: '提现', exact: true })
  const form = phone.front.getByRole('dialog', { name: '钱包提现' })
  const amount = form.getByLabel('提现金额')

  // The failure must come first: it gives back the ¥120 that the second round needs. The payout
  // then leaves ¥0.
  for (const [action, left] of [
    ['失败', '¥120'],
    ['打款', '¥0'],
  ] as const) {
    await phone.sees('¥120')
    await button.tap()
    // The wallet holds less than 500, so the field lowers the amount to 120.
    await amount.fill('500')
    await expect(amount).toHaveValue('120')
    // The fee is 0.60%, and 120 × 0.006 = 0.72. The card below halves it to 0.36.
    await expect(form).toContainText('需手续费¥0.72')
    await form.getByText('技能卡', { exact: true }).tap()
    // The card has to be on offer in both rounds, even though the first one used it for a
    // withdrawal that failed.
    await phone.tap('提现手续费五折卡')
    await phone.tap('确认使用')
    await expect(form).toContainText('需手续费¥0.36(已抵扣¥0.36)')
    const answer = await phone.holdAnswer('**/wallet/deposit')
    await form.getByRole('button', { name: '提现' }).tap()
    // The page reports the result even if the user has closed the popup.
    if (action === '失败') await form.getByText('取消').tap()
    answer()
    await phone.sees('提交成功，请耐心等待')
    await phone.sees(/处理中/)
    // The anchors matter, since a fee such as ¥0.36 also begins with ¥0.
    await phone.sees(/^¥0$/)
    await expect(form).toHaveCount(0)

    // Relies on the latest withdrawal being the first entry of the list.
    const { id } = (await service.desk('withdrawals'))[0]!
    await service.operate('withdrawals', action, { id })
    await phone.reload()
    await phone.sees(left)
  }
  await phone.sees('手续费：¥0.36')
})

test('the withdrawal form opens only once the fee is known', async ({ phone }) => {
  await phone.signIn()
  // Held back before the page opens, so the tap on the button surely comes before the fee is
  // known.
  const answer = await phone.holdAnswer('**/config')
  await phone.open('/pages/mine/wallet')
  await phone.front.getByRole('button', { name: '提现', exact: true }).tap()
  // No event tells that a form stays closed. Without this pause, the count of 0 would pass at
  // once, before a form opened too early could appear.
  await phone.page.waitForTimeout(300)
  const form = phone.front.getByRole('dialog', { name: '钱包提现' })
  await expect(form).toHaveCount(0)
  answer()
  // The first tap isn't lost: the form opens without another one as soon as the answer arrives.
  await expect(form).toContainText('手续费：0.60%')
})

test('a user adds a payout account, which is shown masked with the name of its owner', async ({
  phone,
}) => {
  await phone.signIn('13800000002')
  await phone.open('/pages/mine/wallet')
  await phone.tap('前往绑定支付宝')
  await phone.isOn('pages/mine/setAlipay')
  const scode = await phone.getSmsCode()
  await phone.fill({ 支付宝: 'lizi@zelvo.example', 收款人姓名: '李可', 验证码: scode })
  // The wallet shows the new account even if the user data can't be reloaded.
  await phone.loseService('**/user/basicv2')
  await phone.tap('提交')
  await phone.sees('支付宝绑定成功~')
  await phone.isOn('pages/mine/wallet')
  // The pattern accepts any number of stars, but fixes the visible start and end of the address
  // and the owner's name.
  await phone.sees(/lizi@z\*+ample\(李可\)/)
})

test('a changed password or phone number replaces the old one, and signs out a lost phone', async ({
  phone,
  phoneOf,
  service,
}) => {
  const lost = await phoneOf('13800000001')
  await lost.open('/pages/chat/index')
  await lost.tap('演唱会限定小熊')
  await lost.sees('好的，我想想')
  // The chat must be loaded while the session is still valid. Otherwise the missing message below
  // would prove nothing about the password change.
  await lost.settles()
  await phone.signIn()
  await phone.open('/pages/mine/safety')
  await phone.tap('修改密码')
  // The space and the Chinese characters also show that such a password reaches the sign-in
  // unchanged.
  const password = '小满 2026'
  const scode = await phone.getSmsCode()
  await phone.fill({ 旧密码: 'zelvo123', 设置密码: password, 确认密码: password, 验证码: scode })
  await phone.tap('确定')
  await phone.sees('密码修改成功')
  const said = (await service.desk('conversations')).find(({ text }) => text.includes('→ 小满'))
  // Sent after the password change, so the lost phone may offer a retry but must not show the new
  // message.
  await service.operate('conversations', '发送交易提醒', { id: said!.id })
  await lost.sees('点击重试')
  await expect(lost.front.getByText('请在平台内下单')).toHaveCount(0)
  // The change ends the session of this phone too. The sign-in without the new password is
  // refused, the one with it succeeds.
  await phone.typeSignIn('13800000001')
  await phone.sees('账号或密码错误')
  await phone.typeSignIn('13800000001', password)

  await phone.isOn('pages/mine/safety')
  await phone.tap('手机号')
  // This number belongs to another account, which the page reports before the form is submitted.
  await phone.fill({ 手机号码: '13800000002', 登录密码: password })
  await phone.sees('该手机号码已其他账号绑定了哟.')
  await phone.fill({ 手机号码: '13900000077' })
  const code = await phone.getSmsCode()
  await phone.fill({ 验证码: code, 登录密码: password })
  await phone.tap('提交')
  await phone.sees('手机号绑定成功~')
  await phone.sees('139****0077')
  await phone.page.getByRole('button', { name: '首页' }).tap()
  await phone.page.getByRole('navigation').getByText('我的').tap()
  await phone.tap('退出登录')
  await phone.page.getByRole('navigation').getByText('我的').tap()
  await phone.tap('立刻登录')
  // The password is right here, so the refusal is due to the replaced number.
  await phone.typeSignIn('13800000001', password)
  await phone.sees('账号或密码错误')
  await phone.typeSignIn('13900000077', password)
  await phone.isOn('pages/mine/index')
})

test('a WeChat user sets an email address, a password and security questions, and deletes the account', async ({
  phone,
}) => {
  await phone.open('/pages/mine/index')
  await phone.tap('立刻登录')
  await phone.front.getByRole('checkbox').tap()
  await phone.front.getByRole('button', { name: '微信' }).tap()
  await phone.page.getByRole('dialog', { name: '微信登录' }).getByText('完成').tap()
  await phone.isOn('pages/mine/index')
  await phone.tap('账号安全')
  await phone.tap('登录邮箱')
  // Only the part before the @ is typed, and the page for account safety later shows the full
  // address. The passwords differ on purpose, to get the error first.
  await phone.fill({ 登录邮箱: 'new.fan', 设置密码: 'a secret', 确认密码: 'another' })
  await phone.tap('提交')
  await phone.sees('两次输入密码不一致,请重新输入.')
  await phone.fill({ 确认密码: 'a secret' })
  await phone.tap('提交')

  await phone.isOn('pages/mine/setSecurityQuestion')
  // The index starts at 0 and the labels at 1, so index 0 belongs to 密保问题1 and to the first answer
  // field.
  for (const [index, question] of ['小学', '宠物', '城市'].entries()) {
    await phone.tap(`密保问题${index + 1}`)
    await phone.front.getByRole('dialog').getByText(question).tap()
    await phone.front.getByLabel('问题答案').nth(index).fill('栗子')
  }
  await phone.tap('提交')
  await phone.sees('密保设置成功~')
  await phone.isOn('pages/mine/safety')
  await phone.sees('new.fan@zelvo.example')

  // Without a phone number, no SMS code can be sent.
  await phone.open('/pages/mine/setAlipay')
  await phone.tap('获得验证码')
  await phone.sees('请先绑定手机号')
  await phone.isOn('pages/mine/setPhone')

  await phone.open('/pages/mine/index')
  await phone.tap('退出登录')
  await phone.page.getByRole('navigation').getByText('我的').tap()
  await phone.tap('立刻登录')
  // The account began without a password, so this sign-in proves that the address and password set
  // above work.
  await phone.typeSignIn('new.fan@zelvo.example', 'a secret')
  await phone.isOn('pages/mine/index')
  await phone.tap('账号安全')
  await phone.tap('账号注销')
  // The page has loaded long before a user has read the warning.
  await phone.settles()
  await phone.loseAnswer('**/user/index/unregister')
  await phone.tap('确定')
  await phone.sees('目前网络拥堵,请重试哟!')
  // The dialog must survive the lost answer, as the same button is tapped again without opening it
  // anew.
  await phone.tap('确定')
  await phone.sees('删除成功')
  await phone.isOn('pages/index/index')
})

test('a user edits the profile field by field, even on two phones', async ({ phone, phoneOf }) => {
  await phone.signIn()
  await phone.open('/pages/mine/userinfo')
  await phone.tap('昵称')
  const typed = phone.front.getByPlaceholder('请输入新昵称')
  await typed.fill('一只栗子')
  await phone.tap('确认')
  await phone.sees('昵称已被使用,请更换')
  const other = await phoneOf('13800000001')
  await other.open('/pages/mine/userinfo')
  // This phone has to load the profile before the nickname changes. If it later sent its whole
  // copy along with the new 性别, the old nickname would come back.
  await other.front.getByText('性别').waitFor()
  await typed.fill('小满爱追星')
  const restore = await phone.loseService('**/user/basicv2')
  await typed.press('Enter')
  await phone.sees('修改用户信息处理异常.')
  restore()
  // The failed attempt leaves the field open with its text, so pressing Enter again is enough.
  await typed.press('Enter')
  await phone.sees('修改成功')
  await expect(typed).toHaveCount(0)
  await other.tap('性别')
  await other.tap('女')
  await other.sees('修改成功')
  await expect(other.front.getByText('小满爱追星')).toBeVisible()

  const chooser = phone.page.waitForEvent('filechooser')
  await phone.front.getByRole('button', { name: '更换头像' }).tap()
  await (await chooser).setFiles('public/static/image/logo.png')
  const stored = phone.page.waitForResponse('**/user/editinfo')
  await phone.page.getByRole('button', { name: '确定' }).tap()
  // The picture has to be stored before the next field is edited.
  await stored
  await phone.front.getByLabel('生日').tap()
  await phone.page.getByRole('button', { name: '2000年' }).tap()
  await phone.page.getByRole('button', { name: '确认' }).tap()
  // Only the year is tapped, so month and day are those the picker already held.
  await expect(phone.front.getByLabel('生日')).toHaveValue('2000-03-07')
})

test('a user can copy text without the clipboard API, and the toast leaves no element behind', async ({
  phone,
}) => {
  // An empty descriptor creates an own property with the value undefined. It hides the getter of
  // the prototype, so the page finds no clipboard.
  await phone.page.addInitScript(() => Object.defineProperty(navigator, 'clipboard', {}))
  await phone.signIn()
  await phone.open('/pages/mine/userinfo')
  const copy = phone.front.getByRole('button', { name: '复制' })
  // Repeated, so that elements left behind by the copying or its toast would pile up.
  for (let times = 0; times < 3; times++) {
    await copy.tap()
    await phone.sees('用户ID复制成功！')
  }
  await phone.tap('昵称')
  const name = phone.front.getByPlaceholder('请输入新昵称')
  // The field is emptied first, so its value afterwards is exactly what was pasted.
  await name.fill('')
  await name.press('Control+V')
  await expect(name).toHaveValue(/^100862\d\d$/)
  await expect(phone.page.locator('.van-toast')).toHaveCount(0)
})

test('a user unfollows fans, stations and shops, and clearing the cache keeps the sign-in', async ({
  phone,
}) => {
  await phone.signIn()
  const stored = { dzShopping: '[{"id":1}]', ishint_draw: '"2026-05-20"' }
  // The script adds the items again at each page load, so the remaining keys must be read before
  // the next one.
  await phone.page.addInitScript((items) => Object.assign(localStorage, items), stored)
  await phone.open('/pages/mine/userinfo')
  await phone.tap('清理缓存')
  await phone.sees('缓存清理完成.')
  const left = await phone.page.evaluate(() => Object.keys(localStorage))
  // Only the two added keys are compared. Other keys may remain, such as those of the sign-in.
  expect(left.filter((key) => key in stored)).toEqual(['ishint_draw'])

  await phone.follow('/pages/mine/attention')
  // Hidden matches are left out, because they would spoil the counts. The locator is evaluated at
  // each use and so follows the list from 2 rows to 0.
  const rows = phone.front.getByRole('button', { name: /^取消/ }).locator('visible=true')
  await expect(rows).toHaveCount(2)
  await rows.first().tap()
  await expect(rows).toHaveCount(1)
  // The user unfollows the other fan on her own page.
  await phone.front.getByRole('button', { name: /一只栗子|阿柚/ }).tap()
  await phone.isOn('pages/star/fans/home')
  await phone.sees(/1\s*粉丝/)
  await phone.tap('已关注')
  await phone.sees(/0\s*粉丝/)
  await phone.goBack()
  await phone.isOn('pages/mine/attention')
  // The row was removed on another page, so the list has to be up to date after the return.
  await expect(rows).toHaveCount(0)
  for (const kind of ['粉丝站', '官方商城']) {
    await phone.tap('订阅')
    await phone.tap(kind)
    await phone.sees(/活动 [1-9]\d* \| 订阅 [1-9]/)
    // A tap needs exactly one match, so this also shows that a single row is listed.
    await rows.tap()
    await expect(rows).toHaveCount(0)
  }
})

test('a new version is marked after the next start, and can be installed', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/mine/index')
  // Checked before the release, so that the mark seen later must come from it.
  await expect(phone.front.getByText('新版本')).toHaveCount(0)
  const release = { version: 380, vercode: '3.8.0', memo: '看得更清楚' }
  await service.operate('versions', '发布', release)
  await phone.reload()
  await phone.sees('新版本')
  await phone.tap('当前版本')
  await phone.sees('看得更清楚')
  await phone.tap('下载最新版本')
  await phone.tap('我要升级')
  await expect(phone.page.getByRole('dialog', { name: '安装应用' })).toBeVisible()
})

test('a user who follows the invitation of a friend reaches the app', async ({ phone }) => {
  // Without the browser's share sheet, the simulated one opens.
  await phone.page.addInitScript('delete Navigator.prototype.share')
  await phone.signIn()
  await phone.open('/pages/mine/index')
  await phone.tap('好友引荐')
  const sheet = phone.page.getByRole('dialog', { name: '系统分享' })
  // The match ends at the first whitespace, which separates the link from the text around it.
  // Without a link, the test fails here.
  const [link] = /http\S+/.exec(await sheet.innerText())!
  await phone.page.goto(link)
  await phone.tap('跳过')
  await phone.sees('加入他的社区')
})

test('an invitation is copied if the phone has no share sheet', async ({ phone, service }) => {
  await phone.page.addInitScript(() => {
    // Here the function exists but rejects, so the app has to catch the refusal and copy the link
    // instead.
    Navigator.prototype.share = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  })
  await phone.signIn()
  await phone.open('/pages/mine/index')
  await phone.tap('好友引荐')
  await phone.sees('邀请链接已复制')
  // The whole clipboard is compared, so no other text may surround the link.
  expect(await phone.readClipboard()).toBe(`${service.url}/gwsite`)
})
