import { expect, test } from './phone'

test('a fan joins the ranking of supporters, updates her amount, and leaves the ranking again', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/fans/rank?starid=1')
  await phone.front.getByRole('tab', { name: '应援' }).tap()
  const row = (place: string) => phone.front.getByRole('button', { name: `${place} 小满` })
  await phone.tap('加入应援统计')
  await phone.tap('开启')
  await phone.sees('开启统计')
  // The user's row is in the ranking and again below it.
  await expect(row('第1名')).toHaveText([/306.8/, /306.8/])

  await row('第1名').last().tap()
  await phone.tap('确定')
  await phone.sees('同步成功')
  await phone.settles()
  await row('第1名').last().tap()
  await phone.sees('今日你已同步过')

  await phone.front.getByRole('button', { name: '应援排行榜说明' }).tap()
  await phone.tap('该排名需要用户手动开启')
  await phone.tap('关闭')
  await phone.sees('关闭同意')
  await expect(row('第1名')).toHaveCount(0)
})

test('the home tab opens the ranking of the user’s own star, where a fan without points has no rank', async ({
  phone,
  phoneOf,
}) => {
  await phone.open()
  await phone.tap('粉丝榜')
  await phone.sees('您未加入爱豆圈子')

  const fan = await phoneOf('13800000002')
  // Until the user's data has arrived, the app doesn't know whether she has joined a star.
  const answer = await fan.holdAnswer('**/user/basicv2')
  await fan.open('/pages/star/index')
  await fan.front.getByRole('tab', { name: '明星', exact: true }).tap()
  await expect(fan.front.getByRole('status', { name: '加载中' }).last()).toBeVisible()
  answer()
  await expect(fan.front.getByRole('tab', { name: '周屿' })).toBeVisible()
  await fan.open()
  await fan.tap('粉丝榜')
  await fan.sees('粉丝排行榜@周屿')
  await fan.front.getByRole('tab', { name: '裁决' }).tap()
  await fan.sees('暂无')
})

test('the ranking of a fan who signs in waits for her star, and offers a retry after a failure', async ({
  phone,
}) => {
  await phone.open('/pages/star/fans/rank')
  await phone.sees('您未加入爱豆圈子')
  const restore = await phone.loseService('**/user/basicv2')
  await phone.follow('/pages/signin/login')
  await phone.typeSignIn('13800000002')
  await phone.tap('点击重试')
  await phone.isOn('pages/star/fans/rank')
  await phone.tap('重试')
  await phone.settles()
  await expect(phone.front.getByText('您未加入爱豆圈子')).toHaveCount(0)
  restore()
  await phone.tap('重试')
  await phone.sees('粉丝排行榜@周屿')
})

test('a check-in adds points to the score of a fan for her star', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/star/fans/score?id=10086201&index=0')
  const latest = phone.front.getByRole('article').first()
  await expect(latest).toContainText('456分')

  await phone.open('/pages/star/fans/task')
  await phone.tap('去签到')
  await phone.tap('立即签到')
  await phone.sees('+5点Kiv币')
  await phone.open('/pages/star/fans/score?id=10086201&index=0')
  await expect(latest).toContainText('+2')
  await expect(latest).toContainText('458分')
})

test('each open fan page keeps its own fan and pictures', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/star/fans/home?id=10086203')
  await phone.sees('第1名')
  await phone.tap('+关注')
  await phone.sees('已关注')

  const first = phone.front.getByRole('article').first()
  const remark = await first.innerText()
  await first.tap()
  await phone.isOn('pages/star/detail')
  // A comment links to its author.
  await phone.front
    .locator(':not([inert]) > .frame .acts button')
    .filter({ hasText: /^\d+$/ })
    .last()
    .tap()
  await phone.front.getByRole('dialog').getByRole('button', { name: '的主页' }).first().tap()
  await phone.isOn('pages/star/fans/home')
  await expect(phone.front.getByRole('heading', { name: '林夏应援站' })).toHaveCount(0)

  await phone.goBack()
  await phone.isOn('pages/star/detail')
  // The comments are still open over the picture.
  await phone.goBack()
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  await phone.goBack()
  await phone.isOn('pages/star/fans/home')
  await expect(phone.front.getByRole('heading', { name: '林夏应援站' })).toBeVisible()
  expect(await first.innerText()).toBe(remark)

  // Her own page counts one more followed user, and has no button to follow herself.
  await phone.open('/pages/star/fans/home?id=10086201')
  await phone.sees(/3\s*关注/)
  await expect(phone.front.getByRole('button', { name: '关注' })).toHaveCount(0)
})

test('the page of a fan who leaves the selected star switches to her other star', async ({
  phone,
  phoneOf,
}) => {
  await phone.open('/pages/star/fans/home?id=10086201')
  await phone.tap('沈星禾')
  const fan = await phoneOf('13800000001')
  await fan.open('/pages/star/join')
  await fan.front.getByRole('button', { name: '去掉沈星禾' }).tap()
  await fan.tap('选择完毕')
  await fan.sees('提交成功')
  await phone.tap(/真爱值/)
  await phone.isOn('pages/star/fans/score')
  await phone.goBack()
  await phone.isOn('pages/star/fans/home')
  const stars = phone.front.getByRole('region', { name: '明星' })
  await expect(stars.getByRole('button', { name: '沈星禾' })).toHaveCount(0)
  await expect(stars.getByRole('button', { name: '林夏' })).toHaveAttribute('aria-pressed', 'true')
})
