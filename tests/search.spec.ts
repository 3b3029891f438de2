import { expect, test, type Phone } from './phone'

test('a search finds results of every kind, and each heading opens the full list', async ({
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
  await phone.goBack()
  await phone.isOn('pages/index/list')

  // The results show the prices that buyers pay.
  for (const [name, price] of [
    ['官方应援灯', '¥129起'],
    ['发光灯牌', '¥168/件'],
    ['林夏生日限定玩偶', '¥1'],
  ] as const) {
    await field.fill(name)
    await field.press('Enter')
    await expect(phone.front.getByRole('button', { name })).toHaveText(name + price)
  }

  await field.fill('a&b')
  await field.press('Enter')
  await phone.sees('搜索无结果')
  const come = await phone.loseService()
  await field.fill('应援棒')
  await field.press('Enter')
  await phone.sees('网络不太稳定')
  come()
  await phone.tap('重试')
  await phone.sees('经费项目')
})

test('a new comment on an article is shown first, and likes are shown at once', async ({
  phone,
  phoneOf,
}) => {
  await phone.open('/pages/index/article')
  await phone.tap('订单去哪儿了？三步找回')
  await phone.sees('评论 25')
  await phone.tap('写留言')
  await phone.sees('请先登录账号!!!')

  const friend = await phoneOf('13800000002')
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
  // Each heart waits for its own response.
  await friend.settles()
  await heart.tap()
  await expect(heart).toHaveText('0')
  await friend.settles()

  // Likes show at once, and the next one doesn't wait for the response.
  const answer = await friend.holdAnswer('**/news/comment/dolike')
  const unliked = friend.front.getByRole('button', { name: /赞/, pressed: false })
  const before = await unliked.count()
  const [one, other] = await unliked.elementHandles()
  await one!.tap()
  await other!.tap()
  await expect(unliked).toHaveCount(before - 2)
  answer()
  await friend.settles()
  await expect(unliked).toHaveCount(before - 2)
  const restore = await friend.loseService('**/news/comment/dolike')
  await one!.tap()
  await friend.sees('网络抖动了一下,请重试哟...')
  await expect(unliked).toHaveCount(before - 2)
  restore()

  // Comments that others write in the meantime are counted, too.
  await phone.open('/pages/index/detail?id=102')
  await phone.sees('评论 0')
  await friend.open('/pages/index/detail?id=102')
  await friend.tap('写留言')
  await friend.front.getByPlaceholder('留言').fill('放心多了')
  await friend.tap('提交')
  await friend.sees('评论发布成功.')
  await phone.returnToApp()
  await phone.sees('放心多了')
  await phone.sees('评论 1')
})

test('an order number shows which account has placed the order', async ({ phone, phoneOf }) => {
  const numberOn = async (page: Phone) => {
    const line = page.front.getByText(/订单：\s*\d{15,}/)
    return /\d{15,}/.exec((await line.textContent())!)![0]
  }
  const buyer = await phoneOf('13800000001')
  await buyer.open('/pages/idols/order?id=500002&issegs=0')
  const known = await numberOn(buyer)

  // A new user signs in with Weibo and buys coins.
  await phone.open('/pages/mine/index')
  await phone.tap('立刻登录')
  await phone.front.getByRole('checkbox').tap()
  await phone.front.getByRole('button', { name: '微博' }).tap()
  await phone.page.getByRole('dialog', { name: '微博登录' }).getByText('完成').tap()
  await phone.isOn('pages/mine/index')
  await phone.open('/pages/other/kivbiPay')
  await phone.tap('¥10')
  await phone.tap('立刻充值')
  await phone.tap('立即支付')
  await phone.pay('完成')
  await phone.isOn('pages/mine/order')
  const number = await numberOn(phone)

  await phone.page.evaluate(() => localStorage.clear())
  await phone.open('/pages/index/order')
  await phone.reload()
  const told = phone.front.locator('dl')
  const field = phone.front.getByPlaceholder('输入微信/支付宝订单号')
  const find = async (ordersn: string) => {
    await field.fill(ordersn)
    await phone.tap('查询')
  }
  let lookups = 0
  phone.page.on('request', (call) => (lookups += Number(call.url().endsWith('/user/order/user'))))
  await field.pressSequentially(number)
  await field.press('Enter')
  await expect(told).toContainText('类型：微博')
  await expect(told).toContainText('购买商品：Kiv币充值')
  expect(lookups).toBe(1)
  await find(known)
  await expect(told).toContainText('购买人：小满类型：手机')
  await find(number.slice(1))
  await phone.sees('没有找到该订单，请核对订单号')
  await expect(told).toContainText('小满')
})
