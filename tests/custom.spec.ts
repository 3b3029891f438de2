/*
 * Follows custom merchandise from its options through the cart to the payment, and checks that
 * nothing gets lost or is sold twice when a payment is cancelled, a call fails or the app
 * restarts. The phone acts as the buyer, while `service.desk` reads the orders, newest first, and
 * `service.operate` changes them from outside, for example when money arrives. The number of
 * checkboxes in the cart tells what is still unsold. Many steps rely on the payment sheet that an
 * earlier step left open, so their order matters.
 */
import { expect, Phone, test } from './phone'

const PICTURE = 'public/static/image/star/cover.png'

test('a user chooses the options of custom merchandise, and pays online or by transfer', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/market/customize')
  await phone.front.getByRole('button', { name: '灯牌', exact: true }).tap()
  await expect(phone.front.getByText('立刻购买')).toHaveCount(1)
  // A second tap on the same button takes the choice back, before another product is picked.
  await phone.front.getByRole('button', { name: '灯牌', exact: true }).tap()
  await phone.front.getByRole('button', { name: '应援手幅' }).tap()
  await phone.isOn('pages/market/custom')

  const count = phone.front.getByPlaceholder('请填写数量')
  // Half pieces can't be ordered, and 3.5 must not become 35.
  await count.pressSequentially('3.5')
  await phone.tap('加入购物车')
  await phone.sees('购买数量不能低于最低购买量哟.')
  await expect(count).toHaveValue('3')
  // 3 was too few and 5 is accepted, so the boundary lies between them.
  await count.fill('5')
  await phone.tap('加入购物车')
  await phone.sees('成功加入购物车')
  await phone.tap('绒面')
  await phone.tap('加入购物车')
  await phone.sees('成功加入购物车')
  // The large size isn't made in velvet, so it has no price.
  await phone.tap('60×20cm')
  await phone.tap('绒面')
  await phone.sees('待协商')
  await phone.tap('无纺布')
  await phone.tap('加入购物车')
  await phone.sees('成功加入购物车')

  // Each combination of options is an entry of its own: the ones set at first, velvet, and the
  // large size in non-woven fabric.
  await phone.front.getByRole('button', { name: '购物车 3' }).tap()
  const marks = phone.front.getByRole('article').getByRole('checkbox')
  await expect(marks).toHaveCount(3)
  await marks.first().tap()
  const remark = phone.front.getByLabel('备注').first()
  // One character more than allowed. The limit is checked at the checkout, not while typing.
  await remark.fill('长'.repeat(5001))
  await phone.tap('结算')
  await phone.sees('的备注不能超过5000字')
  await remark.fill('加急')
  await phone.tap('结算')
  const sheet = phone.front.getByRole('dialog')
  // The sum of the one marked entry. The other two must not be counted.
  await expect(sheet).toContainText('17.50')
  await sheet.getByText('立即支付').tap()
  await phone.pay('取消')
  await phone.sees('支付已取消')
  await expect(marks).toHaveCount(3)

  // The sheet has stayed open after the cancelled payment, so the user can switch to a bank
  // transfer without a new checkout.
  await sheet.getByText('收件管理').tap()
  await phone.tap(/文一西路/)
  await sheet.getByText('转账截图').tap()
  await sheet.getByText('立即支付').tap()
  await phone.isOn('pages/market/transfer')
  await phone.sees(/文一西路/)
  // While the user is at the bank, the sign-in ends, and the phone discards the app.
  await service.endSessions()
  await phone.returnToApp()
  await phone.isOn('pages/signin/login')
  // The app restarts on the sign-in page, so the way back to the transfer, its amount and its
  // address must all outlast a reload.
  await phone.reload()
  await phone.typeSignIn('13800000001')
  await phone.isOn('pages/market/transfer')
  await phone.sees('¥17.50')
  await phone.sees(/文一西路/)
  await phone.tap('收件管理')
  await phone.isOn('pages/mine/selectAddress')
  // Choosing an address must lead back to the transfer even if the app was restarted in between.
  await phone.reload()
  await phone.tap(/锦绣路/)
  await phone.isOn('pages/market/transfer')
  await phone.sees(/锦绣路/)
  // Starts to listen before the tap that opens the file chooser. An `await` here would block,
  // because the tap would never come.
  const asked = phone.page.waitForEvent('filechooser')
  await phone.tap('上传')
  await (await asked).setFiles(PICTURE)
  // The user has transferred the money already, so a busy service must not take the page away.
  const end = await service.refuse('/market/custom/')
  await phone.tap('提交审核')
  await phone.sees('未能下单，请不要重复转账')
  await phone.settles()
  await end()
  // The response is lost, and the user submits again. One transfer must create only one order.
  await phone.loseAnswer('**/market/custom/build')
  await phone.tap('提交审核')
  await phone.sees('未收到下单结果')
  await phone.isOn('pages/mine/order')
  // After this restart, the transfer page must still know that a submission is unresolved, and
  // which screenshot belongs to it.
  await phone.reload()
  await phone.goBack()
  // Another screenshot would create a second order.
  await expect(phone.front.getByRole('button', { name: '上传' })).toBeDisabled()
  await phone.tap('提交审核')
  await phone.sees('转账截图资料提交成功')
  await phone.isOn('pages/mine/order')
  // The newest order is the transfer. If submitting again had created another one, the order
  // before it would be in review, too.
  const [order, before] = await service.desk('orders')
  expect(order!.text).toContain('审核中')
  expect(before!.text).not.toContain('审核中')
  await service.operate('orders', '通过', { id: order!.id })
  await phone.front.getByText('查看详情').first().tap()
  await phone.isOn('pages/market/order')
  await phone.sees('已付款')
  await phone.sees(/锦绣路/)
  await phone.tap('印刷文字')
  await phone.front.getByRole('dialog').getByRole('textbox').fill('生日快乐')
  await phone.tap('确定')
  await phone.sees('备注信息提交成功')
  await phone.tap('负责管家')
  await phone.front.getByRole('dialog').getByRole('button').first().tap()
  await phone.sees('客服选择成功')

  await phone.open('/pages/market/cart')
  // Only the transferred entry has left the cart: 3 - 1 = 2.
  await expect(marks).toHaveCount(2)
})

