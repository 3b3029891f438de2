import { writeFile } from 'node:fs/promises'
import { expect, type Phone, test, VIDEO } from './phone'

/** Closes the dialog of a plug-in with an outcome. */
const answer = (phone: Phone, sheet: string, outcome = '完成') =>
  phone.page.getByRole('dialog', { name: sheet, exact: true }).getByText(outcome).tap()

/** Opens a page on top of the home tab. */
async function openAbove(phone: Phone, path: string) {
  await phone.open()
  await phone.sees('粉丝俱乐部')
  await phone.follow(`/${path}`)
  await phone.isOn(path)
}

const row = (phone: Phone, title: string) =>
  phone.front.locator('.van-cell').filter({ hasText: title })

/** Continues to the next step. The first tap after a plug-in has closed is ignored. */
async function goOn(phone: Phone) {
  await phone.tap('下一步')
  await phone.page.clock.runFor(2000)
  await phone.tap('下一步')
}

async function collect(phone: Phone) {
  await answer(phone, '身份证识别')
  await phone.sees('身份证确认')
  await goOn(phone)
  await answer(phone, '身份证识别')
  await answer(phone, '人脸核身')
}

test('a user verifies their identity with an ID card and a face scan', async ({ phone }) => {
  await phone.page.clock.install()
  await phone.signIn('13800000002')
  const answerStart = await phone.holdAnswer('**/startocr')
  await openAbove(phone, 'pages/identity-user')
  const open = phone.page.getByRole('dialog')
  await expect(open).toHaveAccessibleName('身份证正面')
  // A user who goes back before the camera has opened must not get it later.
  await phone.goBack()
  await expect(open).toHaveCount(0)
  answerStart()
  await phone.settles()

  // Going back first closes the camera, then the explanation of the step. The page stays open.
  await phone.tap('实名认证采集')
  await expect(open.filter({ hasText: '拍摄身份证正面' })).toBeVisible()
  await phone.goBack()
  await phone.sees('您已取消操作')
  await phone.goBack()
  await expect(open).toHaveCount(0)
  await phone.tap('实名认证采集')
  await answer(phone, '身份证识别', '取消')
  await phone.tap('下一步')
  // The third picture is the face. Leaving during its upload would mean starting over, so the user is warned.
  let pictures = 0
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => (arrive = resolve))
  await phone.page.route('**/upfile/stream', async (route) => {
    if (++pictures === 3) await arrived
    await route.fallback()
  })
  await collect(phone)
  await phone.sees('数据提交中...')
  await phone.goBack()
  await phone.sees('文件还在上传，再次返回将放弃上传')
  arrive()
  await phone.sees('实名认证通过验证.')
  await expect(row(phone, '人脸采集')).toContainText('通过')
  await expect(row(phone, '姓名')).toContainText('李可')
  await phone.page.clock.runFor(2500)
  await phone.isOn('pages/index/index')

  // A failed request must not look like a missing verification.
  await phone.interceptNext('**/user/certify/idcard', (route) => route.abort())
  await phone.open('/pages/identity-user')
  await phone.tap('重试')
  await phone.tap('实名认证采集')
  await phone.sees('您刚通过实名认证,当前不允许修改哟.')
})

test('staff review a face scan with a low similarity, and can refuse it', async ({
  phone,
  service,
}) => {
  await phone.page.clock.install()
  await phone.signIn('13800000002')
  await service.operate('identity', '对准镜头', { similarity: '62' })
  await phone.open('/pages/identity-user')
  await collect(phone)
  await phone.sees('由于识别匹配度较低,已经转入人工审核.')
  await expect(row(phone, '人脸采集')).toContainText('待审核')

  const [waiting] = (await service.desk('identity')).filter(({ text }) => text.includes('待审核'))
  await service.operate('identity', '拒绝', { id: waiting!.id })
  await phone.open('/pages/identity-certify')
  await phone.reload()
  await expect(row(phone, '人脸采集')).toContainText('重新认证')
  // After a refusal, the user can try again at once.
  await phone.front.getByRole('button', { name: '实名认证采集' }).last().tap()
  await collect(phone)
  await expect(row(phone, '人脸采集')).toContainText('待审核')
  await service.operate('identity', '通过', { id: waiting!.id })
  await phone.reload()
  await expect(row(phone, '人脸采集')).toContainText('通过')
  await expect(row(phone, '证件号码')).toContainText('990101******181018')
})

