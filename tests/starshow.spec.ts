/*
 * Drives the star pages on a simulated phone: charts, grade cards, the album ranking and the
 * guessing game. Each test finds elements by their visible labels and checks the route, text or
 * control that results. The guessing tests share `guessBox` and `pick`, which work on whichever
 * page shows the box. In the test with coins, a second phone plays another user and `service`
 * moves the clock and reveals the result, so its steps must keep their order.
 */
import { expect, test, type Phone } from './phone'

test('the figures of a contestant open their charts, and from there the stations of the star', async ({
  phone,
}) => {
  await phone.open('/pages/star/starshow/index')
  await phone.tap('林夏')
  await phone.isOn('pages/star/starshow/detail')
  await phone.sees('NO.1')
  await phone.tap('关注度')
  await phone.sees('近六个月关注度均值：')

  // One of the following requests fails.
  await phone.interceptNext('**/activity/stars/monthly', (route) => route.abort())
  await phone.tap('查看关注度数据')
  await phone.isOn('pages/star/starshow/datas-fscore')
  // Reads `phone.front` anew at each call and returns a lazy locator, so it still finds the right
  // region after a tab switch.
  const chart = (title: string) => phone.front.getByRole('region', { name: title })
  await expect(chart('百度搜索').getByRole('button', { name: '重试' })).toBeVisible()
  await phone.front.getByRole('tab', { name: '微博阅读' }).tap()
  await expect(chart('微博阅读')).toContainText(/\d亿\s*近6个月平均/)
  await phone.front.getByRole('tab', { name: '百度搜索' }).tap()
  await phone.tap('重试')
  await expect(chart('百度搜索')).toContainText(/\d万\s*近6个月平均/)
  await phone.goBack()

  await phone.tap('购买力')
  await phone.tap('查看购买力数据')
  await phone.front.getByRole('tab', { name: '粉丝站排名' }).tap()
  await phone.tap('林夏粉丝联盟')
  await phone.sees('第三方后援站，无法跳转')
  await phone.tap('林夏应援站')
  await phone.isOn('pages/idols/station/order')
})

test('the grade of a star opens all stars of that grade, and a swipe shows the next grade', async ({
  phone,
}) => {
  // 宋青松 has the grade B+.
  await phone.open('/pages/star/starshow/detail?s=30')
  await phone.tap('综合评分')
  await phone.isOn('pages/star/starshow/stats')
  // Without `exact`, Playwright matches substrings and ignores case, so "B" would also find the
  // card "B+".
  const card = (letter: string) => phone.front.getByRole('region', { name: letter, exact: true })
  await expect(card('B').getByRole('button', { name: '宋青松' })).toBeInViewport()
  await phone.swipe([330, 400], [40, 400])
  await expect(card('C').getByRole('button', { name: '周屿' })).toBeInViewport()
})

test('an album shows its rank and share from the ranking that it was opened from', async ({
  phone,
}) => {
  await phone.open('/pages/star/album/index')
  // If the user taps several boards in a row, the last one is shown.
  const daily = phone.page.waitForResponse('**/activity/zhuanji')
  await phone.front.getByRole('tab', { name: '日榜' }).tap()
  await phone.front.getByRole('tab', { name: '周榜' }).tap()
  // The slower answer must not replace the board tapped last. Waiting for a response first gives
  // it the chance to do so before the text is checked.
  await daily
  await phone.sees('最近7天')
  await phone.front.getByRole('tab', { name: '年榜' }).tap()
  await expect(phone.front.getByText(/^\* /)).toHaveCount(0)
  await phone.front.getByRole('tab', { name: '周榜' }).tap()
  await phone.sees('最近7天')
  const third = phone.front.getByRole('button', { name: '第3名' })
  // Takes the first two numbers in the button's text as total and part. With 50 and 12.5, the
  // detail page must show 25%. Any other digit placed before them would shift the pair.
  const [total, part] = (await third.innerText()).match(/[\d.]+/g)!.map(Number) as [number, number]
  await third.tap()
  await phone.isOn('pages/star/album/detail')
  await phone.sees('专辑详情（周榜）')
  await phone.sees('第3名')
  await phone.sees(`中输占比${Math.round((part / total) * 100)}%`)

  // The rank and share are passed on only once. After a reload, the page returns to the board.
  await phone.reload()
  await phone.isOn('pages/star/album/index')
})

