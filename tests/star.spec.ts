import sharp from 'sharp'
import { expect, picture, test, type Phone } from './phone'

/** Opens a date field and confirms the preselected day. */
async function chooseDay(phone: Phone, field: string) {
  await phone.tap(field)
  await phone.page.getByRole('button', { name: '确认' }).last().tap()
}

test('a user proposes a missing star, who can be chosen once staff agree', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000002')
  await phone.open('/pages/star/starList')
  const search = phone.front.getByPlaceholder('输入明星关键词')
  await search.fill('Lisa')
  await search.press('Enter')
  await phone.sees('啊哦~暂无该明星！')
  await phone.tap('填写资料')
  await phone.isOn('pages/star/addStar')

  await phone.pickCroppedPicture('上传封面')
  await phone.pickCroppedPicture('上传头像')
  await phone.fill({ 名字: 'Lisa', 粉丝昵称: '鱼塘', 明星简介: '新人歌手' })
  await phone.tap('提交')
  await phone.sees('请选择性别')
  await phone.tap('性别')
  await phone.tap('女')
  await chooseDay(phone, '生日')
  await phone.tap('提交')
  await phone.sees('请填写明星出道日')
  await chooseDay(phone, '出道日')
  await phone.tap('职业')
  await phone.tap('演员')
  await phone.tap('歌手')
  await phone.tap('确认')
  await expect(phone.front.getByRole('textbox', { name: '职业' })).toHaveValue('歌手,演员')
  await phone.tap('提交')
  await phone.sees('提交成功')

  await phone.isOn('pages/star/starList')
  await phone.tap('Lisa')
  await phone.sees('明星正在审核中，不可加入哦~')

  // Fans can join her before her community opens.
  await phone.follow('/pages/star/join')
  await phone.front.getByPlaceholder('搜索明星名字').fill('Lisa')
  await phone.front.getByRole('button', { name: 'Lisa' }).tap()
  await phone.tap('选择完毕')
  await phone.sees('提交成功')
  await phone.isOn('pages/star/starList')

  const [proposed] = (await service.desk('stars')).filter(({ text }) => text.includes('Lisa'))
  await service.operate('stars', '通过', { id: proposed!.id })
  await phone.front.getByRole('button', { name: '清空' }).tap()
  // The keyboard is still composing this word.
  await search.fill('Lis')
  await phone.tap('Lisa')
  await expect(phone.front.getByRole('button', { name: 'Lisa' })).toHaveAttribute(
    'aria-pressed',
    'true',
  )

  // There are no statistics about her yet.
  await phone.open(`/pages/star/starshow/datas-gscore?s=${proposed!.id}`)
  await expect(phone.front.getByRole('region', { name: '筹款金额' })).toContainText('暂无数据')
})

test('a star picker keeps its stars while the user chooses the characters for pinyin', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/starList')
  await phone.page.clock.install()
  const keyboard = await phone.page.context().newCDPSession(phone.page)
  /** Composes a text and looks at the screen for two seconds. */
  const compose = async (text: string) => {
    const caret = { selectionStart: text.length, selectionEnd: text.length }
    await keyboard.send('Input.imeSetComposition', { text, ...caret })
    await phone.page.clock.runFor(2000)
    await phone.settles()
  }
  const field = phone.front.getByPlaceholder('输入明星关键词')
  const stars = phone.front.locator('.stars').getByRole('button')
  await field.tap()
  for (const pinyin of ['lin', "lin'", "lin'xia", '林xia']) {
    await compose(pinyin)
    await expect(stars.filter({ hasText: '周屿' })).toBeVisible()
  }
  await phone.page.keyboard.insertText('林夏')
  await expect(stars).toHaveText(['林夏'])

  // The user may find the star in the list before the word is complete.
  await phone.front.getByRole('button', { name: '清空' }).tap()
  await field.tap()
  await compose('zhou')
  const star = stars.filter({ hasText: '周屿' })
  await star.tap()
  await expect(star).toHaveAttribute('aria-pressed', 'true')

  // A Latin name doesn't change when it is complete. A tap beside the stars completes it.
  await phone.front.getByRole('button', { name: '清空' }).tap()
  await field.tap()
  await phone.page.keyboard.insertText('周')
  await expect(stars).toHaveText(['周屿'])
  await field.selectText()
  await compose('Lisa')
  const { x, y, width } = (await star.boundingBox())!
  await phone.tapAt(x + width * 1.5, y + 20)
  await phone.page.clock.runFor(2000)
  await phone.sees('啊哦~暂无该明星！')
})

