import type { Route } from '@playwright/test'
import { expect, picture, test, TYPED, VIDEO, type Phone } from './phone'

const answers = (phone: Phone) => phone.front.getByRole('list', { name: '对话' }).locator('> li')
const dialog = (phone: Phone) => phone.front.getByRole('dialog')

/** Attaches pictures or a video. Without `files`, the user picks nothing in the file chooser. */
async function attach(
  phone: Phone,
  kind: '图片' | '视频',
  files?: Awaited<ReturnType<typeof picture>>[],
) {
  await phone.front.getByRole('button', { name: /添加图片|重新选择/ }).tap()
  const asked = phone.page.waitForEvent('filechooser')
  await dialog(phone).getByText(kind).tap()
  if (files) await (await asked).setFiles(files)
  else await asked
}

test('a user who finds no article asks customer service, reads the reply and rates it', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/helpcenter/index')
  const search = phone.front.getByPlaceholder('搜索关键字')
  await search.press('Enter')
  await phone.sees('请输入要搜索的关键字')
  await phone.tap('Kiv币与技能卡')
  await phone.sees('怎么获得Kiv币？')
  for (const [asked, found] of [
    ['真爱值是什么', '真爱值有什么用？'],
    ['怎么退款', '二手交易可以退款吗？'],
  ] as const) {
    await search.fill(asked)
    await search.press('Enter')
    await phone.sees(found)
  }
  await search.fill('充值')
  await search.press('Enter')
  await phone.tap('Kiv币充值说明')
  await phone.sees('充值后不支持退款')
  await phone.goBack()
  await search.fill('外星人')
  await search.press('Enter')
  await phone.sees('没有找到相关的文章，换个词试试，或者联系客服')

  await phone.tap('没有找到答案么？联系客服解决')
  await phone.front.getByPlaceholder('请简要描述问题').fill('收到的手幅少了一条')
  await phone.front.getByPlaceholder('请详细描述问题').fill(TYPED)
  await phone.tap('提交问题')
  await phone.sees('请上传反馈问题的媒体附件')
  await attach(phone, '图片', [await picture(), await picture()])
  const attached = phone.front.getByRole('button', { name: '删除图片' })
  await expect(attached).toHaveCount(2)
  const more = phone.page.waitForEvent('filechooser')
  await phone.front.getByRole('button', { name: '添加图片' }).tap()
  await (await more).setFiles([await picture()])
  await expect(attached).toHaveCount(3)
  await phone.tap('提交问题')
  await phone.sees('问题提交成功')
  await phone.isOn('pages/helpcenter/state')
  const ticket = phone.front.getByRole('article').first()
  await expect(ticket).toContainText('收到的手幅少了一条')
  await expect(ticket).toContainText(TYPED)

  const [row] = await service.desk('tickets')
  await service.operate('tickets', '附文件回复', {
    id: row!.id,
    data: '已补寄，见 https://a.example/1',
  })
  await phone.swipe([180, 250], [180, 700])
  await expect(ticket.getByLabel('有新回复')).toBeVisible()
  await ticket.getByRole('button').first().tap()
  await phone.sees('网页链接')
  await phone.sees(TYPED)
  const download = phone.page.waitForEvent('download')
  await phone.tap('立刻下载')
  expect((await download).suggestedFilename()).toMatch(/\.txt$/)
  const words = phone.front.getByPlaceholder('追加问题描述')
  await words.fill('收到了，谢谢')
  await attach(phone, '图片', [await picture()])
  await expect(attached).toHaveCount(1)
  await attach(phone, '视频')
  await expect(attached).toHaveCount(1)
  // Phones show this length as one minute, which is the limit.
  const buffer = Buffer.from(VIDEO)
  buffer.writeFloatBE(60_900, buffer.indexOf('4489', 'hex') + 3)
  await attach(phone, '视频', [{ name: 'it.webm', mimeType: 'video/webm', buffer }])
  await expect(phone.front.getByRole('button', { name: '重新选择' })).toBeVisible()
  // Text and files that are added while the reply is being sent stay in the form.
  const typeOn = async (route: Route) => {
    await words.pressSequentially('还有')
    await attach(phone, '图片', [await picture()])
    await expect(attached).toHaveCount(1)
    await route.fallback()
  }
  await phone.interceptNext('**/event/doreply', typeOn)
  await service.operate('tickets', '回复', { id: row!.id, data: '明天送到' })
  await phone.front.getByRole('button', { name: '回复', exact: true }).tap()
  await phone.sees('提交成功')
  await expect(words).toHaveValue('还有')
  await expect(attached).toHaveCount(1)
  // A refused video replaces nothing.
  const unreadable = { name: 'it.mp4', mimeType: 'video/mp4', buffer: Buffer.from('x') }
  await attach(phone, '视频', [unreadable])
  await phone.sees('视频选取处理失败')
  await expect(attached).toHaveCount(1)
  // After replying, the user also sees the messages that arrived in the meantime.
  await expect(answers(phone).nth(1)).toContainText('明天送到')
  await answers(phone).last().getByRole('button', { name: '播放视频' }).tap()
  const player = phone.page.getByRole('dialog', { name: '视频播放' })
  await expect(player.locator('video')).toHaveJSProperty('error', null)
  await player.getByText('关闭').tap()

  // Replies that arrive while another page is open are shown when the user returns.
  await phone.tap('网页链接（a.example）')
  await phone.isOn('pages/webview/webview')
  await service.operate('tickets', '回复', { id: row!.id, data: TYPED })
  await phone.goBack()
  await expect(answers(phone).last()).toContainText(TYPED)
  await expect(answers(phone)).toHaveCount(4)
  await phone.goBack()
  await expect(ticket.getByLabel('有新回复')).toHaveCount(0)

  await ticket.getByRole('button').first().tap()
  await phone.tap('结算工单')
  await dialog(phone).getByRole('radio').last().tap()
  await dialog(phone).getByText('提交').tap()
  await phone.sees('评价成功')
  await phone.isOn('pages/helpcenter/state')
  await ticket.getByRole('button').first().tap()
  await phone.sees('该工单已结束处理，若您还有疑问可继续提交工单')
})

