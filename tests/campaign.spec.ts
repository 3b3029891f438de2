/*
 * Takes one wish through two payments and a refund request, switching between the fan's phone and
 * `service`, which acts for staff. The steps share one wish and depend on their order. The page is
 * reloaded after each action of staff, so that it shows the new state.
 */
import { expect, test } from './phone'

test('a wish is made, paid for, made dearer, and its money asked back until it is granted', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/activity/vow')
  const count = phone.front.locator('b').first()
  // Other wishes are already counted, so the test compares with this number instead of a fixed
  // one.
  const before = Number(await count.textContent())
  await phone.tap('立即许愿')
  // The phone number has 16 digits. It is refused before any payment opens, and the other fields
  // keep their text for the second attempt.
  const wish = { 联系电话: '1380000000112345', 联系微信: 'xiaoman', 愿望描述: '想听一次现场' }
  await phone.fill(wish)
  await phone.tap('支付9.9元许愿金')
  await phone.sees('请输入正确的手机号')
  await phone.fill({ 联系电话: '13800000001' })
  await phone.tap('支付9.9元许愿金')
  await expect(phone.front.getByRole('dialog')).toContainText('¥9.90')
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')

  await phone.open('/pages/activity/vow')
  await expect(count).toHaveText(String(before + 1))
  await phone.tap('我的愿望')
  await phone.isOn('pages/mine/order')
  const made = phone.front.getByRole('article').filter({ hasText: '想听一次现场' })
  await made.getByText('查看详情').tap()

  const { id } = (await service.desk('wishes'))[0]!
  await service.operate('wishes', '追加款项', { id, money: 20 })
  await phone.page.reload()
  await phone.tap('补款')
  await expect(phone.front.getByRole('dialog')).toContainText('¥20.00')
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
  await phone.page.goBack()
  await phone.sees('已补款')
  await expect(phone.front).toContainText('13800000001')

  const sheet = phone.front.getByRole('dialog')
  await phone.tap('申请退款')
  await phone.tap('确定')
  await phone.sees('请输入退款原因')
  await sheet.getByRole('textbox').fill('等不及了')
  await phone.tap('确定')
  await phone.sees('申请成功,等待审核.')
  await phone.tap('取消退款')
  await phone.tap('确定')
  await phone.sees('取消申请退款')
  await service.operate('wishes', '接受', { id })
  await phone.page.reload()
  // This tap waits until the page has loaded again. Without it, the two counts of zero could pass
  // on a page still empty.
  await phone.tap('联系电话')
  await expect(phone.front.getByText('申请退款')).toHaveCount(0)
  await expect(sheet).toHaveCount(0)
})
