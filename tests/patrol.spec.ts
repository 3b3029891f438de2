import { expect, test } from './phone'

test('what a fan suggests about her star is done once enough others want it', async ({
  phone,
  meet,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/addStar?id=1')
  await phone.fill({ 粉丝昵称: '夏日' })
  await phone.tap('提交')
  await phone.sees('修改成功')

  for (const number of ['13800000003', '13800000005']) {
    const fan = await meet(number)
    await fan.open('/pages/star/audit/index')
    await fan.tap('立即参与裁决')
    await fan.tap('我知道了')
    const front = fan.front.getByRole('article').filter({ hasText: '修改林夏的资料' })
    await expect(front).toContainText('夏日')
    const ruled = fan.page.waitForResponse('**/starv2/task/dotasks')
    await fan.swipe([180, 300], [320, 300])
    await ruled
    await expect(front).not.toBeInViewport()
    await fan.page.close()
  }

  await phone.open('/pages/star/audit/index')
  await phone.front.getByRole('button', { name: '小满' }).last().tap()
  await phone.isOn('pages/star/audit/my')
  const own = phone.front.getByRole('article').first()
  await expect(own).toContainText('夏日')
  await expect(own.getByRole('img', { name: '已通过' })).toBeVisible()
})

test('the visit ends when the service has no more cases, not when they did not load', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.page.clock.install()
  await phone.open('/pages/star/audit/detail')
  await phone.tap('我知道了')
  const skip = async (cases: number) => {
    for (let done = 0; done < cases; done++) {
      await phone.tap('跳过')
      await phone.page.clock.runFor(1000)
    }
  }
  const cases = '**/starv2/task/optasks'
  await phone.page.route(cases, (route) => route.abort())
  await skip(16)
  await phone.page.unroute(cases)
  await phone.tap('重试')
  await skip(4)
  await phone.sees('已全部审核完成')
})
