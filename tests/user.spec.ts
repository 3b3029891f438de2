import { expect, test } from './phone'

test('the next user of the phone sees nothing of the last one', async ({ phone, service }) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/identity-payment')
  const account = phone.front.getByLabel('支付宝', { exact: true })
  await expect(account).toHaveValue('linxia@*******ample')

  // The sign-in ends, and somebody else signs in without a restart of the app.
  for (const { id } of await service.desk('sessions')) {
    await service.operate('sessions', '下线', { id })
  }
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect.poll(() => phone.page.evaluate(() => localStorage.getItem('_TOKEN_'))).toBeNull()
  await phone.page.evaluate(() => (location.hash = '#/pages/signin/login'))
  await phone.typeSignIn('13800000002')
  await expect(phone.front).not.toHaveAttribute('data-page', 'pages/signin/login')

  await phone.page.evaluate(() => (location.hash = '#/pages/identity-certify'))
  await phone.isOn('pages/identity-certify')
  await expect(phone.front.locator('.van-cell')).toContainText([
    '未采集',
    '人脸采集自动生成',
    '138****0002',
    '人脸采集自动生成',
  ])
  await phone.page.evaluate(() => (location.hash = '#/pages/identity-payment'))
  await phone.isOn('pages/identity-payment')
  await expect(account).toHaveValue('')
})

test('the administration of a station opens to who has passed an SMS check since the sign-in', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/index')
  const check = phone.page.getByRole('dialog', { name: '短信验证' })
  const console = 'pages/mine/station/index'

  await phone.tap('粉丝站管理后台')
  await check.getByRole('button', { name: '确定' }).tap()
  await phone.sees('请输入短信验证码')
  await check.getByPlaceholder('验证码').fill(await phone.getSmsCode())
  await check.getByRole('button', { name: '确定' }).tap()
  await phone.isOn(console)
  await phone.page.goBack()
  await phone.tap('粉丝站管理后台')
  await phone.isOn(console)
  await phone.page.goBack()

  // The next sign-in has to show again who it is.
  await phone.tap('退出登录')
  await phone.isOn('pages/index/index')
  await phone.page.getByRole('navigation').getByText('我的').tap()
  await phone.sees('登录后可查看“我的”页面')
  await phone.tap('立刻登录')
  await phone.typeSignIn('13800000003')
  await phone.isOn('pages/mine/index')
  await phone.tap('粉丝站管理后台')
  await expect(check).toBeVisible()
})