test('a user has to add a missing cover to join a star, and the first star becomes the current one', async ({
  phone,
}) => {
  await phone.signIn('13800000002')
  await phone.open('/pages/star/join')
  await phone.tap('江野')
  await phone.tap('许知意')
  await phone.tap('江野')
  await phone.sees('您已选中该明星')
  await phone.tap('选择完毕')
  await phone.sees('爱豆资料不完整，请点击相应封面图前往补充哟')
  await phone.front.getByRole('button', { name: /江野.*缺少封面/ }).tap()
  await phone.isOn('pages/star/addStar')
  await phone.pickCroppedPicture('上传封面')
  await phone.tap('提交')
  await phone.sees('修改成功')
  await phone.isOn('pages/star/join')
  await phone.settles()

  const clear = (star: string) => phone.front.getByRole('button', { name: `去掉${star}` }).tap()
  await clear('江野')
  await clear('周屿')
  await phone.tap('江野')
  await phone.tap('周屿')
  await phone.tap('选择完毕')
  await phone.sees('提交成功')

  await phone.open('/pages/star/join')
  await expect(phone.front.locator('.slot').first()).toContainText('江野')
  await phone.tap('选择完毕')
  await phone.sees('爱豆信息未发生变动,无须提交哟.')

  await phone.open('/pages/star/join')
  for (const star of ['江野', '周屿', '许知意']) await clear(star)
  await phone.tap('选择完毕')
  await phone.sees('提交成功')
  await phone.open('/pages/star/index')
  await phone.sees('选择明星')
})

test('an author is refused with a reason, applies again, and is certified', async ({
  phone,
  service,
}) => {
  const decide = async (action: string) => {
    const [mine] = (await service.desk('writers')).filter(({ text }) => text.includes('小满画画'))
    await service.operate('writers', action, { id: mine!.id })
    await phone.open('/pages/star/writer_explain')
  }
  await phone.open()
  // The sign-in must open even if the user taps the button at once. On a busy machine, a real tap would come too late.
  await phone.page.evaluate(async () => {
    const EXPLAINED = 'pages/star/writer_explain'
    const button = () => document.querySelector<HTMLElement>(`[data-page="${EXPLAINED}"] .btn`)
    location.hash = `/${EXPLAINED}`
    while (!button()) await new Promise(requestAnimationFrame)
    button()!.click()
  })
  await phone.typeSignIn('13800000001')
  await phone.isOn('pages/star/writer_apply')
  await phone.tap('偶像名称')
  await phone.tap('林夏')
  await phone.tap('确认')
  await phone.fill({ 原创作者: '小满画画', 平台链接: 'https://weibo.example/u/1008601' })
  await phone.pickFiles('上传平台截图', await picture())
  await phone.tap('提交申请')
  await phone.sees('成功提交原创作者资格审核.')
  await phone.isOn('pages/star/writer_explain')
  await phone.sees('工作人员审核')

  await decide('拒绝')
  const refusal = phone.front.getByRole('dialog', { name: '认证未通过' })
  await expect(refusal).toContainText('平台截图与作者名称不符')
  await refusal.getByRole('button', { name: '关闭' }).tap()
  await phone.tap('重新申请认证')
  await expect(phone.front.getByLabel('原创作者', { exact: true })).toHaveValue('小满画画')
  await phone.tap('偶像名称')
  await phone.tap('沈星禾')
  await phone.tap('确认')
  await expect(phone.front.getByLabel('偶像名称', { exact: true })).toHaveValue('沈星禾')
  await phone.tap('提交申请')
  await phone.sees('成功提交原创作者资格审核.')
  await phone.isOn('pages/star/writer_explain')

  await decide('通过')
  await phone.sees('去兑换')

  await phone.open('/pages/star/upimage?starid=1')
  await add(phone, 'jpeg')
  await expect(phone.front.getByRole('switch', { name: '是否原创' })).toBeChecked()
  await phone.tap('发布')
  await phone.sees('发帖成功')
  await phone.open('/pages/mine/coin')
  await phone.sees('2,491')
})

