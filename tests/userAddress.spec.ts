/*
 * Plays four user journeys on the `phone` fixture: adding an address, using another one for a
 * single order, replacing the default, and working through forms with the keyboard. Each test
 * signs in first and then moves from page to page, confirming a message, a page or the state of an
 * element before it relies on it. The tests build on existing records, such as the addresses of
 * 陈小满 and 公司.
 */
import type { Locator } from '@playwright/test'
import { expect, test } from './phone'

test('a user adds an address after correcting the phone number and choosing a province', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/address')
  const { front } = phone
  await phone.sees('暂无收货地址，快去新增收货地址吧~')
  await phone.tap('新增收货地址')
  await phone.isOn('pages/mine/setAddress')
  await phone.fill({ 收货人: '林夏', 手机号码: '12345', 详细地址: '中山北路 105 号' })
  await phone.tap('保存')
  await phone.sees('填写的收货人手机号码格式错误')
  // The first save stopped at the phone number although the city was empty too. With its `+86`
  // prefix the number now passes, so the same tap gets as far as the missing province.
  await phone.fill({ 手机号码: '+8613800000003', '市(区/县)': '南京市鼓楼区' })
  await phone.tap('保存')
  await phone.sees('请选择所在地区')
  await phone.tap('所在地区')
  await front.getByRole('dialog').getByText('江苏').tap()
  await phone.tap('保存')
  await phone.sees('收货地址添加成功')
  await phone.isOn('pages/mine/address')
  await expect(front.getByRole('button', { name: '林夏' })).toContainText('江苏南京市鼓楼区')
})

test('another address applies only to the current order, and the next one uses the default again', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.openPiece('goodsPicker')
  // A locator searches again at every use, so this one constant still finds the card after the
  // choice, after going back and after the reload.
  const card = phone.front.getByRole('button', { name: '收件管理' })
  await expect(card).toContainText('锦绣路')
  await card.tap()
  await phone.tap(/公司/)
  await expect(card).toContainText('文一西路')
  // This page doesn't restore the address after a reload, so the phone must not keep it.
  expect(await phone.page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('文一西路')
  // The user only looks at the address list, which is reloaded.
  await card.tap()
  await expect(phone.front.getByRole('button', { name: '当前地址' })).toContainText('公司')
  await phone.goBack()
  await expect(card).toContainText('文一西路')
  await phone.reload()
  await expect(card).toContainText('锦绣路')
})

test('the default address cannot be deleted until another one replaces it', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/mine/address')
  await phone.tap(/陈小满/)
  // This check also waits for the form to be shown. The next one expects nothing, so on its own it
  // would pass on a page that is still empty.
  await expect(phone.front.getByRole('switch')).toBeDisabled()
  await expect(phone.front.getByText('删除收货地址')).toHaveCount(0)
  await phone.goBack()
  await phone.tap(/公司/)
  await phone.sees('删除收货地址')
  // Making 公司 the default takes away its delete button and frees 陈小满 for the deletion below.
  await phone.front.getByRole('switch').tap()
  await expect(phone.front.getByText('删除收货地址')).toHaveCount(0)
  await phone.goBack()
  await phone.tap(/陈小满/)
  await phone.tap('删除收货地址')
  await phone.tap('删除')
  await phone.sees('删除地址成功')
  await phone.isOn('pages/mine/address')
  await expect(phone.front.getByRole('button', { name: /小满/ })).toHaveCount(1)
})

test('a keyboard user fills in forms and chooses days, and keeps the focus after a picture or a payment', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/userinfo')
  const { front, page } = phone
  const { keyboard } = page
  /** Moves the focus to an element with the Tab key and presses a key there. */
  const press = async (target: Locator, key = 'Enter') => {
    // Waiting first keeps the loop from using up its 50 Tab presses before the element exists. If
    // the focus is already there, no Tab is sent.
    await target.waitFor()
    const isThere = () => target.evaluate((element) => element === document.activeElement)
    for (let stops = 0; stops < 50 && !(await isThere()); stops++) await keyboard.press('Tab')
    await expect(target).toBeFocused({ timeout: 500 })
    await keyboard.press(key)
  }
  // The exact name matters in the calendar, where `5` would otherwise match 15 and 25 as well, and
  // Playwright rejects an action on several matches.
  const button = (name: string) => front.getByRole('button', { name, exact: true })

  const name = front.getByRole('button', { name: /^昵称/ })
  // The app reacts to keys only shortly after its first page is shown.
  await expect(async () => {
    await press(name)
    await expect(button('确认')).toBeVisible({ timeout: 500 })
  }).toPass()
  await front.getByPlaceholder('请输入新昵称').fill('一只栗子')
  await press(button('确认'))
  await phone.sees('昵称已被使用')
  // A rejected nickname leaves the dialog open with the focus on its button. Escape then returns
  // the focus to the entry that opened the dialog.
  await expect(button('确认')).toBeFocused()
  await keyboard.press('Escape')
  await expect(name).toBeFocused()

  const birthday = front.getByLabel('生日')
  await press(birthday)
  // An arrow key moves a picker column by one: up from 1995 gives 1994, and down from 06 gives 07.
  // The day is left alone, hence 1994-07-22.
  await press(button('1995年'), 'ArrowUp')
  await press(button('06月'), 'ArrowDown')
  await press(button('确认'))
  await expect(birthday).toHaveValue('1994-07-22')
  await expect(birthday).toBeFocused()

  await phone.follow('/pages/mine/address')
  await press(button('新增收货地址'))
  await phone.isOn('pages/mine/setAddress')
  await expect(page).toHaveTitle('新增收货地址')
  await expect(front.getByRole('main')).toBeFocused()
  await phone.fill({ 收货人: '林夏', 手机号码: '13800000003', '市(区/县)': '南京市鼓楼区' })
  await phone.fill({ 详细地址: '中山北路 105 号' })
  await press(front.getByLabel('所在地区'))
  await press(button('江苏'))
  await press(button('保存'))
  await phone.sees('收货地址添加成功')
  await expect(button('新增收货地址')).toBeFocused()

  await phone.follow('/pages/idols/bill/index?sid=801')
  const days = front.getByRole('button', { name: '~' })
  await press(days)
  await press(button('上个月'))
  await press(button('5'))
  await press(button('9'))
  await press(button('确认'))
  // The pattern fixes only the two chosen days and leaves the year and month open.
  await expect(days).toHaveText(/-05 ~ .*-09 $/)
  await expect(days).toBeFocused()

  await phone.follow('/pages/market/detail?idstr=musical-notes-5es')
  await press(button('查看大图'))
  await expect(page.getByRole('dialog', { name: '图片预览' })).toBeFocused()
  await keyboard.press('Escape')
  await expect(button('查看大图')).toBeFocused()

  // The pay button is disabled until the provider responds, and must still get the focus back.
  await press(button('立刻购买'))
  await press(button('立即支付'))
  await press(page.getByRole('dialog', { name: '支付宝' }).getByRole('button', { name: '取消' }))
  await expect(button('立即支付')).toBeFocused()

  // This button stays enabled until its panel opens.
  await phone.follow('/pages/idols/detail?id=1')
  await press(button('立刻购买'))
  await press(button('增加数量'))
  await keyboard.press('Escape')
  await expect(button('立刻购买')).toBeFocused()
})
