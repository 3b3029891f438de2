import { expect, test, type Phone } from './phone'

const balance = async (phone: Phone) =>
  Number((await phone.front.locator('.balance b').innerText()).replaceAll(',', ''))

async function choosePackage(phone: Phone) {
  await phone.signIn()
  await phone.open('/pages/other/kivbiPay')
  await expect.poll(() => balance(phone)).toBeGreaterThan(0)
  await phone.tap('10元')
  await phone.tap('立刻充值')
  await expect(phone.front.getByText('¥10.00')).toBeVisible()
}

test('bought coins are on the balance once, also after a restart', async ({ phone, service }) => {
  await choosePackage(phone)
  const before = await balance(phone)
  const orders = (await service.desk('orders')).length
  const pay = phone.front.getByRole('button', { name: '立即支付' })
  // Whoever is impatient pays once.
  await pay.dispatchEvent('click')
  await pay.dispatchEvent('click')
  await phone.pay('完成')
  await phone.sees('支付成功...')
  await phone.isOn('pages/mine/order')
  expect((await service.desk('orders')).length).toBe(orders + 1)

  await phone.page.goBack()
  await expect.poll(() => balance(phone)).toBe(before + 110)
  await phone.page.reload()
  await expect.poll(() => balance(phone)).toBe(before + 110)
})

test('a payment that is cancelled leaves an order to pay', async ({ phone, service }) => {
  await choosePackage(phone)
  const before = await balance(phone)
  await phone.tap('立即支付')
  await phone.pay('取消')
  await phone.sees('支付已取消')
  expect((await service.desk('orders'))[0]!.text).toMatch(/Kiv币充值 ¥10 · 待付款/)
  expect(await balance(phone)).toBe(before)
})

test('what the phone cannot pay is not ordered', async ({ phone, service }) => {
  await service.operate('offers', '切换', { id: 'payment/wxpay' })
  const orders = await service.desk('orders')
  await choosePackage(phone)
  await phone.front.getByText('微信').tap()
  await phone.tap('立即支付')
  await phone.sees('该支付方式无法使用哟')
  expect(await service.desk('orders')).toEqual(orders)
})