test('a user changes the payout account by SMS code, and only sees it masked', async ({
  phone,
}) => {
  await phone.signIn('13800000002')
  await phone.open('/pages/identity-payment')
  const field = (label: string) => phone.front.getByLabel(label, { exact: true })
  await field('支付宝').fill('lizi@zelvo.example')
  await field('验证码').fill('1234')
  await phone.tap('提交')
  await phone.sees('请获取验证码')
  await field('验证码').fill(await phone.getSmsCode())
  await phone.tap('提交')
  await phone.sees('修改成功')

  // The user has a payout account, but no name, face or email address. The user data must load all the same.
  await phone.open('/pages/identity-payment')
  await phone.reload()
  await expect(field('手机号码')).toHaveValue('138****0002')
  await expect(field('支付宝')).toHaveValue('lizi@z******ample')
  await field('支付宝').fill('lizi@z******.example')
  // The countdown continues after the reload.
  await phone.sees(/剩余\d+秒/)
  await field('验证码').fill(await phone.getSmsCode())
  await phone.tap('提交')
  await phone.sees('请输入完整的支付宝账号')
})

test('a user whose record was passed without a face can still verify it', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000002')
  await phone.open('/pages/identity-payment')
  await phone.fill({ 支付宝: 'lizi@zelvo.example', 验证码: await phone.getSmsCode() })
  await phone.tap('提交')
  await phone.sees('修改成功')
  const [record] = (await service.desk('identity')).filter(({ text }) => text.includes('待审核'))
  await service.operate('identity', '通过', { id: record!.id })
  await phone.open('/pages/identity-certify')
  await phone.reload()
  await phone.sees('未采集')
  await phone.front.getByRole('button', { name: '实名认证采集' }).last().tap()
  await phone.sees('身份证正面')
})

test('a user applies for a fan station, and staff certify it', async ({ phone, service }) => {
  await phone.signIn('13800000002')
  await openAbove(phone, 'pages/site-certify')
  await phone.tap('偶像名称')
  await phone.isOn('pages/star/starList')
  await phone.tap('确认')
  await phone.sees('请先添加明星')
  await phone.tap('白鹭')
  await phone.sees('明星正在审核中，不可加入哦~')
  await phone.fill({ 输入明星关键词: '周' })
  await expect(phone.front.getByText('白鹭')).toHaveCount(0)
  await phone.tap('周屿')
  await phone.tap('确认')
  const field = (label: string) => phone.front.getByLabel(label, { exact: true })
  await expect(field('偶像名称')).toHaveValue('周屿')

  await field('应援站名称').fill('屿光应援站')
  await phone.tap('所属平台')
  await phone.front.getByRole('button', { name: '抖音' }).tap()
  await field('平台链接').fill('yuguang')
  const chooser = phone.page.waitForEvent('filechooser')
  await phone.front.getByRole('button', { name: '上传平台截图' }).tap()
  await (await chooser).setFiles('public/static/image/star/cover.png')
  await phone.tap('提交申请')
  await phone.sees('请输入对应平台完整地址')
  await field('平台链接').fill('https://douyin.example/yuguang')
  await phone.tap('提交申请')
  await phone.sees('成功提交粉丝站资格审核.')
  await phone.isOn('pages/index/index')

  // Before its certification, a station can't ask fans for coins and addresses.
  await phone.open('/pages/index/plaza/list_card')
  await phone.front.getByRole('button', { name: '发布福利品' }).tap()
  await phone.isOn('pages/index/plaza/apply')
  await phone.pickCroppedPicture('宣传图')
  await phone.fill({ 物品名称: '周屿手幅', Kiv币: '100', 库存: '5' })
  await phone.front.getByPlaceholder('比如:700分').fill('0')
  await phone.front.getByPlaceholder('在这里描述一下福利品的详细内容').fill('纯棉')
  await phone.tap('发布')
  await phone.sees('您的应援站通过认证后才能使用福利社')
  const [station] = (await service.desk('stations')).filter(({ text }) => text.includes('屿光'))
  await service.operate('stations', '通过', { id: station!.id })
  await phone.tap('发布')
  await phone.sees('提交成功')
  await phone.open('/pages/site-certify')
  await phone.reload()
  await expect(field('平台链接')).toHaveValue('https://douyin.example/yuguang')
  await expect(phone.front.getByRole('button', { name: '提交申请' })).toHaveCount(0)
})

test('a user submits a recording of their credit score, unless the file is too large', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/zhima-credit')
  const record = async (size: number) => {
    const chooser = phone.page.waitForEvent('filechooser')
    await phone.tap('上传录屏')
    // Files are read from disk, because Playwright is slow with large buffers.
    const file = test.info().outputPath('screen.webm')
    await writeFile(file, Buffer.concat([VIDEO, Buffer.alloc(size - VIDEO.length)]))
    await (await chooser).setFiles(file)
  }
  await record(16 * 1024 * 1024 + 1)
  await phone.sees('上传的视频限制16MB以内,请调整一下视频大小哟.')
  expect(await service.desk('credits')).toEqual([])
  await record(16 * 1024 * 1024)
  await phone.sees('视频提交成功')
  expect(await service.desk('credits')).toHaveLength(1)
})
