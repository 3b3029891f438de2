import { expect, test } from './phone'

test('a new connection closes the notice of the lost one, and no other popup', async ({
  phone,
  context,
}) => {
  await phone.signIn()
  await phone.openPiece('nothing')
  const notice = phone.front.getByRole('dialog', { name: '断网提示' })
  await phone.page.waitForLoadState('networkidle')
  await phone.tap('断网提示')
  await context.setOffline(true)
  await notice.getByText('点击重连').tap()
  await phone.sees('当前网络连接不可用,请开启网络...')
  await context.setOffline(false)
  await expect(notice).toHaveCount(0)
  await expect(phone.front.getByRole('dialog', { name: '别的弹窗' })).toBeVisible()
})
