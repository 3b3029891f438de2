import sharp from 'sharp'
import { expect, test, type Phone } from './phone'

const HOUR = 3_600_000
const two = (value: number) => String(value).padStart(2, '0')

/** Returns a picture file of this size. */
const picture = async (width: number, height: number) => ({
  name: 'splash.png',
  mimeType: 'image/png',
  buffer: await sharp({ create: { width, height, channels: 3, background: '#ffd300' } })
    .png()
    .toBuffer(),
})

/** Selects the day that is `ahead` days from today in the splash calendar, and returns its date. */
async function chooseDay(phone: Phone, ahead: number) {
  const day = new Date(Date.now() + 8 * HOUR + ahead * 24 * HOUR)
  const [month, date] = [day.getUTCMonth() + 1, day.getUTCDate()]
  await phone.front.getByRole('tab', { name: `${month}月`, exact: true }).tap()
  await phone.front.getByRole('button', { name: `${month}月${date}日` }).tap()
  return `${day.getUTCFullYear()}-${two(month)}-${two(date)}`
}

test('a station can apply for a splash day from three days ahead, and the title names the purpose', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000004')
  await phone.open('/pages/idols/coopen')
  await phone.tap('立刻申请')
  await phone.sees('请选择日期')
  await chooseDay(phone, 2)
  await phone.tap('立刻申请')
  await phone.sees('选择的日期只能是3天之后')
  const day = await chooseDay(phone, 3)
  await phone.sees('每日仅开放1个开屏申请')
  await phone.tap('立刻申请')
  await phone.isOn('pages/idols/apply_open')
  await expect(phone.front.getByLabel('开屏日期')).toHaveValue(day)
  await expect(phone.front.getByLabel('截止日期')).toHaveValue(/15:30$/)
  await phone.pickCroppedPicture('活动宣传图')
  await phone.front.getByRole('checkbox').tap()
  await phone.fill({ 标题: '小行星上大屏' })
  await phone.tap('发布')
  await expect(phone.front.getByLabel('标题')).toHaveValue('小行星上大屏[开屏]')
  await phone.tap('发布')
  // A station can see its own project during the review.
  await phone.isOn('pages/idols/detail')
  await phone.sees('小行星上大屏[开屏]')
  await phone.sees('审核中')
  await expect(phone.front.getByRole('button', { name: '支持', exact: true })).toBeDisabled()
  expect((await service.desk('projects'))[0]!.text).toContain('审核')
})

test('a project with more than 3000 supporters wins the day, and the app starts with its pictures', async ({
  phone: station,
  service,
  phoneOf,
}) => {
  test.slow()
  const projects = await service.desk('projects')
  const { id } = projects.find(({ text }) => text.includes('林夏生日开屏'))!
  const detail = `/pages/idols/detail?id=${id}`
  const tick = (phone: Phone) => phone.front.locator('.who svg')
  const support = async (phone: Phone) => {
    await phone.open(detail)
    await phone.tap('支持')
    await phone.front.getByRole('dialog').locator('.van-stepper__plus').tap()
    await phone.tap('结算')
    await phone.isOn('pages/mine/payment/idols_coopen')
    await phone.payCheckout('¥0.20')
    await phone.sees('支持凭证')
  }
  const fan = await phoneOf('13800000001')
  await support(fan)
  await expect(fan.front.getByText('3000人', { exact: true })).toBeVisible()
  await expect(tick(fan)).toHaveCount(0)
  const friend = await phoneOf('13800000002')
  await support(friend)
  await expect(tick(friend)).toHaveCount(1)
  await friend.tap('支持者名单')
  await friend.sees('小满')
  await friend.sees('一只栗子')

  await fan.tap('支持凭证')
  await fan.sees('应援编号')
  await fan.sees('分享凭证链接')
  const link = new URL(fan.page.url()).hash.slice(1)
  await friend.open(link)
  await friend.sees('小满')
  await expect(friend.front.getByText('分享凭证链接')).toHaveCount(0)

  await station.signIn('13800000003')
  await station.open('/pages/idols/coopen')
  await station.sees('开屏申请规则')
  const handIn = station.front.getByRole('button', { name: /^上传.*开屏图$/ })
  await expect(handIn).toHaveCount(0)
  // Moves the clock to the evening before the splash day, at any time of day.
  const hour = new Date(Date.now() + 8 * HOUR).getUTCHours()
  await service.operate('clock', '快进', { hours: 8 * 24 + 20 - hour })
  await station.reload()
  await handIn.tap()
  await station.isOn('pages/idols/coopen_up')
  await station.pickFiles('上传384*565开屏图', await picture(720, 1080))
  await station.sees('短图的大小为768*1130')
  await station.pickFiles('上传384*565开屏图', await picture(384, 565))
  await station.tap('上传长图')
  await station.pickFiles('上传540*960开屏图', await picture(540, 960))
  await station.tap('提交')
  await station.sees('开屏图提交成功')
  await station.isOn('pages/idols/coopen')

  await service.operate('clock', '快进', { hours: 8 })
  const shown = friend.page.waitForResponse(/upfile.*coopen/)
  await friend.page.goto('about:blank')
  await friend.open('/pages/start')
  await shown
})

test.describe('in another time zone', () => {
  test.use({ timezoneId: 'America/Los_Angeles' })

  test('the calendar, the project and its form show the deadline of a splash day in local time', async ({
    phone,
    service,
  }) => {
    const { id } = (await service.desk('projects')).find(({ text }) =>
      text.includes('林夏生日开屏'),
    )!
    await phone.signIn('13800000003')
    await phone.open('/pages/idols/coopen')
    const day = await chooseDay(phone, 9)
    const deadline = new Date(Date.parse(`${day}T15:30+08:00`) - 24 * HOUR)
      .toLocaleString('sv-SE', { timeZone: 'America/Los_Angeles' })
      .slice(0, 16)
    await phone.sees(`截止${deadline}`)
    await phone.follow(`/pages/idols/detail?id=${id}`)
    await phone.isOn('pages/idols/detail')
    await phone.sees(`截止${deadline}`)
    await phone.follow(`/pages/idols/apply_open?id=${id}`)
    await expect(phone.front.getByLabel('截止日期')).toHaveValue(deadline)
    await expect(phone.front.getByLabel('开屏日期')).toHaveValue(day)
  })
})
