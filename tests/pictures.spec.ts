import sharp from 'sharp'
import type { Route } from '@playwright/test'
import { expect, test, type Phone } from './phone'

const cards = (phone: Phone) =>
  phone.front.getByRole('article').filter({ has: phone.page.locator('.picture') })
const remark = (phone: Phone) => phone.front.locator('.van-swipe-item .about')

/** Swipes to the next picture. */
async function swipe(phone: Phone) {
  const track = phone.front.locator('.van-swipe__track')
  const before = await track.getAttribute('style')
  await track.evaluate((element) => {
    const at = (clientX: number) => {
      const touch = new Touch({ identifier: 1, target: element, clientX, clientY: 300 })
      return { touches: [touch], changedTouches: [touch], bubbles: true, cancelable: true }
    }
    element.dispatchEvent(new TouchEvent('touchstart', at(300)))
    element.dispatchEvent(new TouchEvent('touchmove', at(200)))
    element.dispatchEvent(new TouchEvent('touchmove', at(60)))
    element.dispatchEvent(new TouchEvent('touchend', { ...at(60), touches: [] }))
  })
  await expect(track).not.toHaveAttribute('style', before!)
}

test('a user swipes through pictures in the order of the feed, and the feed keeps the loaded ones', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/index')
  const feeds = phone.front.locator('.van-swipe-item')
  // Switching to another star closes the open sorting menu.
  await feeds.first().getByText('最新').tap()
  await phone.tap('林夏')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  const feed = feeds.nth(1)
  await feed.getByText('最新').tap()
  await phone.tap('最热')
  await expect(feed.getByText('最热')).toBeVisible()
  const pictures = feed.locator('.picture')
  await expect(pictures).toHaveCount(20)
  await pictures.last().tap()
  await phone.isOn('pages/star/detail')
  for (let count = 0; count < 5; count++) await swipe(phone)
  await phone.goBack()
  await phone.isOn('pages/star/index')
  await expect(pictures).toHaveCount(40)
})

test('fans discuss a picture, and new comments appear at once', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/star/detail?id=6001&starid=1')
  await phone.front.locator('.acts button').filter({ hasText: '9' }).tap()
  const sheet = phone.front.getByRole('dialog')
  await sheet.getByPlaceholder('写评论...').fill('路过')
  await phone.tapAt(180, 60)
  await expect(sheet).toHaveCount(0)
  await phone.front.locator('.acts button').filter({ hasText: '9' }).tap()
  const field = sheet.getByPlaceholder('写评论...')
  await expect(field).toHaveValue('路过')
  // The user types on while a slow request is being sent.
  const arrive = await phone.holdAnswer('**/comments/docomment')
  await phone.tap('发送')
  await field.pressSequentially('明天')
  arrive()
  await expect(field).toHaveValue('明天')
  const said = sheet.getByRole('article').filter({ hasText: '路过' })
  await expect(said).toBeVisible()
  await expect(said).not.toContainText('回复')

  // The reopened sheet has reloaded its comments, and still knows which one the draft answers.
  await said.getByText('路过').tap()
  await sheet.getByPlaceholder('回复“小满”').fill('又路过')
  await phone.tapAt(180, 60)
  await expect(sheet).toHaveCount(0)
  await phone.front.locator('.acts button').filter({ hasText: '10' }).tap()
  await expect(sheet.getByText('回复“小满”')).toBeVisible()
  await phone.tap('发送')
  await expect(said).toContainText('又路过')
  await sheet.getByText('共5条回复').tap()
  await phone.isOn('pages/star/detail-comment')
  await phone.tap(/羡慕/)
  await phone.tap('评论')
  await expect(phone.front.getByPlaceholder(/回复“/)).toBeFocused()
  await phone.front.getByPlaceholder(/回复“/).fill('下次一起')
  await phone.tap('发送')
  const own = phone.front.getByRole('article').filter({ hasText: '下次一起' })
  await expect(own).toContainText('回复')
  await expect(own).toBeInViewport()
  await expect(phone.front.getByRole('textbox')).not.toBeFocused()
  await own.getByText('下次一起').tap()
  await phone.tap('删除')
  await phone.tap('确定')
  await phone.sees('删除成功')
  await expect(own).toHaveCount(0)
})

