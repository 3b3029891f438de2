import { expect, test, type Phone } from './phone'

const lines = (phone: Phone) => phone.front.locator('.line')
/** Taps the background next to the messages, which continues the interview. */
const go = (phone: Phone) => phone.tapAt(300, 400)

test('each tap continues an interview, and another answer changes how it goes on', async ({
  phone,
  phoneOf,
}) => {
  await phone.open('/pages/star/broadcast/index')
  await expect(phone.front.locator('.card')).toHaveCount(10)
  await phone.tap('林夏：夏天还没有结束')
  await expect(lines(phone)).toHaveCount(1)
  await go(phone)
  await expect(phone.front.getByLabel('停止录音，6秒')).toBeVisible()
  await go(phone)
  await go(phone)
  await go(phone)
  await phone.sees('请选择答案')
  await phone.front.getByRole('button', { name: '写新歌' }).press('Enter')
  await expect(lines(phone)).toHaveCount(5)
  await go(phone)
  await go(phone)
  await phone.sees('对话已结束')
  await phone.tap('去海边')
  await expect(lines(phone)).toHaveCount(5)
  await phone.sees('被你猜中啦，先休息几天。')
  await expect(phone.front.getByRole('button', { pressed: true })).toHaveText(['去海边'])
  const field = phone.front.getByPlaceholder('请输入要回复的内容')
  await field.fill('下次去我家那边')
  await phone.tap('发布')
  await phone.typeSignIn('13800000001')
  await phone.isOn('pages/star/broadcast/detail1')
  await expect(lines(phone)).toHaveCount(5)
  await expect(field).toHaveValue('下次去我家那边')

  // The user comments before the app has loaded the user's data.
  const friend = await phoneOf('13800000002')
  const tell = await friend.holdAnswer('**/user/basicv2')
  await friend.open('/pages/star/broadcast/detail1?s=1')
  await expect(lines(friend)).toHaveCount(1)
  await go(friend)
  await expect(lines(friend)).toHaveCount(2)
  await friend.front.getByPlaceholder('请输入要回复的内容').fill('声音真好')
  await friend.tap('发布')
  tell()
  await expect(friend.front.locator('.badge')).toHaveText(['45', '1'])
  await friend.sees('声音真好')

  // On iPhones, a tap doesn't leave the field. The first one only closes the keyboard.
  await friend.page.evaluate(() => {
    addEventListener('mousedown', (event) => event.preventDefault(), true)
  })
  await go(friend)
  await go(friend)
  await expect(lines(friend)).toHaveCount(3)
})

test('replies that the service refused to send appear when the user comes back', async ({
  phone,
  service,
}) => {
  const end = await service.refuse('/activity/topic/replys')
  await phone.open('/pages/star/broadcast/detail1?s=1')
  await expect(lines(phone)).toHaveCount(1)
  await phone.settles()
  await end()
  await phone.returnToApp()
  await expect(phone.front.locator('.passing .entry').first()).toBeAttached()
})

test('the button of a recording changes when the phone pauses it, and when another one starts', async ({
  phone,
}) => {
  // Lets the test pause the recording like a phone during a call.
  await phone.page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    HTMLMediaElement.prototype.play = async function () {
      await play.call(this)
      document.title = '录音'
      addEventListener('call', () => this.pause(), { once: true })
    }
  })
  await phone.open('/pages/star/broadcast/detail1?s=1')
  await expect(lines(phone)).toHaveCount(1)
  await go(phone)
  await expect(phone.front.getByLabel('停止录音，6秒')).toBeVisible()
  await expect(phone.page).toHaveTitle('录音')
  await phone.page.evaluate(() => dispatchEvent(new Event('call')))
  await phone.front.getByLabel('播放录音，6秒').tap()
  await expect(phone.front.getByLabel('停止录音，6秒')).toBeVisible()
  await go(phone)
  await go(phone)
  await phone.tap('写新歌')
  await expect(phone.front.getByLabel('停止录音，9秒')).toBeVisible()
  await phone.front.getByLabel('播放录音，6秒').tap()
  await expect(phone.front.getByLabel('播放录音，9秒')).toBeVisible()
  await expect(phone.front.getByLabel('停止录音，6秒')).toBeVisible()
})

test('a viewer chooses how a film continues, and can return to an earlier choice', async ({
  phone,
}) => {
  const restore = await phone.intercept('**/*.webm', (route) => route.abort())
  await phone.open('/pages/star/broadcast/detail2?s=2')
  await phone.sees('视频没有加载成功')
  restore()
  await phone.tap('重试')
  await phone.front.locator('video').evaluate((clip) => clip.requestFullscreen())
  await phone.sees('练舞还是练歌？')
  await phone.tap('确定')
  await phone.sees('请选择答案')
  await phone.tap('练舞')
  await phone.tap('确定')
  await phone.sees('三个小时以后，地板都是汗。')
  await phone.front.getByRole('listitem').getByText('练舞还是练歌？').tap()
  await phone.tap('练歌')
  await phone.tap('确定')
  await phone.sees('高音终于上去了。')
  await phone.tap('确定')
  await phone.sees('谢谢你陪我过完这一天。')
  await expect(phone.front.getByRole('button', { name: '结束了' })).toBeDisabled()
})
