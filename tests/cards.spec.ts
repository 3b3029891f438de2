/*
 * Checks which cards a payment offers and what they take off, and that the card page turns away
 * visits it can't serve. The card piece supplies a price of 40, on which the sums depend.
 */
import { expect, test } from './phone'

test('a discount card is chosen for a payment', async ({ phone }) => {
  await phone.signIn()
  await phone.openPiece('card')
  // One more is for this area, but out of date.
  await phone.sees('2个技能卡可用')
  await phone.tap('技能卡')
  await phone.isOn('pages/index/plaza/setCard')

  const card = (name: string) => phone.front.getByRole('button', { name })
  await expect(card('过期的五元卡')).toContainText('已过期')
  await expect(card('十元代金卡')).toContainText('不可用')
  await expect(card('商城九折卡')).toHaveCount(0)
  await phone.sees('¥40.00')

  // 20% off 40.00 leaves 32.00, hence the 8.00 at the end. A second tap deselects the card, so
  // confirming is refused.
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

test('cards are for people who are signed in, and for a price', async ({ phone }) => {
  await phone.openPiece('card')
  await phone.sees('0个技能卡可用')
  await phone.tap('技能卡')
  await phone.sees('请先登录账号!!!')
  await phone.isOn('pages/signin/login')

  await phone.signIn()
  await phone.page.reload()
  // The first query lacks `ustype`, and the second has a price that is no number. The user is
  // signed in by now, so only the query can cause the redirect.
  for (const query of ['price=40', 'ustype=2&price=much']) {
    await phone.page.evaluate((to) => (location.hash = `#/pages/index/plaza/setCard?${to}`), query)
    await phone.isOn('pages/index/plaza/setCard')
    await phone.isOn('pages/signin/login')
  }
})