test('a user pays one coin for an original picture, and can download it again for free', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/detail?id=6002&starid=1')
  // Over plain http, browsers don't have this storage.
  await phone.page.evaluate('delete window.caches')
  const icon = phone.front.getByRole('button', { name: '下载原图' })
  await icon.tap()
  await phone.sees('1点Kiv币')
  const saved = phone.page.waitForEvent('download')
  await phone.tap('下载')
  await phone.sees('下载成功')
  expect((await saved).suggestedFilename()).toMatch(/\.jpeg$/)
  const again = phone.page.waitForEvent('download')
  await icon.tap()
  await again
  await phone.open('/pages/mine/coin')
  await phone.sees('2,485')

  const friend = await phoneOf('13800000002')
  await friend.open('/pages/star/detail?id=6002&starid=1')
  await friend.front.getByRole('button', { name: '下载原图' }).tap()
  await friend.tap('下载')
  await friend.sees('您当前的Kiv币不足，请充值')
})

test('a hidden picture disappears for one user, a deleted one for everybody', async ({
  phone,
  service,
  phoneOf,
}) => {
  // This user has posted none of these pictures.
  await phone.signIn('13800000004')
  await phone.open('/pages/star/list?s=花墙')
  await expect(cards(phone).first()).toBeVisible()
  const count = await cards(phone).count()
  await cards(phone).first().getByRole('button').tap()
  await phone.isOn('pages/star/detail')
  const menu = async (item: string) => {
    await phone.front.getByRole('button', { name: '更多' }).tap()
    await phone.tap(item)
  }
  await menu('屏蔽图片')
  await phone.tap('确定')
  await phone.sees('图片屏蔽成功')
  await menu('举报图片')
  await phone.front.getByPlaceholder('请输入删除理由').fill('盗图')
  await phone.tap('确定')
  await phone.sees('举报成功')
  await phone.goBack()
  await expect(cards(phone)).toHaveCount(count - 1)

  const [report] = await service.desk('suggestions')
  expect(report!.text).toContain('盗图')
  await service.operate('suggestions', '通过', { id: report!.id })
  const friend = await phoneOf('13800000002')
  await friend.open('/pages/star/list?s=花墙')
  await expect(cards(friend)).toHaveCount(count - 1)

  // A picture that was opened by its link has no other pictures after it.
  await phone.open('/pages/star/detail?id=6002&starid=1')
  await menu('屏蔽图片')
  await phone.tap('确定')
  await phone.sees('没有更多图片了')
})

test('a feed can show only the pictures of followed fans', async ({ phone }) => {
  const sort = () => phone.front.locator('.van-swipe-item').first().getByText('最新').tap()
  await phone.signIn('13800000002')
  await phone.open('/pages/star/index')
  await sort()
  await phone.tap('关注')
  await phone.sees('暂无数据')

  await phone.open('/pages/star/detail?id=6001&starid=1')
  await phone.front.getByRole('button', { name: '关注' }).tap()
  await phone.sees('关注成功.')
  await phone.open('/pages/star/index')
  await sort()
  await phone.tap('关注')
  await phone.settles()
  await phone.front.locator('.picture').first().tap()
  await phone.isOn('pages/star/detail')
  await expect(phone.front.getByRole('button', { name: '的主页' }).first()).toBeVisible()
  await expect(phone.front.getByRole('button', { name: '关注' })).toHaveCount(0)
})

