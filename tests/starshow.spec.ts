import { expect, test } from './phone'

test('the figures of a contestant lead to the charts behind them, and to the stations of the star', async ({
  phone,
}) => {
  await phone.open('/pages/star/starshow/index')
  await phone.tap('林夏')
  await phone.isOn('pages/star/starshow/detail')
  await phone.sees('NO.1')
  await phone.tap('关注度')
  await phone.sees('近六个月关注度均值：')

  // One of the requests that follow gets no answer.
  await phone.page.route('**/activity/stars/monthly', (route) => route.abort(), { times: 1 })
  await phone.tap('查看关注度数据')
  await phone.isOn('pages/star/starshow/datas-fscore')
  const chart = (title: string) => phone.front.getByRole('region', { name: title })
  await expect(chart('百度搜索').getByRole('button', { name: '重试' })).toBeVisible()
  await phone.front.getByRole('tab', { name: '微博阅读' }).tap()
  await expect(chart('微博阅读')).toContainText(/\d亿\s*近6个月平均/)
  await phone.front.getByRole('tab', { name: '百度搜索' }).tap()
  await phone.tap('重试')
  await expect(chart('百度搜索')).toContainText(/\d万\s*近6个月平均/)
  await phone.page.goBack()

  await phone.tap('购买力')
  await phone.tap('查看购买力数据')
  await phone.front.getByRole('tab', { name: '粉丝站排名' }).tap()
  await phone.tap('林夏全国后援会')
  await phone.sees('第三方后援站，无法跳转')
  await phone.tap('林夏应援站')
  await phone.isOn('pages/idols/station/order')
})

test('the grade of a star opens the stars of this grade, and a swipe those of the next', async ({
  phone,
}) => {
  // 宋青松 has a B+.
  await phone.open('/pages/star/starshow/detail?s=30')
  await phone.tap('综合评分')
  await phone.isOn('pages/star/starshow/stats')
  const card = (letter: string) => phone.front.getByRole('region', { name: letter, exact: true })
  await expect(card('B').getByRole('button', { name: '宋青松' })).toBeInViewport()
  await phone.swipe([330, 400], [40, 400])
  await expect(card('C').getByRole('button', { name: '周屿' })).toBeInViewport()
})

test('an album keeps the place and the share of the board that it was opened from', async ({
  phone,
}) => {
  await phone.open('/pages/star/album/index')
  // Whoever taps on at once finds the board tapped last.
  const daily = phone.page.waitForResponse('**/activity/zhuanji')
  await phone.front.getByRole('tab', { name: '日榜' }).tap()
  await phone.front.getByRole('tab', { name: '周榜' }).tap()
  await daily
  await phone.sees('最近7天')
  const third = phone.front.getByRole('button', { name: '第3名' })
  const [total, part] = (await third.innerText()).match(/\d+/g)!.map(Number) as [number, number]
  await third.tap()
  await phone.isOn('pages/star/album/detail')
  await phone.sees('专辑详情（周榜）')
  await phone.sees('第3名')
  await phone.sees(`中输占比${Math.round((part / total) * 100)}%`)

  // The board's word counts once: a reload has none.
  await phone.page.reload()
  await phone.isOn('pages/star/album/index')
})