const guessBox = (phone: Phone) => phone.front.getByRole('region', { name: '竞猜' })

/**
 * Picks add up over several calls. In the guessing test, two stars are too few, and two more make
 * four, which exceeds the limit of three.
 */
async function pick(phone: Phone, ...stars: string[]) {
  await guessBox(phone).getByRole('button', { name: '选择明星' }).tap()
  for (const star of stars) await phone.tap(star)
  await phone.tap('确认')
}

test('a user pays coins to guess the winners of a show, and wins coins if the guess is right', async ({
  phone,
  service,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/starshow/index')
  await phone.tap('猜出道')
  await pick(phone, '林夏', '周屿')
  await phone.tap('提交猜测')
  await phone.sees('请选择明星')
  await pick(phone, '沈星禾', '江野')
  await phone.sees('只能选择3个明星')
  await phone.tap('提交猜测')
  await phone.tap('确定')
  await phone.sees('请设置猜测份数.')
  await phone.fill({ 份数: '2' })
  // Two shares cost 10 coins, which makes 5 coins a share.
  await phone.sees('总计：10Kiv币')
  await phone.tap('确定')
  await phone.sees('提交成功')
  await expect(guessBox(phone)).toContainText('累计8Kiv币')

  const friend = await phoneOf('13800000002')
  await friend.open('/pages/star/starshow/index')
  await friend.tap('猜出道')
  await pick(friend, '林夏', '周屿', '江野')
  await friend.tap('提交猜测')
  await friend.front.getByRole('button', { name: '增加份数' }).tap()
  await friend.sees('您当前的Kiv币不足，请充值')
  await friend.isOn('pages/other/kivbiPay')

  // This second guess is left open and never submitted. It is there to show that a dialog already
  // on screen closes when the show expires, 168 hours later.
  await pick(phone, '林夏', '周屿', '江野')
  await phone.tap('提交猜测')
  await expect(phone.front.getByRole('dialog')).toBeVisible()
  await service.operate('clock', '快进', { hours: 24 * 7 })
  const { id } = (await service.desk('guesses')).find(({ text }) => text.includes('总决赛出道位'))!
  await phone.sees('活动已过期')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  // The winners are named in another order than the user tapped them, so a guess counts as right
  // regardless of order.
  await service.operate('guesses', '揭晓', { id, stars: '沈星禾、林夏、周屿' })
  await expect(guessBox(phone).getByRole('button', { name: '竞猜已结束' })).toBeDisabled()
  await phone.tap('历史猜测')
  await expect(phone.front.getByRole('article').getByText('猜对了')).toBeVisible()
  // Leaving the app discards its state in memory, so the balance that follows can't be a leftover
  // of the running page.
  await phone.page.goto('about:blank')
  await phone.open('/pages/mine/index')
  await phone.sees('2,484')
})

test('the stars that a user picks for a show are kept for that show only', async ({ phone }) => {
  await phone.signIn()
  await phone.open()
  // Repeats the block until it passes: each round scrolls 600 pixels further and gives the box
  // half a second to appear.
  await expect(async () => {
    await phone.page.mouse.wheel(0, 600)
    await expect(guessBox(phone)).toBeVisible({ timeout: 500 })
  }).toPass()
  await pick(phone, '林夏', '周屿')
  await guessBox(phone).getByRole('button', { name: '完整榜单' }).tap()
  await phone.isOn('pages/star/starshow/index')
  await phone.front.getByRole('tab', { name: '夏日新声' }).tap()
  await pick(phone, '凌霄', '蝶舞')
  await expect(guessBox(phone)).toContainText('凌霄')
  await phone.goBack()
  await phone.isOn('pages/index/index')
  // The home page stays behind the show page in the history, so this also proves that its picks
  // survive a different choice made elsewhere.
  await expect(guessBox(phone)).toContainText('林夏周屿')
  await expect(guessBox(phone)).not.toContainText('凌霄')
})
