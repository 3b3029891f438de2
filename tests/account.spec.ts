import { expect, test, type Phone } from './phone'

/** Checks whether a user is signed in, by opening a page that requires it. */
async function startsProject(phone: Phone, signedIn: boolean) {
  await phone.open()
  await phone.tap('发起经费')
  if (!signedIn) await phone.sees('请先登录账号!!!')
  await phone.isOn(signedIn ? 'pages/idols/explain' : 'pages/signin/login')
}

test('an SMS code is sent only to the number whose button opened the captcha', async ({
  phone,
  service,
}) => {
  await phone.page.clock.install()
  await phone.openPiece('smsCode')
  const buttons = phone.front.getByRole('button', { name: /验证码|剩余/ })
  const captcha = phone.front.getByRole('dialog', { name: '图片验证码' })

  // The user closes the first button's captcha and passes the second one's.
  await buttons.first().tap()
  await captcha.getByRole('button', { name: '关闭' }).tap()
  await expect(captcha).toHaveCount(0)
  expect(await phone.getSmsCode()).toMatch(/^\d{5}$/)
  expect((await service.desk('codes')).map(({ text }) => text.split(':')[0])).toEqual([
    '13800000002',
  ])

  await phone.page.clock.runFor(20_000)
  await expect(buttons).toHaveText(['获得验证码', /^剩余3\d秒$/])
  await buttons.last().tap()
  await phone.sees(/等待3\d秒后再试/)
  // The phone's clock is put back. The next response corrects the time, and the countdown continues.
  await phone.page.clock.setSystemTime(Date.now() - 24 * 3_600_000)
  await phone.page.clock.runFor(1000)
  await buttons.last().tap()
  await captcha.getByRole('button', { name: '关闭' }).tap()
  await expect(buttons).toHaveText(['获得验证码', /^剩余\d+秒$/])
  await phone.page.clock.runFor(60_000)
  await phone.tap('重获验证码')
  await expect(captcha).toBeVisible()
})

test('a new user registers on the way to a protected page, and stays signed in after a reload', async ({
  phone,
  service,
}) => {
  await startsProject(phone, false)
  await phone.tap('注册账号')
  await phone.fill({ 用户名: '小满', 手机号码: '13900000009' })
  await phone.front.getByLabel('密码', { exact: true }).fill('a b c d e f')
  await phone.sees('该用户名以被使用')
  await phone.tap('获得验证码')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)

  await phone.fill({ 用户名: '阿夏', 确认密码: 'a b c d e' })
  // The code is sent, but neither the first response nor that of the automatic retry arrives.
  await phone.loseAnswer('**/user/safe/sendcode')
  await phone.loseAnswer('**/user/safe/sendcode')
  await phone.tap('获得验证码')
  await phone.passCaptcha()
  await phone.sees('目前网络拥堵,请重试哟!')
  await phone.tap('获得验证码')
  await phone.sees(/剩余\d+秒/)
  const [sent] = await service.desk('codes')
  const scode = sent!.text.split(': ')[1]!
  await phone.fill({ 验证码: '0000' })
  await phone.tap('注册')
  await phone.sees('请同意用户协议和隐私条款')
  await phone.front.getByRole('checkbox').tap()
  await phone.tap('注册')
  await phone.sees('两次输入的密码不一致，请重新输入')
  const password = phone.front.getByLabel('密码', { exact: true })
  await expect(password).toHaveAttribute('aria-invalid', 'true')
  // The mistake was in the other field.
  await phone.fill({ 确认密码: 'a b c d e f' })
  await phone.tap('注册')
  await phone.sees('短信验证码错误')
  await expect(password).not.toHaveAttribute('aria-invalid', 'true')
  await phone.fill({ 验证码: scode })
  // The account is created, but the response is lost. The retry must not fail because the account exists.
  await phone.loseAnswer('**/user/register')
  await phone.tap('注册')
  await phone.sees('目前网络拥堵,请重试哟!')
  const number = phone.front.getByLabel('手机号码')
  await number.focus()
  await number.blur()
  await phone.settles()
  await expect(phone.front.locator('.van-field--error')).toHaveCount(0)
  await phone.tap('注册')
  await phone.sees('账号注册成功')
  await phone.isOn('pages/index/index')

  await phone.reload()
  await startsProject(phone, true)
})

