import { expect, test } from './phone'

test('an SMS code goes only to the number whose button opened the captcha', async ({
  phone,
  service,
}) => {
  await phone.page.clock.install()
  await phone.openPiece('scode')
  const buttons = phone.front.getByRole('button', { name: /验证码|剩余/ })
  const captcha = phone.front.getByRole('dialog', { name: '图片验证码' })

  // The first button's captcha is given up, the second one's is passed.
  await buttons.first().tap()
  await captcha.getByRole('button', { name: '关闭' }).tap()
  await expect(captcha).toHaveCount(0)
  expect(await phone.getSmsCode()).toMatch(/^\d{5}$/)
  expect((await service.desk('codes')).map(({ text }) => text.split(':')[0])).toEqual([
    '13800000002',
  ])

  await phone.page.clock.runFor(20_000)
  await expect(buttons).toHaveText(['获得验证码', '剩余39秒'])
  await buttons.last().tap()
  await phone.sees('等待39秒后再试')
  await phone.page.clock.runFor(39_000)
  await phone.tap('重获验证码')
  await expect(captcha).toBeVisible()
})
