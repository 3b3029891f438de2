import { expect, test, type Phone } from './phone'

const FAN = '13800000001'
const SELLER = '13800000002'

const sheet = (phone: Phone) => phone.front.getByRole('dialog')
const cards = (phone: Phone) => phone.front.getByRole('button', { name: /¥/ })

async function find(phone: Phone, title: string) {
  await phone.open(`/pages/market/list?s=${encodeURIComponent(title)}`)
  await cards(phone).filter({ hasText: title }).tap()
  await phone.isOn('pages/market/detail')
}

test('goods are found by category, and by words and budget', async ({ phone }) => {
  await phone.open()
  await phone.page.getByRole('navigation').getByText('集市').tap()
  await phone.front.getByRole('tab', { name: '小卡' }).tap()
  await expect(cards(phone)).toHaveCount(4)
  await expect(cards(phone).filter({ hasText: '透明卡册' })).toBeVisible()

  await phone.front.getByLabel('搜索二手物品').tap()
  await phone.isOn('pages/market/list')
  await phone.front.getByRole('button', { name: '预算' }).tap()
  await phone.front.getByPlaceholder('最小金额').fill('20')
  await phone.front.getByPlaceholder('最大金额').fill('50')
  await phone.front.getByText('确定').locator('visible=true').tap()
  await expect(cards(phone).filter({ hasText: '应援棒' })).toBeVisible()
  const prices = () => cards(phone).getByText(/^¥\d+/).allTextContents()
  const all = (await prices()).map((price) => Number(price.slice(1)))
  expect(all.length).toBeGreaterThan(5)
  expect(all.filter((price) => price < 20 || price > 50)).toEqual([])

  // What was chosen without a search changes nothing.
  await phone.front.getByRole('button', { name: '类型' }).tap()
  await phone.front.getByRole('button', { name: '手幅' }).tap()
  await phone.front.getByRole('button', { name: '类型' }).tap()
  const search = phone.front.getByPlaceholder('搜索二手物品名称')
  await search.fill('熊猫')
  await search.press('Enter')
  await phone.sees('暂无数据')
  await search.fill('毛巾')
  await search.press('Enter')
  await expect(cards(phone)).toHaveText([/演唱会纪念毛巾/])
})

test('a question is answered by the seller, and by nobody else', async ({ phone, meet }) => {
  await phone.signIn(FAN)
  await find(phone, '纪念毛巾')
  await phone.front.getByLabel('留言').fill('洗过以后会掉色吗？')
  await phone.front.getByRole('button', { name: '留言' }).tap()
  await phone.sees('留言提交成功')
  await expect(phone.front.getByLabel('留言')).toHaveValue('')
  const question = (person: Phone) => person.front.getByRole('button', { name: /会掉色吗/ })

  const other = await meet('13800000006')
  await find(other, '纪念毛巾')
  await question(other).tap()
  await other.page.waitForTimeout(300)
  await expect(sheet(other)).toHaveCount(0)

  const seller = await meet(SELLER)
  await find(seller, '纪念毛巾')
  await question(seller).tap()
  await seller.front.getByPlaceholder('回复：小满').fill('不会，放心')
  await seller.tap('发送')
  await seller.sees(/回复小满：不会，放心/)

  await phone.page.reload()
  await expect(question(phone).locator('..')).toContainText(/卖家.*回复小满：不会，放心/)
})
