/*
 * These tests follow a task from its launch through the proof a fan submits to the decision of an
 * administrator. Fan and administrators act on separate phones, so one can prepare a step while
 * another changes the state on the service. The id of the task links their pages, and the coin
 * amounts build on each other: the launch sets the reward per completion, the fan the number of
 * completions, and the approval takes the product from the administrator's coins.
 */
import type { Request } from '@playwright/test'
import { expect, picture, test, VIDEO } from './phone'

test('a fan submits proof of a task, and an administrator can buy coins to pay the reward', async ({
  phone: station,
  service,
  phoneOf,
}) => {
  // This administrator isn't the head of the station, and has 37 coins.
  await station.signIn('13800000006')
  await station.open('/pages/idols/apply_task')
  await station.pickCroppedPicture('活动宣传图')
  await station.fill({ 标题: '为林夏打投', 简介: '每天三票' })
  await station.toggleSwitch('上传截图')
  await station.toggleSwitch('上传录屏')
  await station.front.getByRole('checkbox').tap()
  await station.fill({ 任务Kiv币: '20' })
  await station.tap('发布')
  await station.sees('请填写活动参与人数上限')
  await station.fill({ 人数上限: '50' })
  await station.tap('发布')
  await station.isOn('pages/idols/waiting')
  // Relies on the project just launched being the first entry of the list.
  const { id } = (await service.desk('projects'))[0]!
  await service.operate('projects', '通过', { id })

  const fan = await phoneOf('13800000001')
  await fan.open(`/pages/idols/detail?id=${id}`)
  await fan.sees('20Kiv币/次')
  await fan.tap('领取任务')
  await fan.isOn('pages/idols/detail_task')
  const count = fan.front.getByRole('spinbutton', { name: '完成次数' })
  await count.fill('150')
  await fan.sees('最多99个')
  await expect(count).toHaveValue('99')
  await count.fill('3')

  let uploads = 0
  // Only POST counts, so a request that merely loads a file from this path doesn't raise the
  // number.
  const isUpload = (request: Request) =>
    request.method() === 'POST' && request.url().includes('/upfile/')
  // Adds 1 for an upload and 0 for any other request. The listener stays active, so setting
  // `uploads` to 0 later starts a new count.
  fan.page.on('request', (request) => (uploads += Number(isUpload(request))))
  const choose = async (kind: string, file: Awaited<ReturnType<typeof picture>>) => {
    await fan.front.getByRole('button', { name: '上传凭证' }).tap()
    // The wait must exist before the tap that opens the chooser, or the event could pass
    // unnoticed.
    const asked = fan.page.waitForEvent('filechooser')
    await fan.tap(kind)
    await (await asked).setFiles(file)
  }
  await choose('选择图片', await picture())
  await choose('选择图片', await picture())
  await expect(fan.front.getByRole('button', { name: '删除图片' })).toHaveCount(2)
  await fan.tap('提交')
  await fan.sees('请选择视频')
  // Two pictures are chosen already, but the missing video stops the form before any file is sent.
  expect(uploads).toBe(0)
  await choose('选择视频', { name: 'screen.webm', mimeType: 'video/webm', buffer: VIDEO })
  await expect(fan.front.getByRole('button', { name: '播放视频' })).toBeVisible()

  // A refused submission keeps the form. The retry uploads no file twice, and leaves out the removed picture.
  await count.fill('0')
  // The answers stay back until `arrive` is called, so the step back below surely falls within the
  // upload.
  const arrive = await fan.holdAnswer('**/upfile/**')
  await fan.tap('提交')
  await fan.sees('视频上传中')
  // Going back by mistake during the upload loses nothing.
  await fan.goBack()
  await fan.sees('再次返回将放弃上传')
  arrive()
  await fan.sees('完成次数应在1-99之间')
  await fan.front.getByRole('button', { name: '删除图片' }).first().tap()
  await count.fill('3')
  uploads = 0
  await fan.tap('提交')
  await fan.sees('提交成功')
  expect(uploads).toBe(0)
  await fan.isOn('pages/mine/idolsTask')

  // Three completions at 20 coins each make 60.
  await fan.sees('预计获得60点Kiv币')

  // The head can't add to the coins of the administrator who has launched the task.
  const head = await phoneOf('13800000003')
  await head.open(`/pages/mine/station/task/list?id=${id}`)
  await head.tap('预计获得60点Kiv币')
  await head.tap('通过')
  await head.tap('确认')
  await head.sees('任务Kiv币不足，请联系任务发起人充值')
  await expect(head.front.getByRole('dialog', { name: '同意通过' })).toBeVisible()

  await station.open(`/pages/idols/waiting?id=${id}`)
  await station.tap('任务验证')
  // Registered before the tap, because opening the submission is what loads the proof.
  const proof = station.page.waitForResponse('**/upfile/detailtask/**')
  await station.tap('预计获得60点Kiv币')
  await station.isOn('pages/mine/station/task/detailVerify')
  expect((await proof).ok()).toBe(true)
  await station.tap('通过')
  await station.sees('将扣除60点Kiv币')
  await station.tap('确认')
  // The reward of 60 exceeds the 37 coins of this administrator, so the confirmation leads to the
  // purchase page instead of an approval.
  await station.sees('您当前的Kiv币不足，请充值')
  await station.isOn('pages/other/kivbiPay')
  await station.tap('¥98')
  await station.tap('立刻充值')
  await station.tap('立即支付')
  await station.pay('完成')
  await station.isOn('pages/mine/order')
  await station.goBack()
  await station.isOn('pages/other/kivbiPay')
  await station.goBack()
  // The dialog is still open after the way back from the purchase, so the approval needs only this
  // tap.
  await station.tap('确认')
  await station.sees('审核完成')
  await station.isOn('pages/mine/station/task/list')
  await expect(station.front.getByText('已通过')).toBeVisible()

  await fan.goBack()
  await fan.reload()
  const ranking = fan.front.getByRole('tabpanel', { name: '贡献值' })
  await expect(ranking.getByText('小满')).toBeVisible()
  // Without `exact`, a number such as 160 would match too.
  await expect(ranking.getByText('60', { exact: true })).toBeVisible()
  await fan.open('/pages/mine/coin')
  await fan.sees('完成任务「为林夏打投」')

  await station.goBack()
  await station.sees('参与1人次')
  await station.open(`/pages/idols/apply_task?id=${id}`)
  await expect(station.front.getByLabel('任务Kiv币')).toBeDisabled()
  await expect(station.front.getByLabel('人数上限')).toBeDisabled()
  // 37 coins and the 1,127 bought, minus the reward of 60, leave 1,104.
  await expect(station.front.getByText('拥有1,104点Kiv币')).toBeVisible()
})