test('a like shows on every page of its picture, and an older response does not undo it', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/list?s=吉他')
  const first = cards(phone).first()
  const likes = first.locator('.figures span').first()
  const before = Number(await likes.innerText())
  const heart = phone.front.locator('.acts [aria-pressed]').first()
  const detail = '**/starv2/medias/detail'
  const early = async (route: Route) => {
    const response = await route.fetch()
    await heart.tap()
    await expect(heart).not.toHaveText(String(before))
    await route.fulfill({ response })
  }
  await phone.interceptNext(detail, early)
  await first.getByRole('button').tap()
  await phone.page.waitForResponse(detail)
  await phone.settles()
  await expect(heart).not.toHaveText(String(before))
  await expect(remark(phone).first()).toBeVisible()
  await phone.goBack()
  await expect(likes).not.toHaveText(String(before))
})

test('swiping on requests more pictures again after a failed request', async ({ phone }) => {
  await phone.open('/pages/star/index')
  const pictures = phone.front.locator('.van-swipe-item').first().locator('.picture')
  await expect(pictures).toHaveCount(20)
  const medias = '**/starv2/medias/dolist'
  const restore = await phone.intercept(medias, (route) => route.abort())
  await pictures.last().tap()
  await phone.isOn('pages/star/detail')
  await phone.sees('目前网络拥堵,请重试哟!')
  restore()
  await phone.swipe([300, 300], [60, 300])
  await expect(phone.front.locator('.van-swipe-item')).toHaveCount(40)
})

test('pictures stay visible while the service is busy, and if their author deletes them', async ({
  phone,
  phoneOf,
  service,
}) => {
  await phone.signIn('13800000002')
  await phone.open('/pages/star/list?starid=1')
  await expect(cards(phone)).toHaveCount(20)
  const first = cards(phone).first()
  const pictures = phone.front.locator('.van-swipe-item')
  const end = await service.refuse('/starv2/medias')
  await first.getByRole('button').tap()
  await phone.isOn('pages/star/detail')
  const notice = phone.page.locator('.van-toast', { hasText: '服务器忙' })
  await phone.sees('服务器忙')
  await expect(notice).toBeHidden()
  for (let count = 0; count < 3; count++) {
    await swipe(phone)
    await phone.settles()
  }
  // The user knows the reason by now.
  await expect(notice).toBeHidden()
  await expect(pictures).toHaveCount(20)
  await end()
  await phone.goBack()
  await phone.isOn('pages/star/list')
  await phone.settles()

  const about = await first.innerText()
  const author = await phoneOf('13800000001')
  await author.open('/pages/star/detail?id=6001&starid=1')
  await author.front.getByRole('button', { name: '更多' }).tap()
  await author.tap('删除图片')
  await author.tap('确定')
  await author.sees('删除成功')
  await first.getByRole('button').tap()
  await phone.sees('该图片不存在或已删除')
  await expect(pictures).toHaveCount(20)
  await phone.goBack()
  await expect(first).not.toHaveText(about, { useInnerText: true })
})

test('a tall picture is shown from its top, and a long remark covers no button', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/upimage?starid=1')
  const tall = sharp({ create: { width: 400, height: 2000, channels: 3, background: '#fff' } })
  const buffer = await tall.png().toBuffer()
  await phone.pickFiles('上传图片', { name: 'tall.png', mimeType: 'image/png', buffer })
  await phone.front.getByPlaceholder('图片信息备注').fill('从头看到脚'.repeat(100))
  await expect(phone.front.getByText('新增标签')).toBeInViewport()
  await phone.tap('发布')
  await phone.sees('发帖成功')
  await phone.open('/pages/star/list?s=从头看到脚')
  await cards(phone).first().getByRole('button').tap()
  await phone.isOn('pages/star/detail')
  const top = async (of: string) => (await phone.front.locator(of).boundingBox())!.y
  expect(await top('.scroll > .picture')).toBe(await top('.van-swipe'))
  await phone.front.locator('.scroll').evaluate((scroll) => scroll.scrollTo(0, 9999))
  const { y, height } = (await phone.front.locator('.scroll > .picture').boundingBox())!
  expect(y + height).toBeLessThanOrEqual(await top('.about'))
  await remark(phone).getByText('从头看到脚').tap()
  await phone.tap('分享')
  await expect(phone.front.getByRole('dialog')).toBeVisible()
})