/** Opens a cart with two entries, and returns their checkboxes. */
async function fillCart(phone: Phone) {
  await phone.signIn()
  await phone.open('/pages/market/custom?spuid=4')
  await phone.front.getByPlaceholder('请填写数量').fill('5')
  await phone.tap('加入购物车')
  await phone.tap('绒面')
  await phone.tap('加入购物车')
  await phone.front.getByRole('button', { name: '购物车 2' }).tap()
  return phone.front.getByRole('article').getByRole('checkbox')
}

test('custom merchandise leaves the cart when it is paid for, even after a restart', async ({
  phone,
  service,
}) => {
  // A locator is evaluated at each use, so `marks` stays valid after reloads and counts whatever
  // the cart shows at that moment.
  const marks = await fillCart(phone)
  await marks.first().tap()
  await phone.front.getByLabel('备注').first().fill('加急')
  await phone.tap('结算')
  await phone.tap('立即支付')
  await phone.pay('取消')
  await phone.sees('支付已取消')
  // A busy service refuses everything, and nothing disappears.
  const end = await service.refuse()
  await phone.tap('立即支付')
  await phone.sees('服务器忙')
  await phone.settles()
  await end()
  // Closes the sheet. The mark and the remark in the cart below must have survived both the
  // cancelled and the refused payment.
  await phone.goBack()
  await expect(marks.first()).toBeChecked()
  await expect(phone.front.getByLabel('备注').first()).toHaveValue('加急')

  // The phone discards the app while the user pays in another one.
  await phone.tap('结算')
  await phone.tap('立即支付')
  await expect(phone.page.getByRole('dialog', { name: '支付宝' })).toBeVisible()
  await phone.reload()
  // The outcome of the payment is unknown here, so both entries must still be there.
  await expect(marks).toHaveCount(2)
  const remark = phone.front.getByLabel('备注').first()
  await expect(remark).toHaveValue('加急')
  // A corrected remark must not return to the old one.
  await remark.fill('不急')
  await remark.blur()
  await phone.reload()
  await expect(remark).toHaveValue('不急')
  // The payment that was interrupted by the restart belongs to the newest order. Its money arrives
  // while the app isn't looking, and the app must notice when the user returns.
  const [order] = await service.desk('orders')
  await service.operate('orders', '到账', { id: order!.id })
  await phone.returnToApp()
  await phone.isOn('pages/paysuccess')
  await phone.goBack()
  await expect(marks).toHaveCount(1)

  await phone.tap('全选')
  await phone.tap('结算')
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
  await phone.goBack()
  await phone.sees('购物车空空如也~')
})