test('an administrator who judges a submission too late sees the existing decision', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn('13800000003')
  const other = await phoneOf('13800000006')
  // Both administrators prepare the refusal of the same claim before either confirms, so the
  // second confirmation meets an existing decision. `nth` counts from 0, so index 4 is the fifth
  // claim.
  for (const person of [phone, other]) {
    await person.open('/pages/mine/station/task/list?id=18')
    const claims = person.front.getByText('换了新账号，昵称没变')
    await claims.nth(3).scrollIntoViewIfNeeded()
    await claims.nth(4).tap()
    await person.tap('拒绝')
    await person.front.getByPlaceholder('请填写拒绝理由.').fill('过期了')
  }
  await other.tap('确认')
  await other.sees('审核完成')
  await phone.tap('确认')
  await phone.sees('该任务已审核')
  await phone.sees('拒绝理由：过期了')
  // `exact` is needed because the reason shown above contains the same word.
  await expect(phone.front.getByText('拒绝', { exact: true })).toHaveCount(0)
})

test('a refused submission shows the reason to the station and to its fan', async ({
  phone,
  phoneOf,
}) => {
  const task = 'id=18'
  await phone.signIn('13800000003')
  await phone.open(`/pages/mine/station/task/list?${task}`)
  await phone.front.getByText('今天的三票都投啦').first().tap()
  await phone.tap('拒绝')
  await phone.tap('确认')
  await phone.sees('请填写拒绝理由')
  await phone.front.getByPlaceholder('请填写拒绝理由.').fill('第三票没有截到')
  // The text is kept if the user closes the dialog by mistake.
  await phone.goBack()
  await phone.tap('拒绝')
  // Nothing is typed after reopening, so this succeeds only if the dialog has kept the reason.
  await phone.tap('确认')
  await phone.isOn('pages/mine/station/task/list')
  await phone.sees('拒绝理由：第三票没有截到')

  const fan = await phoneOf('13800000005')
  await fan.open(`/pages/mine/idolsTask?${task}&s=1`)
  await fan.tap('拒绝理由：第三票没有截到')
  await fan.isOn('pages/mine/station/task/detailVerify')
  await expect(fan.front.getByText('已拒绝')).toBeVisible()
})