test('a code is still accepted after the phone has discarded the app, but only for its number', async ({
  phone,
}) => {
  const register = async (number: string, scode: string) => {
    await phone.tap('注册账号')
    await phone.fill({ 用户名: '阿夏', 手机号码: number, 密码: 'secret', 确认密码: 'secret' })
    await phone.fill({ 验证码: scode })
    await phone.front.getByRole('checkbox').tap()
    await phone.tap('注册')
  }
  await phone.open('/pages/signin/login')
  await phone.tap('注册账号')
  await phone.fill({ 用户名: '阿夏', 手机号码: '13900000009' })
  const scode = await phone.getSmsCode()
  await phone.reload()
  await register('13900000008', scode)
  await phone.sees('请先获取短信验证码')
  await phone.reload()
  await register('13900000009', scode)
  await phone.sees('账号注册成功')

  // After the next reload, this page opens before the user is known.
  await phone.open('/pages/signin/findpwd')
  const password = { 手机号码: '13900000009', 设置密码: 'new secret', 确认密码: 'new secret' }
  await phone.fill(password)
  const next = await phone.getSmsCode()
  await phone.reload()
  await phone.fill({ ...password, 验证码: next })
  await phone.tap('确定')
  await phone.sees('密码重置成功')
})

test('a user resets the password by SMS code, and the old password stops working', async ({
  phone,
}) => {
  await phone.open('/pages/signin/login')
  await phone.tap('忘记密码？')
  await phone.fill({ 手机号码: '13900000009', 设置密码: 'new secret', 确认密码: 'new secret' })
  await phone.sees('输入的手机号未注册账号哟')
  await phone.tap('获得验证码')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)

  const number = phone.front.getByLabel('手机号码')
  await number.clear()
  await number.pressSequentially('138-0000 0001')
  const scode = await phone.getSmsCode()
  await phone.fill({ 验证码: scode === '00000' ? '11111' : '00000' })
  await phone.tap('确定')
  await phone.sees('短信验证码错误')
  await phone.fill({ 验证码: scode })
  await phone.tap('确定')
  await phone.sees('密码重置成功')

  await phone.isOn('pages/signin/login')
  await phone.typeSignIn('13800000001', 'zelvo123')
  await phone.sees('账号或密码错误')
  // Autocomplete on some keyboards adds a space.
  await phone.typeSignIn('138 0000 0001 ', 'new secret')
  await phone.isOn('pages/index/index')
  await startsProject(phone, true)
})

test('a user signs in with a password manager that reports only changed fields', async ({
  phone,
}) => {
  await phone.open('/pages/signin/login')
  for (const [label, value] of [
    ['账号', '13800000001'],
    ['密码', 'zelvo123'],
  ] as const) {
    await phone.front.getByLabel(label, { exact: true }).evaluate((field, value) => {
      Object.assign(field, { value }).dispatchEvent(new Event('change', { bubbles: true }))
    }, value)
  }
  await phone.front.getByRole('checkbox').tap()
  await phone.tap('登录')
  await phone.isOn('pages/index/index')
})

test('the field for an SMS code finds it in copied text', async ({ phone }) => {
  await phone.open('/pages/signin/findpwd')
  const field = phone.front.getByLabel('验证码', { exact: true })
  for (const [copied, code] of [
    ['【Zelvo】验证码：12345，10分钟内有效', '12345'],
    ['123 46', '12346'],
    ['１２３４７', '12347'],
    ['123489', '12348'],
  ] as const) {
    await field.fill('')
    await phone.page.keyboard.insertText(copied)
    await expect(field).toHaveValue(code)
  }
})