test('merchandise of a cancelled payment is sold once, wherever it is paid for', async ({
  phone,
  service,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open('/pages/market/custom?spuid=4')
  await phone.front.getByPlaceholder('请填写数量').fill('5')
  await phone.tap('加入购物车')
  await phone.tap('绒面')
  await phone.tap('加入购物车')
  await phone.tap('60×20cm')
  await phone.tap('加入购物车')
  await phone.front.getByRole('button', { name: '购物车 3' }).tap()
  const marks = phone.front.getByRole('article').getByRole('checkbox')
  const sheet = phone.front.getByRole('dialog')
  // Leaves the sheet open after cancelling, because `isSoldOnce` begins with a tap on its button.
  const cancel = async () => {
    await phone.tap('结算')
    await phone.tap('立即支付')
    await phone.pay('取消')
    await phone.sees('支付已取消')
  }
  /** Taps the button of the open panel again, after somebody else has paid. */
  const isSoldOnce = async (left: number) => {
    // Counted before the tap, so that the comparison at the end shows whether the tap created an
    // order.
    const orders = await service.desk('orders')
    await phone.tap('立即支付')
    await phone.sees('购物车已变更，请重新结算')
    // The outdated sheet must close, and the cart must shrink to the entries that nobody has paid
    // for.
    await expect(sheet).toHaveCount(0)
    await expect(marks).toHaveCount(left)
    expect(await service.desk('orders')).toHaveLength(orders.length)
  }
  await phone.tap('全选')
  // This cancelled order covers all three entries.
  await cancel()

  // Another window orders only a part.
  const window = await new Phone(await phone.page.context().newPage(), service).watch()
  // A page of the same browser context shares cookies and local storage with the first one, so it
  // needs no sign-in.
  await window.open('/pages/market/cart')
  await window.front.getByRole('article').getByRole('checkbox').first().tap()
  await window.tap('结算')
  await window.tap('立即支付')
  await window.pay('完成')
  await window.isOn('pages/paysuccess')
  await window.page.close()
  await isSoldOnce(2)

  // The cancelled order has kept the others, and another phone pays for them.
  await marks.first().tap()
  await phone.tap('结算')
  await expect(sheet).toBeVisible()
  const other = await phoneOf('13800000001')
  await other.open('/pages/mine/order')
  // The window's order is the newest, so the cancelled one is second in the list.
  await other.front.getByText('查看详情').nth(1).tap()
  await other.isOn('pages/market/order')
  // The order was made for three entries, but asks only for the two that the window left.
  await other.tap('重新付款¥47.50')
  await other.tap('立即支付')
  await other.pay('完成')
  await other.isOn('pages/paysuccess')
  await isSoldOnce(0)
})

test('merchandise that may have been paid for is not offered again', async ({ phone, service }) => {
  // Comes before the first page is opened, so that the app runs on the replaced clock from its
  // start.
  await phone.page.clock.install()
  const marks = await fillCart(phone)
  await marks.first().tap()
  await phone.tap('结算')
  await phone.tap('立即支付')
  await phone.pay('取消')
  await phone.sees('支付已取消')
  // The money of the cancelled payment arrives after all.
  const [cancelled] = await service.desk('orders')
  await service.operate('orders', '到账', { id: cancelled!.id })
  // The sheet is still open and knows nothing of the money, so the refusal must come when the user
  // tries to pay again.
  await phone.tap('立即支付')
  await phone.sees('该订单已支付，请勿重复付款')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  await expect(marks).toHaveCount(1)

  // Works without `first()` only because a single entry is left.
  await marks.tap()
  await phone.tap('结算')
  await phone.payUnheard()
  await phone.goBack()
  // After a cancelled payment an entry stays in the cart, but one whose payment may have succeeded
  // must not.
  await phone.sees('购物车空空如也~')
})