test('a long ticket shows its newest replies first, and each reply once', async ({ phone }) => {
  await phone.signIn()
  await phone.open('/pages/chat/index')
  const entry = phone.front.getByRole('button', { name: /我的工单/ })
  await expect(entry).toContainText('1')
  await entry.tap()
  await phone.tap('手幅的快递一直没有到')
  await expect(answers(phone)).toHaveCount(20)
  await expect(answers(phone).last()).toBeInViewport()
  await phone.tap('下拉加载更多')
  // Scrolling up to the button may already have loaded one more page.
  await expect.poll(() => answers(phone).count()).toBeGreaterThanOrEqual(40)
  await answers(phone).last().scrollIntoViewIfNeeded()
  await phone.page.mouse.move(180, 400)
  await phone.page.mouse.wheel(0, -20_000)
  await expect(answers(phone)).toHaveCount(45)
  await phone.sees('已全部加载完毕')
  await expect(answers(phone).first()).toContainText('物流三天没有更新了')
  await phone.goBack()
  await phone.goBack()
  await expect(entry).toHaveText('我的工单')
})

test('a seller refuses a refund, and customer service decides in favour of the buyer', async ({
  phone,
  phoneOf,
  service,
}) => {
  const find = async () =>
    (await service.desk('tickets')).find(({ text }) => text.includes('等待卖家答复'))!
  const { id, text } = await find()
  const people: Record<string, string> = {
    小满: '13800000001',
    一只栗子: '13800000002',
    林夏应援站: '13800000003',
  }
  const [buyer, seller] = text.split(' · ')[0]!.split(' → ')
  await phone.signIn(people[buyer!])
  const other = await phoneOf(people[seller!]!)
  const address = `/pages/helpcenter/state_detail?id=${id}`

  await phone.open(address)
  await phone.front.getByPlaceholder('追加问题描述').fill('还没有收到')
  await other.open(address)
  await other.tap('拒绝')
  await other.tap('提交')
  await other.sees('请填写拒绝退款的理由')
  const reason = dialog(other).getByRole('textbox')
  const long = '已经寄出了'.repeat(201)
  await reason.focus()
  await other.page.keyboard.insertText(long)
  await other.tap('提交')
  await other.sees('内容不能超过1000字')
  await expect(reason).toHaveValue(long)
  await reason.fill('已经寄出了')
  await other.tap('提交')
  await other.sees('已拒绝退款')

  // After replying, the buyer sees the refusal and can ask customer service to decide.
  await phone.tap('回复')
  await phone.sees('已经寄出了')
  await phone.tap('申请客服裁决')
  await phone.tap('同意')
  await phone.sees('成功申请客服介入')
  const words = phone.front.getByPlaceholder('追加问题描述')
  await words.fill('照片在这里')
  await service.operate('tickets', '裁决退款', { id })
  await phone.tap('回复')
  await phone.sees('经核实支持买家')
  await phone.sees('若您还有疑问可继续提交工单')
  // The reply came too late. Its text stays, so that the buyer can copy it into a new ticket.
  await phone.sees('未发送的回复')
  await expect(words).toHaveValue('照片在这里')
  const stranger = await phoneOf('13800000005')
  await stranger.open(address)
  await stranger.sees('工单不存在')
})

test('a refund is paid if the seller agrees, or does not respond for two days', async ({
  phoneOf,
  service,
}) => {
  const agree = async (seller: Phone) => {
    await seller.tap('退款')
    await seller.tap('同意')
  }
  const chestnut = await phoneOf('13800000002')
  await chestnut.open('/pages/chat/sitemsg')
  const asked = chestnut.front.getByRole('article').filter({ hasText: '买家申请退款' })
  await asked.getByRole('button').tap()
  await agree(chestnut)
  await chestnut.sees('退款成功！')
  await chestnut.isOn('pages/chat/sitemsg')

  const fan = await phoneOf('13800000001')
  const [request] = (await service.desk('tickets')).filter(({ text }) => text.includes('→ 小满'))
  await fan.open(`/pages/helpcenter/state_detail?id=${request!.id}`)
  await expect(fan.front.getByText('退款', { exact: true })).toBeVisible()
  await fan.settles()
  const station = await phoneOf('13800000003')
  const [other] = (await service.desk('tickets')).filter(({ text }) =>
    /→ 林夏应援站.*等待卖家答复/.test(text),
  )
  await station.open(`/pages/helpcenter/state_detail?id=${other!.id}`)
  await station.tap('拒绝')
  await dialog(station).getByRole('textbox').fill('已经寄出了')
  await service.operate('clock', '快进', { hours: 48 })
  await agree(fan)
  await station.tap('提交')
  // The two days are over, so the seller can neither agree nor refuse any more.
  for (const seller of [fan, station]) {
    await seller.sees('该退款申请已处理')
    await seller.sees('该工单已结束处理')
    await expect(seller.front.getByText('拒绝', { exact: true })).toHaveCount(0)
  }
})
