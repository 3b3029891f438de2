/*
 * Checks the daily tasks and the check-in calendar, including what happens when a day or month
 * ends while the page is open. The service's clock is moved forward instead of waiting. Popups
 * with rewards are closed before the next step, and the totals build on earlier check-ins, so the
 * steps can't be reordered. Some answers are held back to see how the page copes with late ones.
 */
import { expect, test } from './phone'

const HOUR = 3_600_000

test('a fan checks in, does a task, and claims the coins for both', async ({ phone, service }) => {
  await phone.signIn()
  await phone.open('/pages/star/fans/task')
  const task = (name: string) => phone.front.getByRole('listitem').filter({ hasText: name })
  const close = () => phone.front.getByRole('button', { name: '关闭' }).tap()

  await task('打开每日任务').getByText('领取').tap()
  await phone.sees('+1点Kiv币')
  await close()
  await expect(task('打开每日任务')).toContainText('完成')

  await phone.tap('去签到')
  await phone.sees('当前累计签到128天')
  await phone.tap('立即签到')
  await phone.sees('+5点Kiv币')
  await close()
  await phone.sees('已经连续签到7天')
  await expect(phone.front.getByText('去签到')).toHaveCount(0)

  const video = phone.page.getByRole('dialog', { name: '夏日汽水节' })
  await task('观看视频').getByText('去完成').tap()
  // Breaking off the video earns nothing, but the task can be started again.
  await video.getByText('取消').tap()
  await phone.sees('播放中途退出，未完成该次任务')
  await task('观看视频').getByText('去完成').tap()
  await video.getByText('完成').tap()
  await task('观看视频').getByText('领取').tap()
  await phone.sees('+2点Kiv币')
  await close()

  // At midnight, the open page gets new tasks.
  await service.operate('clock', '快进', { hours: 24 })
  let answer = () => {}
  // The promise runs its callback at once, so `answer` is the real resolver before anything calls
  // it. Until then the route keeps the claim from reaching the service.
  const isLate = new Promise<void>((come) => (answer = come))
  await phone.page.route('**/daily/awards', (call) => isLate.then(() => call.continue()))
  await task('打开每日任务').getByText('领取').tap()
  await phone.front.getByRole('button', { name: '林夏', exact: true }).tap()
  answer()
  // A late reward must not cover a popup that was opened since.
  await expect(task('打开每日任务').getByText('完成', { exact: true })).toHaveCount(1)
  await expect(phone.front.getByRole('dialog')).toHaveAccessibleName('切换明星')
  await phone.goBack()
  // The check-in before midnight has raised the total from 128 to 129.
  await phone.tap('去签到')
  await phone.sees('当前累计签到129天')

  await phone.open('/pages/mine/index')
  await phone.sees('2,495')
})

test('a button does not move when the picture above it arrives late', async ({ phone }) => {
  await phone.signIn()
  const bring = await phone.holdAnswer('**/Signed.png')
  await phone.open('/pages/star/fans/task')
  await phone.tap('去签到')
  const button = phone.front.getByText('立即签到')
  const before = await button.boundingBox()
  bring()
  const picture = phone.front.getByRole('dialog').locator('img')
  // Without waiting for the picture, the second measurement could come before it had a chance to
  // move the button.
  await expect(picture).toHaveJSProperty('complete', true)
  expect(await button.boundingBox()).toEqual(before)
})

test('a calendar that is open when a month begins shows the new month', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/fans/task')
  await phone.tap('去签到')
  // Every month has a 15th, so this day shows that a calendar is drawn, whichever month it is.
  const middle = phone.front.getByRole('dialog').getByText('15', { exact: true })
  await expect(middle).toBeVisible()
  // Starts to wait before the clock moves, or the response could be missed.
  const loads = phone.page.waitForResponse('**/daily/sgstats')
  // No month is longer than 31 days, so this ends in a later month from any starting day.
  await service.operate('clock', '快进', { hours: 31 * 24 })
  await loads
  await expect(middle).toBeVisible()
  // The check-ins since then were missed.
  await phone.sees('已经连续签到0天')
})

test.describe('in another time zone', () => {
  test.use({ timezoneId: 'America/Los_Angeles' })

  test('a fan can check in every evening, when it is already the next day in China', async ({
    phone,
    service,
  }) => {
    // The hour of the day in China, with its fraction. At 14:30 it is 14.5, and moving on by 36 -
    // 14.5 = 21.5 hours leads to noon of the next day there, which is still the evening before in
    // Los Angeles.
    const hour = ((Date.now() + 8 * HOUR) / HOUR) % 24
    await service.operate('clock', '快进', { hours: 36 - hour })
    await phone.signIn()
    await phone.open('/pages/star/fans/task')
    for (const days of [128, 129]) {
      await phone.tap('去签到')
      await phone.sees(`当前累计签到${days}天`)
      await phone.tap('立即签到')
      await phone.sees('+5点Kiv币')
      await phone.front.getByRole('button', { name: '关闭' }).tap()
      await expect(phone.front.getByText('去签到')).toHaveCount(0)
      // The page isn't opened again, so the button for the next day's check-in has to come back by
      // itself.
      await service.operate('clock', '快进', { hours: 24 })
    }
  })
})
