import { readFile } from 'node:fs/promises'
import jsQR from 'jsqr'
import sharp from 'sharp'
import { expect, test, type Phone } from '../phone'

const LINK = 'https://zelvo.example/#/pages/market/detail?idstr=k7%2Bx&from=share'

/** Returns a square photo with a red left half and a blue right half. */
const photo = async () => {
  const half = { create: { width: 300, height: 600, channels: 3 as const, background: '#e03030' } }
  const buffer = await sharp({ create: { ...half.create, width: 600, background: '#2060e0' } })
    .composite([{ input: half, left: 0, top: 0 }])
    .png()
    .toBuffer()
  return { name: 'photo.png', mimeType: 'image/png', buffer }
}

const form = async ({ front }: Phone) => JSON.parse((await front.locator('output').textContent())!)

test('a share poster contains the link to its page, and is reported as saved only if it was', async ({
  phone,
}) => {
  const { page } = phone
  await phone.openPiece('share')
  await phone.tap('分享商品')

  await phone.interceptNext('**/sharebg.png', (route) => route.abort())
  await phone.tap('生成分享图')
  await phone.sees('分享图生成失败，请重试')

  const download = page.waitForEvent('download')
  await phone.tap('生成分享图')
  await phone.sees('保存成功')
  const file = await readFile(await (await download).path())
  const { data, info } = await sharp(file).ensureAlpha().raw().toBuffer({ resolveWithObject: true })
  expect(jsQR(new Uint8ClampedArray(data), info.width, info.height)?.data).toBe(LINK)

  await phone.tapAt(100, 300)
  await expect(page.locator('.van-image-preview')).toBeHidden()
  await page.evaluate(() => {
    HTMLAnchorElement.prototype.click = () => {
      throw new Error('no access to the album')
    }
  })
  await phone.tap('生成分享图')
  await phone.sees('保存失败，请重试')
})

test('a shared page sends its link to other apps, and its title to those that show one', async ({
  phone,
}) => {
  await phone.openPiece('share')
  await phone.tap('分享商品')
  const sheet = phone.page.getByRole('dialog', { name: /分享到/ })
  for (const [target, app, hasTitle] of [
    ['微博', '分享到微博', true],
    ['朋友圈', '分享到微信', false],
    ['微信好友', '分享到微信', true],
  ] as const) {
    await phone.tap(target)
    await expect(sheet.getByRole('heading')).toHaveText(app)
    await expect(sheet).toContainText(LINK)
    await expect(sheet.getByText('演唱会限定小熊')).toHaveCount(hasTitle ? 1 : 0)
    await sheet.getByText('完成').tap()
  }
  await phone.tap('取消')
  await phone.tap('只分享')
  await phone.sees('更多')
  await expect(phone.front.getByText('复制链接')).toHaveCount(0)
})

test('a phone that lacks a way to share says so, and refers to the link if it can be copied', async ({
  phone,
  service,
}) => {
  await service.operate('offers', '切换', { id: 'share/qq' })
  await phone.page.addInitScript(() => {
    Navigator.prototype.share = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  })
  await phone.openPiece('share')
  for (const [button, target, text] of [
    ['分享商品', 'QQ好友', '当前手机不支持该分享方式，请复制链接'],
    ['只分享', '更多', /当前手机不支持该分享方式$/],
    ['分享商品', '更多', '当前手机不支持该分享方式，请复制链接'],
    ['只分享', 'QQ好友', /当前手机不支持该分享方式$/],
  ] as const) {
    await phone.tap(button)
    await phone.tap(target)
    await phone.sees(text)
    await phone.tap('取消')
  }
})

