/*
 * Checks who can join the council of stations and what its members can do there, with several
 * phones that share one service. `service.operate` plays the staff: it approves an application, or
 * makes station 801 a council station at once, which has to happen before its office is opened.
 * The first test goes from the application to the admission. The second lets the head act, and
 * then looks at the result as the author of the complaint, an administrator and an outsider. The
 * third sends a request while one call fails.
 */
import { expect, picture, test, type Phone } from './phone'

/**
 * Heads station 801, the one that the tests bring into the council.
 */
const HEAD = '13800000003'
const OTHER_HEAD = '13800000004'
const OFFICE = '/pages/mine/station/COUNCIL/index?starid=1'
const COMPLAINTS = '/pages/mine/station/COUNCIL/complain?id=802&starid=1'

/** Marks the SMS check of the station administration as passed on this phone. */
const checked = (phone: Phone) =>
  phone.page.addInitScript(() =>
    localStorage.setItem('dzScode', JSON.stringify({ scode: 'checked', etime: Date.now() / 1000 })),
  )

test('the head of a station applies for the council, and gets access once staff approve it', async ({
  phone,
  phoneOf,
  service,
}) => {
  const fan = await phoneOf('13800000001')
  await fan.open('/pages/mine/station/COUNCIL/explain?starid=1')
  await fan.sees('理事成员（2）')
  await expect(fan.front.getByRole('button', { name: '审核中' })).toHaveCount(1)
  await fan.tap('申请成为理事站')
  // The button is offered to ordinary users too, and the refusal comes only after the tap.
  await fan.sees('非后援站超管,无法申请.')

  // An init script runs only in pages loaded after it was added, so this comes before the
  // administration is opened.
  await checked(phone)
  await phone.signIn(HEAD)
  await phone.open('/pages/mine/station/index')
  await phone.tap('理事管理后台')
  await phone.tap('申请成为理事站')
  await phone.tap('确定')
  // The first attempt has no link and is refused. One link is enough for the second.
  await phone.sees('请填写活动链接')
  await phone.front.getByPlaceholder('请填写活动链接1').fill('https://weibo.example/1')
  await phone.tap('确定')
  await phone.sees('提交成功')
  await expect(phone.front.getByRole('button', { name: '审核中', exact: true })).toBeVisible()
  await phone.goBack()
  await phone.sees('理事管理申请审核中')
  await service.operate('stations', '同意理事申请', { id: 801 })
  await phone.open('/pages/chat/sitemsg')
  const notice = phone.front.getByRole('article').filter({ hasText: '理事申请通过' })
  await notice.getByText('立即查看').tap()
  await phone.tap('前往理事站')
  await phone.isOn('pages/mine/station/COUNCIL/index')
})

test('a council station answers a complaint and asks staff to step in', async ({
  phone,
  phoneOf,
  service,
}) => {
  await service.operate('stations', '设为理事站', { id: 801 })
  await phone.signIn(HEAD)
  await phone.open(OFFICE)
  const ranked = phone.front.getByRole('row', { name: /林夏的小行星/ })
  await expect(ranked).toContainText('3')
  await ranked.tap()
  await phone.tap('活动结束一个月还没有发货')
  await phone.isOn('pages/helpcenter/state_detail')
  await phone.front.getByPlaceholder('追加问题描述').fill('已经在催了')
  await phone.tap('回复')
  await phone.sees('提交成功')
  // The app keeps its route behind the `#`. From `…/#/pages/helpcenter/state_detail`, `slice(1)`
  // leaves `/pages/helpcenter/state_detail`, with any query, which another phone can open.
  const ticket = new URL(phone.page.url()).hash.slice(1)
  const author = await phoneOf('13800000002')
  await author.open(ticket)
  // Takes only direct children of the list. The assertions below need a single match, so they also
  // fail if the reply appears twice.
  const answer = author.front.getByRole('list', { name: '对话' }).locator('> li')
  await expect(answer).toContainText('林夏应援站')
  await expect(answer).toContainText('已经在催了')

  await phone.open(OFFICE)
  await phone.tap('禁止资金提现')
  await phone.isOn('pages/mine/station/COUNCIL/operation')
  await phone.tap('申请权限')
  // A permission is requested against a certain station, so the first tap, without a choice, must
  // not send anything.
  await phone.sees('请选择后援站')
  await phone.tap('林夏的小行星')
  await phone.tap('申请权限')
  await phone.front.getByRole('textbox').last().fill('一个月没有发货')
  await phone.pickFiles('添加图片', [await picture(), await picture()])
  await expect(phone.front.getByRole('button', { name: '添加图片 2/9' })).toBeVisible()
  await phone.tap('确定')
  await phone.sees('“禁止资金提现”权限申请成功')
  await expect(phone.front.getByRole('button', { name: '审核中' })).toBeVisible()
  await phone.goBack()
  // Exactly one permission may be marked as pending, not the whole list.
  await expect(phone.front.getByText('(审核中)')).toHaveCount(1)

  // An administrator who isn't the head can only read complaints. Other stations have no access.
  const administrator = await phoneOf('13800000005')
  await administrator.open(COMPLAINTS)
  await administrator.sees('活动结束一个月还没有发货')
  await administrator.open(OFFICE)
  // The office itself is closed to this administrator, who is led on to the complaints.
  await administrator.isOn('pages/mine/station/COUNCIL/complain')
  const other = await phoneOf(OTHER_HEAD)
  await other.page.goto(`${service.url}/#${COMPLAINTS}`)
  await other.isOn('pages/index/index')
})

test('a council station can work while the state of its requests does not load', async ({
  phone,
  service,
}) => {
  await service.operate('stations', '设为理事站', { id: 801 })
  await phone.signIn(HEAD)
  // Only this call fails until `end` is called. The ranking and the request below must work
  // without it.
  const end = await service.refuse('/idols/council/apstatus')
  await phone.open(OFFICE)
  await phone.sees('服务器忙')
  await expect(phone.front.getByRole('row', { name: /林夏的小行星/ })).toBeVisible()
  await phone.tap('禁止资金提现')
  await phone.tap('林夏的小行星')
  await phone.tap('申请权限')
  await phone.front.getByRole('textbox').last().fill('一个月没有发货')
  await phone.tap('确定')
  await phone.sees('“禁止资金提现”权限申请成功')
  await phone.goBack()
  // The call is still being refused, so the mark can't come from its answer. It has to come from
  // the request that was just sent, which is why `end` is called only afterwards.
  await expect(phone.front.getByText('(审核中)')).toHaveCount(1)
  await end()
})