test('a user resets the password by answering three security questions', async ({ phone }) => {
  await phone.open('/pages/signin/login')
  await phone.tap('忘记密码？')
  await phone.tap('密保')
  await phone.fill({
    登录账号: 'xiaoman@zelvo.example',
    设置密码: '新密码 2026',
    确认密码: '新密码 2026',
  })
  const questions = phone.front.getByRole('dialog', { name: '选择密保问题' })
  const answers = [
    ['您小学最好的朋友叫什么？', '小雨'],
    ['您的第一只宠物叫什么？', '年糕'],
    ['您出生在哪个城市？', '北京'],
  ] as const
  for (const [index, [question, answer]] of answers.entries()) {
    await phone.tap(`密保问题${index + 1}`)
    await expect(questions.getByText('？')).toHaveCount(6 - index)
    await questions.getByText(question).tap()
    await expect(questions).toHaveCount(0)
    await phone.front.getByLabel('问题答案').nth(index).fill(answer)
  }
  await phone.tap('确定')
  await phone.sees('账号或密保答案错误')
  await phone.front.getByLabel('问题答案').last().fill(' 杭州 ')
  await phone.tap('确定')
  await phone.sees('密码重置成功')
  await phone.isOn('pages/signin/login')
  await phone.typeSignIn('xiaoman@zelvo.example', '新密码 2026')
  await phone.isOn('pages/index/index')
})

test('a user signs in with an external account after a cancelled and a failed attempt', async ({
  phone,
  service,
}) => {
  await startsProject(phone, false)
  const weibo = phone.front.getByRole('button', { name: '新浪微博' })
  const sheet = phone.page.getByRole('dialog', { name: '微博登录' })
  await phone.front.getByRole('checkbox').tap()
  // Accepting the terms counts only until the user switches to another form.
  await phone.tap('注册账号')
  await phone.tap('手机登录')
  await weibo.tap()
  await phone.sees('请同意用户协议和隐私条款')
  await phone.front.getByRole('checkbox').tap()

  for (const outcome of ['取消', '失败']) {
    await weibo.tap()
    await sheet.getByText(outcome).tap()
    await expect(sheet).toHaveCount(0)
    await phone.isOn('pages/signin/login')
  }
  await service.operate('offers', '切换', { id: 'oauth/qq' })
  await phone.front.getByRole('button', { name: 'QQ' }).tap()
  await phone.sees('当前平台不支持qq登录哟')
  await weibo.tap()
  await sheet.getByText('完成').tap()
  // A user without any other contact is asked for an email address, once a day.
  await phone.tap('前往绑定')
  await phone.isOn('pages/mine/setEmail')
  await startsProject(phone, true)
})

test('a phone whose session has ended is signed out, and another user can sign in', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await startsProject(phone, true)
  const [session] = await service.desk('sessions')
  await service.operate('sessions', '下线', { id: session!.id })
  await phone.reload()
  await startsProject(phone, false)
  await phone.typeSignIn('13800000002', 'zelvo123')
  await phone.isOn('pages/index/index')
  expect((await service.desk('sessions')).map(({ text }) => text)).toEqual(['一只栗子'])
})

test('a failed sign-in request replaces the loading indicator with an error message', async ({
  phone,
}) => {
  // Neither the sign-in nor the list of outside accounts gets a response. Without the list, the usual accounts appear.
  await phone.page.route(/\/(signin\/)?phone$/, (route) => route.abort())
  await phone.open('/pages/signin/login')
  await expect(phone.front.getByRole('button', { name: '微信' })).toBeVisible()
  await phone.typeSignIn('13800000001', 'zelvo123')
  await phone.sees('目前网络拥堵,请重试哟!')
  await expect(phone.page.getByText('登录中...')).toBeHidden()
  // No error page covers the form.
  await phone.page.waitForTimeout(1000)
  await phone.isOn('pages/signin/login')
})

test('a user who signs in while the service is slow sees their coins at once', async ({
  phone,
}) => {
  await phone.page.route('**/shadowv2.js', () => {})
  await phone.open('/pages/signin/login')
  await phone.typeSignIn('13800000001', 'zelvo123')
  await phone.isOn('pages/index/index')
  await phone.follow('/pages/other/kivbiPay')
  await phone.sees('2,486')
})