test('a chart loads when it is first shown, follows its data, and shows names as plain text', async ({
  phone,
}) => {
  const fetched: string[] = []
  phone.page.on('request', (request) => fetched.push(request.url()))
  const isFetched = () => fetched.some((url) => /charts-.*js/.test(url))
  await phone.openPiece('popup')
  await phone.page.waitForLoadState('networkidle')
  expect(isFetched()).toBe(false)

  await phone.openPiece('chartView')
  const chart = phone.front.getByRole('region', { name: '柱状图' })
  await expect(chart.getByText('¥20,431')).toBeVisible()
  expect(isFetched()).toBe(true)

  await phone.tap('换一组数据')
  await expect(chart.getByText('¥20,431')).toHaveCount(0)
  await expect(chart.getByText('<b>阿夏</b>')).toBeVisible()
  const { x, y } = (await chart.getByText('一只栗子').boundingBox())!
  await phone.tapAt(x + 20, y - 60)
  await phone.sees('一只栗子 <img src=x onerror=alert(1)>:¥888')

  const earlier = phone.front.getByRole('region', { name: '折线图' }).getByText(/^12\.1\d$/)
  await expect(earlier).toHaveCount(0)
  await phone.swipe([100, 600], [320, 600])
  await expect(earlier.first()).toBeVisible()
})