/** Returns a picture file of the given type. */
async function file(kind: 'jpeg' | 'webp' | 'svg') {
  const drawn = Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="800"><rect width="100%" height="100%" fill="#9cf"/></svg>`,
  )
  const buffer = kind === 'svg' ? drawn : await sharp(drawn)[kind]().toBuffer()
  return { name: `a.${kind}`, mimeType: kind === 'svg' ? 'image/svg+xml' : `image/${kind}`, buffer }
}

/** Finds the centre card of a new post. The neighbouring cards are only partly visible. */
const cardOf = (phone: Phone) => phone.front.locator('.place:not([inert])')

/** Adds a picture to the centre card. */
async function add(phone: Phone, kind: 'jpeg' | 'webp' | 'svg') {
  const chooser = phone.page.waitForEvent('filechooser')
  await cardOf(phone)
    .getByRole('button', { name: /上传图片|换一张/ })
    .tap()
  await (await chooser).setFiles(await file(kind))
  await expect(cardOf(phone).getByAltText('要发布的图片')).toBeVisible()
}

const slide = (phone: Phone) => phone.swipe([320, 700], [60, 700])

test('a tag on a posted picture is where the user has dragged it', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/star/upimage?starid=1')
  await add(phone, 'jpeg')
  const point = (await phone.front.getByText('新增标签(非必填)').boundingBox())!
  const shown = (await phone.front.getByAltText('要发布的图片').boundingBox())!
  const middle = [shown.x + shown.width / 2, shown.y + shown.height / 2] as const
  const [x, y] = [point.x + 20, point.y + point.height / 2]
  // The tag's text is next to its point.
  const beside = x - (point.x - 10)
  const [left, top] = [middle[0] + beside, middle[1]]
  await phone.swipe([x, y], [left, top])
  // The browser ignores taps right after a swipe.
  await expect(async () => {
    // The finger slips, but not far enough for a drag.
    await phone.swipe([left, top], [left + 6, top + 3])
    await phone.front.getByText('自定义').tap({ timeout: 5000 })
  }).toPass()
  await phone.front.getByRole('dialog').getByPlaceholder('搜索关键词').fill('周年灯牌')
  await phone.tap('确认')
  await phone.sees('添加成功')
  await phone.isOn('pages/star/upimage')
  await slide(phone)
  await add(phone, 'webp')

  await phone.tap('发布')
  await phone.sees('发帖成功')

  await phone.open('/pages/star/list?s=周年灯牌')
  await phone.front.getByRole('article').getByRole('button').first().tap()
  await phone.isOn('pages/star/detail')
  const tag = phone.front.getByText('周年灯牌')
  /** Returns the tag's distance from the left and the top, relative to the picture. */
  const place = () =>
    tag.evaluate((name) => {
      const point = name.closest<HTMLElement>('.tag')!
      const { offsetWidth, offsetHeight } = point.parentElement!
      const { offsetLeft, offsetTop, offsetHeight: height } = point
      return [offsetLeft / offsetWidth, (offsetTop + height / 2) / offsetHeight]
    })
  expect(await place()).toEqual([expect.closeTo(0.5, 1), expect.closeTo(0.5, 1)])
  await phone.page.setViewportSize({ width: 600, height: 812 })
  expect(await place()).toEqual([expect.closeTo(0.5, 1), expect.closeTo(0.5, 1)])
})

test('a post waits until every picture is uploaded, and there is a limit per day', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/star/upimage?starid=1')
  const remark = cardOf(phone).getByPlaceholder('图片信息备注')
  await add(phone, 'jpeg')
  await slide(phone)
  await add(phone, 'svg')
  await remark.fill('第二张')
  await slide(phone)
  await phone.sees('今天还可以发布2张哟')
  await expect(remark).toHaveValue('第二张')

  await phone.swipe([60, 700], [320, 700])
  await expect(remark).toHaveValue('')
  await phone.tap('发布')
  await phone.sees('文件格式不支持或文件太大')
  await expect(remark).toHaveValue('第二张')
  await add(phone, 'webp')
  await expect(remark).toHaveValue('第二张')
  // A user who goes back during the upload is warned.
  let arrive = () => {}
  const arrived = new Promise<void>((done) => (arrive = done))
  await phone.page.route('**/upfile/media', async (route) => {
    await arrived
    await route.fallback()
  })
  await phone.tap('发布')
  await phone.sees('图片上传中')
  await phone.goBack()
  await phone.sees('再次返回将放弃上传')
  arrive()
  await phone.sees('发帖成功')
})

test('a fan adds tags to a picture, and needs the approval of staff to remove those of others', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000002')
  await phone.open('/pages/star/detail?id=6001&starid=1')
  const edit = async () => {
    await phone.front.getByLabel('更多').tap()
    await phone.tap('编辑标签')
  }
  await edit()
  await phone.tap('新增标签')
  await phone.tap('壁纸')
  await phone.tap('确认提交')
  await phone.isOn('pages/star/detail')
  // The saved tag is visible even if the picture can't be reloaded.
  const restore = await phone.loseService('**/medias/detail')
  await phone.tap('完成')
  await phone.sees('标签添加成功')
  await expect(phone.front.getByText('壁纸')).toBeVisible()
  restore()

  await edit()
  const remove = (tag: string) => phone.front.getByRole('button', { name: `删除标签${tag}` }).tap()
  await remove('生日灯箱')
  await phone.tap('确定')
  await phone.sees('请输入删除理由')
  await phone.front.getByPlaceholder('请输入删除理由').fill('不是灯箱')
  await phone.tap('确定')
  await phone.sees('已提交裁决组审核哟')
  await remove('壁纸')
  await phone.tap('确定')
  await phone.sees('标签删除成功')
  await expect(phone.front.getByText('壁纸')).toHaveCount(0)
  await phone.tap('完成')

  const [asked] = await service.desk('suggestions')
  await service.operate('suggestions', '通过', { id: asked!.id })
  await phone.reload()
  await phone.sees('巡演现场')
  await expect(phone.front.getByText('生日灯箱')).toHaveCount(0)
})
