import { expect, test } from './phone'

test('a discount card is chosen for a payment', async ({ phone }) => {
  await phone.signIn()
  await phone.openPiece('discountCard')
  // One more is for this area, but out of date.
  await phone.sees('2个技能卡可用')
  await phone.tap('技能卡')
  await phone.isOn('pages/index/plaza/setCard')

  const card = (name: string) => phone.front.getByRole('button', { name })
  await expect(card('过期的五元卡')).toContainText('已过期')
  await expect(card('十元代金卡')).toContainText('不可用')
  await expect(card('商城九折卡')).toHaveCount(0)
  await phone.sees('¥40.00')

  await phone.tap('应援八折卡')
  await phone.sees('¥32.00')
  await phone.tap('应援八折卡')
  await phone.tap('确认使用')
  await phone.sees('请选择技能卡')

  await phone.tap('应援八折卡')
  await phone.tap('确认使用')
  await phone.isOn('pieces/index')
  await phone.sees('抵扣8.00元')
})

test('who is signed out is led to the sign-in, not to the cards', async ({ phone }) => {
  await phone.openPiece('discountCard')
  await phone.sees('0个技能卡可用')
  await phone.tap('技能卡')
  await phone.sees('请先登录账号!!!')
  await phone.isOn('pages/signin/login')
})

test('without a price there is nothing to choose a card for', async ({ phone }) => {
  await phone.signIn()
  await phone.openPiece('discountCard')
  await phone.page.evaluate(() => (location.hash = '#/pages/index/plaza/setCard?ustype=2&price=x'))
  await phone.isOn('pages/index/plaza/setCard')
  await phone.isOn('pieces/index')
})
