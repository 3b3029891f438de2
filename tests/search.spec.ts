import { expect, test } from './phone'

test('one search finds things of every kind, and each heading leads to all of them', async ({
  phone,
}) => {
  await phone.open()
  const field = phone.front.getByRole('searchbox')
  await field.fill('灯箱')
  await field.press('Enter')
  await phone.isOn('pages/index/list')
  await phone.tap('应援资源')
  await phone.isOn('pages/resource/list')
  await expect(phone.front.getByRole('searchbox')).toHaveValue('灯箱')
  await phone.sees('人民广场站 12 封灯箱')
  await phone.page.goBack()
  await phone.isOn('pages/index/list')

  await field.fill('a&b')
  await field.press('Enter')
  await phone.sees('搜索无结果')
  const come = await phone.loseService()
  await field.fill('应援棒')
  await field.press('Enter')
  await phone.front.getByText('重试').tap()
  await come()
  await phone.front.getByText('重试').tap()
  await phone.sees('经费项目')
})

test('a comment on the news stands first, and its link opens the post', async ({ phone, meet }) => {
  await phone.open('/pages/index/article')
  await phone.tap('订单去哪儿了？三步找回')
  await phone.sees('评论 25')
  await phone.tap('写留言')
  await phone.sees('请先登录账号!!!')

  const friend = await meet('13800000002')
  await friend.open('/pages/index/detail?id=101')
  await friend.tap('写留言')
  await friend.front.getByPlaceholder('留言').fill('找到了，谢谢')
  await friend.tap('提交')
  await friend.sees('评论发布成功.')
  await friend.sees('评论 26')
  const first = friend.front.locator('.comment').first()
  await expect(first).toContainText('找到了，谢谢')
  const heart = first.getByRole('button', { name: /赞/ })
  await heart.tap()
  await expect(heart).toHaveText('1')
  await heart.tap()
  await expect(heart).toHaveText('0')
})

test('the number of an order tells who has bought it', async ({ phone, meet }) => {
  const buyer = await meet('13800000001')
  await buyer.open('/pages/idols/order?id=500002&issegs=0')
  const number = /\d{15,}/.exec(await buyer.front.getByText('订单：').innerText())![0]

  await phone.open('/pages/index/order')
  const field = phone.front.getByPlaceholder('输入微信/支付宝订单号')
  await field.fill(number)
  await phone.tap('查询')
  await phone.sees('手机')
  await expect(phone.front.getByRole('definition').first()).toHaveText('小满')
  await field.fill(number.slice(1))
  await phone.tap('查询')
  await phone.sees('没有找到该订单，请核对订单号')
  await expect(phone.front.getByRole('definition').first()).toHaveText('小满')
})