test('a picture is cropped and uploaded, and a refused one does not replace it', async ({
  phone,
  service,
}) => {
  // An iPhone draws nothing on a canvas that is too large, and its photos are. Here the limit is the cropped picture.
  await phone.page.addInitScript(() => {
    const pen = CanvasRenderingContext2D.prototype
    const draw = pen.drawImage as (...args: unknown[]) => void
    pen.drawImage = function (...args: unknown[]) {
      if (this.canvas.width * this.canvas.height <= 600 * 400) draw.apply(this, args)
    }
  })
  // The photo was taken with an upright phone, so its red left half is shown at the top.
  const turned = sharp((await photo()).buffer)
    .withMetadata({ orientation: 6 })
    .jpeg()
  const upright = { name: 'a.jpg', mimeType: 'image/jpeg', buffer: await turned.toBuffer() }
  await phone.signIn()
  await phone.openPiece('formFields')
  await phone.pickFiles('宣传图', upright)
  await phone.page.getByRole('button', { name: '确定' }).tap()
  await expect.poll(async () => (await form(phone)).ads).toMatch(/^\/upfile\/market\//)
  const { ads } = await form(phone)
  const sent = sharp(Buffer.from(await (await fetch(service.url + ads)).arrayBuffer()))
  expect(await sent.metadata()).toMatchObject({ width: 600, height: 400 })
  const redOverBlue = [1, 0, 0, 0, 0, 1]
  const colors = [...(await sent.resize(1, 2, { fit: 'fill' }).raw().toBuffer())]
  expect(colors.map((color) => Math.round(color / 255))).toEqual(redOverBlue)

  const msg = '文件太大'
  await phone.page.route('**/upfile/main', (route) => route.fulfill({ json: { code: 400, msg } }))
  await phone.pickFiles('宣传图', await photo())
  await phone.page.getByRole('button', { name: '确定' }).tap()
  await phone.sees(msg)
  expect((await form(phone)).ads).toBe(ads)
})

test('fingers zoom and move a picture before it is cropped', async ({ phone }) => {
  await phone.signIn()
  await phone.openPiece('formFields')
  await phone.pickFiles('宣传图', await photo())
  const picture = phone.page.getByRole('dialog', { name: '裁剪图片' }).locator('img').first()
  const box = async () => (await picture.boundingBox())!
  await expect.poll(async () => (await box()).width).toBeGreaterThan(300)
  const { width } = await box()
  await phone.pinch(150, 400)
  expect((await box()).width).toBeGreaterThan(width * 1.5)
  const { x } = await box()
  await phone.swipe([180, 400], [140, 400])
  expect((await box()).x).toBeCloseTo(x - 40, 0)
})

test('a user can add nine pictures, and a refused file does not affect the others', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.openPiece('formFields')
  const picture = await photo()
  const add = phone.front.getByRole('button', { name: '添加图片' })
  // The phone can't show the first file, and the service doesn't take the second one.
  const text = { name: 'a.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('no picture') }
  const svg = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" />')
  const drawing = { name: 'a.svg', mimeType: 'image/svg+xml', buffer: svg }
  await phone.pickFiles('添加图片', [picture, text, drawing, picture])
  await phone.sees('图片格式不支持,请换成JPG或PNG')
  await phone.sees('文件格式不支持或文件太大')
  await expect(add).toHaveText('4/9')
  // The form below must not move when a picture has been uploaded.
  const tiles = phone.front.locator('.pictures > li')
  const heights = await tiles.evaluateAll((all) => all.map((tile) => tile.clientHeight))
  expect(new Set(heights).size).toBe(1)

  await phone.pickFiles('添加图片', Array(6).fill(picture))
  await phone.sees('最多上传9张图片')
  await expect(add).toHaveCount(0)
  const { thumbs } = await form(phone)
  expect(new Set(thumbs).size).toBe(9)
  await phone.front.getByRole('button', { name: '删除图片' }).nth(2).tap()
  await expect(add).toHaveText('8/9')
  expect((await form(phone)).thumbs).toEqual(thumbs.toSpliced(2, 1))
})

test('a user uploads a file, or sees why it was refused', async ({ phone }) => {
  await phone.signIn()
  await phone.openPiece('formFields')
  await phone.pickFiles('上传发货单', await photo())
  await phone.sees('提交成功')
  const list = { name: '名单.xlsx', mimeType: 'application/zip', buffer: Buffer.from('PK') }
  await phone.pickFiles('上传发货单', list)
  await phone.sees('文件格式不支持或文件太大')
})

test('a closed form releases the files that the user has picked', async ({ phone }) => {
  await phone.page.addInitScript(() => {
    const open = new Set<string>()
    const { createObjectURL, revokeObjectURL } = URL
    URL.createObjectURL = (file) => {
      const url = createObjectURL(file)
      open.add(url)
      return url
    }
    URL.revokeObjectURL = (url) => {
      open.delete(url)
      revokeObjectURL(url)
    }
    Object.assign(globalThis, { openFiles: open })
  })
  const left = () => phone.page.evaluate('openFiles.size')
  await phone.signIn()
  await phone.openPiece('popup')
  const before = await left()
  await phone.follow('/pieces/index?show=formFields')
  await phone.pickFiles('添加图片', [await photo(), await photo()])
  await expect(phone.front.getByRole('button', { name: '添加图片' })).toHaveText('4/9')
  await phone.pickFiles('更换头像', await photo())
  await phone.page.getByRole('button', { name: '确定' }).tap()
  await expect.poll(async () => (await form(phone)).avatar).toBeTruthy()
  expect(await left()).toBeGreaterThan(before as number)
  await phone.goBack()
  await expect.poll(left).toBe(before)
})

test('a date field stays within its range and adjusts the day to the month', async ({ phone }) => {
  await phone.openPiece('formFields')
  await phone.tap('结束时间')
  const sheet = phone.page.getByRole('dialog', { name: '结束时间' })
  // 31 December becomes 30 November. In 2025, only December is in range.
  await sheet.getByText('11月').tap()
  await sheet.getByText('确认').tap()
  await expect.poll(async () => (await form(phone)).expire).toBe('2026-11-30 23:59')
  await expect(sheet).toBeHidden()
  await phone.tap('结束时间')
  await sheet.getByText('2025年').tap()
  await sheet.getByText('确认').tap()
  await expect.poll(async () => (await form(phone)).expire).toBe('2025-12-30 23:59')
})

test('a typed number is corrected to the limits of its field', async ({ phone }) => {
  await phone.openPiece('formFields')
  const field = phone.front.getByRole('spinbutton')
  for (const [typed, kept] of [
    ['2.7', 2],
    ['-3', 1],
    ['999', 20],
    ['1,000', 20],
    ['', 1],
  ] as const) {
    await field.selectText()
    await field.press('Delete')
    // The value must not stay at the deleted number, because a sum may depend on it.
    await expect.poll(async () => (await form(phone)).nums).toBe(1)
    await expect(field).toHaveValue('')
    await field.pressSequentially(typed)
    // Not only after the field has lost its focus: the sum already belongs to the maximum.
    if (kept === 20) await expect(field).toHaveValue('20')
    await field.blur()
    await expect(field).toHaveValue(`${kept}`)
    expect((await form(phone)).nums).toBe(kept)
  }
})

test('formatted text is sanitised, stays in its box, and opens its links and pictures', async ({
  phone,
}) => {
  await phone.openPiece('texts')
  const { front, page } = phone
  await expect(front.getByText('出不去')).toBeVisible()
  const height = (await front.getByText('出不去').boundingBox())!.height
  expect(height).toBeLessThan(300)
  expect(await page.title()).not.toBe('hit')

  await front.locator('img').first().tap()
  await expect(page.locator('.van-image-preview')).toBeVisible()
  await phone.tapAt(100, 300)
  await expect(page.locator('.van-image-preview')).toBeHidden()
  await expect(front.getByText('尺码 S<M<L，<b>不退</b> &amp; 不换')).toBeVisible()
  await phone.tap('网页链接（evil.example）')
  await phone.sees('外部网页：evil.example')
  await page.goBack()
  await phone.tap('活动页面')
  await phone.isOn('pages/idols/coopen')
})

test('a missing field is marked and scrolled into view, and the message covers neither field nor button', async ({
  phone,
}) => {
  await phone.page.setViewportSize({ width: 375, height: 480 })
  await phone.open('/pages/signin/login')
  await phone.tap('注册账号')
  const number = phone.front.getByLabel('手机号码')
  const button = phone.front.getByRole('button', { name: '获得验证码' })
  const places = await Promise.all([number, button].map((place) => place.elementHandle()))
  // The toast disappears by itself, so the check starts before the tap.
  const stands = phone.page.waitForFunction((seen) => {
    const { top, bottom } = document.querySelector('.van-toast')?.getBoundingClientRect() ?? {}
    const isFree = ({ y }: DOMRect) => y > bottom! || y + 20 < top!
    return bottom && seen.every((place) => isFree(place!.getBoundingClientRect()))
  }, places)
  await button.tap()
  await stands
  await phone.sees('请输入手机号码')
  await expect(number).toHaveAttribute('aria-invalid', 'true')
  await expect(number).toBeInViewport({ ratio: 1 })
  await number.fill('138')
  await expect(number).not.toHaveAttribute('aria-invalid', 'true')
})

test('a tap counts although the user has scrolled away from a word that the keyboard is composing', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/skill/apply')
  const remove = phone.front.getByRole('button', { name: '删除服务' })
  await expect(remove).toHaveCount(3)
  const last = phone.front.getByLabel('服务描述').last()
  await last.fill('poster')
  await remove.first().tap()
  await expect(remove).toHaveCount(2)
  await expect(last).toHaveValue('poster')
})

test('a form also contains the word that the keyboard of an iPhone is still composing', async ({
  phone,
}) => {
  // On iPhones, a tap on a button doesn't leave the field.
  await phone.page.addInitScript(() => {
    addEventListener('mousedown', (event) => event.preventDefault(), true)
  })
  await phone.signIn()
  await phone.open('/pages/index/detail?id=101')
  await phone.tap('写留言')
  const form = phone.front.getByRole('dialog')
  await form.getByRole('textbox').fill('see you tomorrow')
  await form.getByRole('button').last().tap()
  await expect(phone.front.getByText('see you tomorrow')).toBeVisible()

  // The user writes on after a tap.
  await phone.open('/pages/star/anony/add')
  const title = phone.front.getByPlaceholder('请写一个有吸引力的小标题')
  await title.fill('see you tomorrow')
  await phone.front.getByRole('radio', { name: '本人说' }).tap()
  await phone.page.keyboard.insertText(' morning')
  await expect(title).toHaveValue('see you tomorrow morning')
})
