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
  await phone.isOn('pages/signin/login')
  await phone.front.getByLabel('账号').fill('13800000002')
  await phone.front.getByLabel('密码').fill('zelvo123')
  await phone.front.getByRole('checkbox').tap()
  await phone.tap('登录')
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
