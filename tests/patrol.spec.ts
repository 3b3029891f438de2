import { expect, test, type Phone } from './phone'

/** Swipes the front case to the right or left, and waits until the next one can be swiped. */
async function swipe(fan: Phone, way: 'right' | 'left') {
  // The dialog with the rules has to be closed first.
  await expect(fan.front.getByRole('dialog')).toHaveCount(0)
  const ruled = fan.page.waitForResponse('**/starv2/task/dotasks')
  await fan.swipe([180, 300], [way === 'right' ? 320 : 40, 300])
  await ruled
  await fan.page.waitForTimeout(1000)
}

test('a change that a fan suggests for her star is made once enough other fans agree', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn()
  await phone.open('/pages/star/addStar?id=1')
  await phone.fill({ 粉丝昵称: '夏日' })
  await phone.tap('提交')
  await phone.sees('修改成功')

  for (const number of ['13800000003', '13800000005']) {
    const fan = await phoneOf(number)
    await fan.open('/pages/star/audit/index')
    await fan.tap('立即参与裁决')
    await fan.tap('我知道了')
    const front = fan.front.getByRole('article').filter({ hasText: '修改林夏的资料' })
    await expect(front).toContainText('夏日')
    await swipe(fan, 'right')
    await expect(front).not.toBeInViewport()
    await fan.page.close()
  }

  await phone.open('/pages/star/audit/index')
  await phone.front.getByRole('button', { name: '小满' }).last().tap()
  await phone.isOn('pages/star/audit/my')
  const own = phone.front.getByRole('article').first()
  await expect(own).toContainText('夏日')
  await expect(own.getByText('已通过')).toBeVisible()
  await phone.open('/pages/star/addStar?id=1')
  await expect(phone.front.getByLabel('粉丝昵称')).toHaveValue('夏日')
})

test('a reported picture is deleted if enough fans vote for it, and otherwise stays', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn('13800000006')
  await phone.open('/pages/star/fans/home?id=10086201')
  const picture = (remark: string) => phone.front.getByRole('article').filter({ hasText: remark })
  const [kept, removed] = ['集齐巡演的票根', '散场的时候月亮刚好出来']
  for (const remark of [removed, kept]) {
    await picture(remark).tap()
    await phone.isOn('pages/star/detail')
    await phone.front.getByRole('button', { name: '更多' }).tap()
    await phone.tap('举报图片')
    await phone.front.getByPlaceholder('请输入删除理由').fill('不是本人拍的')
    await phone.tap('确定')
    await phone.sees('举报成功')
    await expect(phone.front.getByRole('dialog')).toHaveCount(0)
    await phone.goBack()
    await phone.isOn('pages/star/fans/home')
  }

  for (const number of ['13800000003', '13800000005']) {
    const fan = await phoneOf(number)
    await fan.open('/pages/star/audit/detail')
    await fan.tap('我知道了')
    for (const [remark, way] of [
      [kept, 'left'],
      [removed, 'right'],
    ] as const) {
      const card = fan.front.getByRole('article').filter({ hasText: remark }).first()
      await expect(card).toBeInViewport()
      await swipe(fan, way)
    }
    await fan.page.close()
  }
  await phone.reload()
  await expect(picture(kept)).toBeVisible()
  await expect(picture(removed)).toHaveCount(0)
})

test('a fan who pinches a suggestion to see more of it does not vote on it', async ({ phone }) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/star/audit/detail')
  await phone.tap('我知道了')
  await expect(phone.front.getByRole('dialog')).toHaveCount(0)
  const votes: string[] = []
  phone.page.on('request', (request) => votes.push(request.url()))
  // Both fingers are on the suggestion, or one of them is beside it.
  for (const x of [150, 50, 325]) await phone.pinch(x, 300)
  await swipe(phone, 'right')
  expect(votes.filter((url) => url.endsWith('/task/dotasks'))).toHaveLength(1)
})

test('a user who has joined no star is sent to the list of stars, and only once', async ({
  phone,
}) => {
  await phone.signIn('13800000013')
  await phone.open('/pages/star/audit/index')
  await phone.tap('立即参与裁决')
  await phone.tap('立即参与裁决')
  await phone.sees('未加入明星社区,无法参与裁决哟.')
  await phone.isOn('pages/star/join')
  await phone.goBack()
  await phone.isOn('pages/star/audit/index')
})

test('voting ends when the service has no more cases, but not when they fail to load', async ({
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
  const restore = await phone.intercept(cases, (route) => route.abort())
  await skip(16)
  await expect(phone.front.getByText('重试')).toBeVisible()
  restore()
  await phone.tap('重试')
  await skip(4)
  await phone.sees('已全部审核完成')
})
