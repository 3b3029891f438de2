/*
 * Plays through what the head, administrators, supervisors and fans of a station can do, from
 * permissions and payments to shipping and a change of head. Many tests act on one phone and check
 * the effect on another, which often has its page open already. `service` stands for the
 * operator's side: rows of a desk are found by their text and then acted on by id. The SMS check
 * is either passed in the dialog with `passCheck` or marked as passed in local storage with
 * `checked`. Steps build on the server state left by earlier ones in the same test, so they can't
 * be reordered freely.
 */
import { expect, picture, test, type Phone } from './phone'

/** Passes the SMS check of the station administration. */
async function passCheck(phone: Phone) {
  const check = phone.page.getByRole('dialog', { name: '短信验证' })
  await check.getByPlaceholder('验证码').fill(await phone.getSmsCode())
  await check.getByRole('button', { name: '确定' }).tap()
  // Callers tap the page right afterwards, and those taps would hit the dialog if it were still
  // open.
  await expect(check).toBeHidden()
}

test('the head of a station passes the SMS check and edits the profile of the station', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/station/index')
  const check = phone.page.getByRole('dialog', { name: '短信验证' })
  await expect(check).toBeVisible()
  // A tap elsewhere on the screen must not dismiss the check. `passCheck` proves it, as it needs
  // the dialog to be open still.
  await phone.tapAt(180, 780)
  await passCheck(phone)

  const typed = phone.front.getByRole('textbox')
  await phone.front.getByRole('button', { name: '编辑名称' }).tap()
  await expect(typed).toHaveValue('林夏应援站')
  // A lone space counts as an empty name. The popup stays open after the refusal, so the same
  // field can be filled again.
  await typed.fill(' ')
  await phone.tap('确认')
  await phone.sees('请输入新昵称')
  await typed.fill('林夏的夏天')
  await phone.tap('确认')
  await phone.sees('修改成功')
  await phone.pickFiles('更换头像', await picture())
  // Listening starts before the tap, since a quick response would otherwise be missed. The reload
  // below then can't overtake the saving.
  const saved = phone.page.waitForResponse('**/user/site/editinfo')
  await phone.page.getByRole('button', { name: '确定' }).tap()
  await saved
  await expect(phone.page.getByRole('dialog')).toHaveCount(0)

  // After a reload, the picture and name can't come from the page's memory. The check must stay
  // hidden too, because it was passed a moment ago.
  await phone.reload()
  const avatar = phone.front.getByRole('button', { name: '更换头像' }).getByAltText('')
  await expect(avatar).toHaveAttribute('src', /upfile\/avatar/)
  await expect(phone.front.getByText('林夏的夏天', { exact: true }).first()).toBeVisible()
  await phone.sees('简介：陪林夏走过的第四年，每一笔都公开')
  await expect(check).toBeHidden()
})

test('administrators can do only what the head permits, and nothing after they are removed', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/station/index')
  await passCheck(phone)
  await phone.tap('管理权限及操作记录')
  const row = phone.front.getByRole('table').first().getByRole('row', { name: /小满/ })
  // Row 0 is the heading, so `nth(1)` is the newest entry. As a lazy locator, it moves on to the
  // next entry whenever one is added.
  const log = phone.front.getByRole('table').last().getByRole('row')
  await expect(log.nth(1)).toContainText('新增权限：查看项目、安全提现')

  await phone.tap('新增')
  await phone.tap('确定提交')
  await phone.sees('添加管理员信息')
  const search = phone.front.getByRole('searchbox')
  // Part of a phone number finds nobody, so the search can't be used to list users. The full
  // number is needed.
  await search.fill('1380000')
  await search.press('Enter')
  await phone.sees('未找到该用户ID/手机号/用户名')
  await search.fill('13800000001')
  await search.press('Enter')
  await phone.tap('小满')
  await phone.front.getByRole('checkbox', { name: '查看财务' }).tap()
  await phone.tap('确定提交')
  await phone.tap('确认')
  await phone.sees('成功新增管理员。。。')
  await phone.isOn('pages/idols/station/power_index')
  // One permission was ticked above, so exactly one mark may appear in her row.
  await expect(row.getByRole('img', { name: '有权限' })).toHaveCount(1)
  await expect(log.nth(1)).toContainText('新增管理员')

  // The new administrator sees the figures, but can't open anything without the permission for it.
  const hers = await phoneOf('13800000001')
  await hers.open('/pages/mine/station/index')
  await passCheck(hers)
  await hers.sees('累计筹集：')
  const projects = hers.front.getByText('以林夏之名 · 山区小学的冬天')
  // The first two entries are refused for want of a permission. The third is refused because she
  // isn't the head, whatever her permissions are.
  for (const [entry, says] of [
    [/待提现：/, '您暂无权限查看'],
    [/安全提现/, '您暂无权限查看'],
    ['理事管理后台', '非后援站超管,无法申请.'],
  ] as const) {
    await hers.tap(entry)
    await hers.sees(says)
  }
  await hers.front.getByRole('button', { name: '编辑名称' }).tap()
  await hers.sees('您暂无该权限')
  // An absence check passes at once on a page that is still empty. It comes after the messages
  // above, when the page has long been in use.
  await expect(projects).toHaveCount(0)
  await hers.open('/pages/mine/station/idols')
  await hers.sees('暂无权限查看粉丝站发起的经费活动哟~')

  await phone.front.getByRole('checkbox', { name: '选择小满' }).tap()
  await phone.tap('修改')
  await phone.front.getByRole('checkbox', { name: '查看项目' }).tap()
  await phone.tap('确定提交')
  await phone.tap('确认')
  await phone.sees('成功修改管理员权限')
  await hers.reload()
  // The filter lets one project through and hides the running one, which shows both that the new
  // permission works and that the filter is applied.
  await hers.filter('搜索', '待提现')
  const running = hers.front.getByText('出道五周年 · 纪念画册')
  await expect(projects).toBeVisible()
  await expect(running).toHaveCount(0)
  // A filter has no effect until the user taps 确定.
  await hers.front.getByRole('button', { name: /^搜索：/ }).tap()
  await hers.tap('进行中')
  // Going back closes the filter without confirming it, so the choice just tapped must be dropped.
  await hers.goBack()
  await expect(running).toHaveCount(0)

  await phone.isOn('pages/idols/station/power_index')
  // The `$` makes sure that the entry ends here: the permission she already had must not be logged
  // as new again.
  await expect(log.nth(1)).toContainText(/新增权限：查看项目$/)
  // No checkbox is ticked before this tap. It relies on the row selected before the edit still
  // being selected on return.
  await phone.tap('删除')
  await phone.tap('确认')
  await phone.sees('删除成功')
  await expect(row).toHaveCount(0)
  await hers.reload()
  await hers.sees('您非粉丝站')
})

test('a new permission takes effect on a page that is already open', async ({ phone, phoneOf }) => {
  const hers = await phoneOf('13800000006')
  await hers.open('/pages/idols/waiting?id=1')
  await hers.tap('订单操作')
  await hers.sees('您暂无该权限')
  await hers.tap('数据统计')
  await hers.tap('下载物品明细清单')
  await hers.sees('您暂无该权限')
  await phone.signIn('13800000003')
  await phone.open('/pages/idols/station/power_edit?sid=801&index=2')
  await phone.front.getByRole('checkbox', { name: '订单退款' }).tap()
  await phone.front.getByRole('checkbox', { name: '下载订单' }).tap()
  await phone.tap('确定提交')
  await phone.tap('确认')
  await phone.sees('成功修改管理员权限')
  // Her page isn't reloaded after the change. This first tap gives it an occasion to notice the
  // new permission, and its outcome isn't checked. Once the page has settled, the second tap has
  // to succeed.
  await hers.tap('下载物品明细清单')
  await hers.settles()
  await hers.tap('下载物品明细清单')
  await hers.sees('文件打开成功')
  await hers.goBack()
  await hers.tap('订单操作')
  await hers.isOn('pages/idols/refund')
})

/** Marks the SMS check of the station administration as passed on this phone. */
const checked = (phone: Phone) =>
  phone.page.addInitScript(() =>
    localStorage.setItem('dzScode', JSON.stringify({ scode: 'checked', etime: Date.now() / 1000 })),
  )

test('a user who saves after somebody else has changed the same data sees a message', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn('13800000003')
  const other = await phoneOf('13800000003')
  // Each entry is a path and the steps that change and save the form there. The same steps run on
  // both phones, so both try to save the same kind of change.
  const forms: [path: string, type: (phone: Phone) => Promise<void>][] = [
    [
      '/pages/idols/bill/editBill?sid=801&id=7001',
      async (theirs) => {
        await theirs.fill({ 金额: '30' })
        await theirs.tap('保存')
      },
    ],
    [
      '/pages/idols/station/power_edit?sid=801&index=2',
      async (theirs) => {
        await theirs.front.getByRole('checkbox', { name: '订单退款' }).tap()
        await theirs.tap('确定提交')
        await theirs.tap('确认')
      },
    ],
    [
      '/pages/mine/station/index',
      async (theirs) => {
        await theirs.front.getByRole('dialog').getByRole('textbox').fill('每一笔都公开')
        await theirs.tap('确认')
      },
    ],
  ]
  for (const [path, type] of forms) {
    // Both phones load the form before either saves. That is what leaves `phone` with outdated
    // data once `other` has saved; opening the forms one after the other would cause no conflict.
    for (const theirs of [phone, other]) {
      // The init script runs in the browser on each later page load, before the app's own code, so
      // it has to be added before `open`. It also takes the time anew on each load, in seconds.
      await checked(theirs)
      await theirs.open(path)
      // The profile is edited in a popup, which has to be open before the other phone saves. The
      // other two paths are forms themselves.
      if (path.startsWith('/pages/mine')) {
        await theirs.front.getByRole('button', { name: '编辑简介' }).tap()
      }
      await theirs.settles()
    }
    await type(other)
    await other.sees(/成功/)
    await type(phone)
    await phone.sees('其他人刚刚修改过')
    // A saved form closes after a moment. The next page must not open while it does.
    if (path.includes('edit')) await other.isOn('pages/index/index')
  }
  // The page behind the popup shows the other text by now. The user can still save their own.
  await phone.tap('确认')
  await phone.sees('修改成功')
})

test('a station pays for a placement from a project, once all its supervisors agree', async ({
  phone,
  phoneOf,
  service,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/station/safety')
  await phone.front.getByRole('switch').tap()
  await phone.sees('安全提现已开启')

  const shop = await service.desk('resources')
  // Nine days ahead keeps the booking in the future whenever the test runs. The Swedish locale
  // gives year-month-day with dashes, which become the slashes that the reservation uses. The
  // fixed time zone avoids a different day on machines elsewhere.
  const day = new Date(Date.now() + 9 * 86_400_000)
    .toLocaleDateString('sv-SE', { timeZone: 'Asia/Shanghai' })
    .replaceAll('-', '/')
  const [shelter, other] = ['天河路 候车亭灯箱', '人民广场站 12 封灯箱']
  // The price of 1 stored here is deliberately not the real one: the payment page must show ¥85
  // all the same, so it doesn't rely on the cart's copy.
  const cart = [shelter, other].map((title) => ({
    id: shop.find(({ text }) => text.includes(title))!.id,
    title,
    price: 1,
    nums: 1,
    iscdate: 0,
    days: 1,
    remark: '',
    reserve: `${day}~${day}`,
  }))
  // Local storage belongs to the page's origin, so a page of the app must be open already, and the
  // cart page must be opened afterwards.
  await phone.page.evaluate(
    (entries) => localStorage.setItem('dzShopping', entries),
    JSON.stringify(cart),
  )
  await phone.open('/pages/resource/cart')
  const entry = phone.front.getByRole('article')
  // The other article stays unticked. After the payment it must be the one thing left in the cart.
  await entry.filter({ hasText: shelter }).getByRole('checkbox').tap()
  await phone.tap('结算')
  await phone.tap('我的钱包')
  await phone.tap('立即支付')
  await phone.isOn('pages/mine/station/pay')
  await phone.sees('¥85')
  // Goes through the refusals in turn: no project chosen, then a project with too little money,
  // then one that can pay.
  await phone.tap('结算')
  await phone.sees('请选择付款项目')
  await phone.tap('见面会手灯 · 免费派发')
  await phone.tap('结算')
  await phone.sees('该项目的可用金额不足')
  await phone.tap('二号线地铁拉手 · 一周年')
  await phone.tap('结算')
  await phone.tap('确定')
  await phone.sees('下单成功,等待管理员审核')
  await phone.isOn('pages/mine/order')
  await phone.front.getByText('查看详情').first().tap()
  await phone.sees('钱包支付(提现审核通过自动完成付款)')

  // Both supervisors have to agree. The order isn't looked at between them, and money moves only
  // in the operator's step that follows.
  for (const number of ['13800000005', '13800000006']) {
    const theirs = await phoneOf(number)
    await checked(theirs)
    await theirs.open('/pages/mine/station/index')
    // The count stands beside the label rather than inside it, so the check climbs two elements to
    // the surrounding entry.
    await expect(theirs.front.getByText('安全提现').last().locator('../..')).toContainText('1')
    await theirs.front.getByText('安全提现').last().tap()
    await theirs.tap(/提现金额：/)
    await theirs.sees('¥85')
    await theirs.tap('通过')
    await theirs.tap('确认')
    await theirs.sees('审核通过')
    await expect(theirs.front.getByRole('button', { name: '拒绝' })).toHaveCount(0)
    await theirs.page.close()
  }
  // The order is expected to be paid after the operator has paid out the withdrawal, not merely
  // after the approvals.
  const asked = (await service.desk('withdrawals')).find(({ text }) => text.includes('经费'))
  await service.operate('withdrawals', '打款', { id: asked!.id })
  await phone.reload()
  await phone.sees('已付款')
  await phone.open('/pages/resource/cart')
  await expect(entry).toHaveCount(1)
  await expect(entry).toContainText(other)

  // For the next payment, one refusal is enough to stop it.
  await entry.getByRole('checkbox').tap()
  await phone.tap('结算')
  await phone.tap('我的钱包')
  await phone.tap('立即支付')
  // The project that paid for the first order is no longer offered, so a different one has to pay
  // this time.
  await expect(phone.front.getByText('二号线地铁拉手 · 一周年')).toHaveCount(0)
  await phone.tap('以林夏之名 · 山区小学的冬天')
  await phone.tap('结算')
  await phone.tap('确定')
  await phone.isOn('pages/mine/order')
  // Being lazy, this finds the first article again after the reload at the end. It stays the same
  // order because nothing is ordered in between.
  const order = phone.front.getByRole('article').first()
  await expect(order).toContainText('待付款')
  const theirs = await phoneOf('13800000005')
  await theirs.open('/pages/mine/station/safety')
  await theirs.tap(/提现金额：/)
  await theirs.tap('拒绝')
  await theirs.front.getByPlaceholder('请输入拒绝理由').fill('换一块便宜的屏吧')
  // The page can't load the decision, but doesn't ask for it again.
  await theirs.interceptNext('**/idols/deposit', (route) => route.abort())
  // The failing request is set up before this tap, because the page asks for the withdrawal again
  // right after the decision. The refuse button must vanish even though that answer never arrives.
  await theirs.tap('确认')
  await theirs.sees('拒绝通过')
  await expect(theirs.front.getByRole('button', { name: '拒绝' })).toHaveCount(0)
  await theirs.goBack()
  await expect(theirs.front.getByText(/提现金额：/)).toHaveCount(0)
  await phone.reload()
  await expect(order).toContainText('交易关闭')
})

test('a project whose money has been withdrawn in the meantime cannot pay for a placement', async ({
  phone,
  phoneOf,
  service,
}) => {
  // The `!` silences the compiler only. If no row contains the title, reading `id` from the result
  // fails the test.
  const rowOf = async (desk: string, title: string) =>
    (await service.desk(desk)).find(({ text }) => text.includes(title))!
  const { id } = await rowOf('resources', '天河路 候车亭灯箱')
  const item = { id, title: '候车亭', price: 85, nums: 1, iscdate: 0, days: 1, remark: '' }
  const purchase = { amount: 85, items: [{ ...item, reserve: '2049/05/20~2049/05/20' }] }
  await phone.signIn('13800000003')
  await phone.open()
  // Puts the purchase where the payment page looks for it, which skips the cart. The app has to be
  // open first, since storage belongs to its origin.
  await phone.page.evaluate(
    (entry) => localStorage.setItem('stationpay', entry),
    JSON.stringify(purchase),
  )
  await phone.open('/pages/mine/station/pay?type=resource')
  const project = phone.front.getByText('舞台同款耳返 · 竞拍')
  // The project is chosen while it still has the money. The page then holds an outdated amount
  // when the second phone withdraws it.
  await project.tap()

  const other = await phoneOf('13800000003')
  await other.open(`/pages/idols/withdraw?id=${(await rowOf('projects', '舞台同款耳返')).id}`)
  await other.front.getByPlaceholder('请填写提现的资金用途').fill('场地费')
  // The server carries out the request, but the page never gets the answer. The next submission
  // shows this: it reports that the earlier one went through and isn't repeated.
  await other.loseAnswer('**/deposit/dodeposit')
  await other.tap('提交')
  await other.sees('提现申请出现异常,请稍后再试.')
  await other.tap('提交')
  await other.sees('刚才那次已经成功，没有重复提交')
  // The refusal has to come from the server, as the page still offered the project. Afterwards the
  // dialog closes and the project leaves the list.
  await phone.tap('结算')
  await phone.tap('确定')
  await phone.sees('该项目的可用金额不足')
  await expect(phone.page.getByRole('dialog')).toHaveCount(0)
  await expect(project).toHaveCount(0)
  // The form has reported the lost response itself, so no failure page has opened over it.
  await other.isOn('pages/idols/withdraw')
})

test('a station has to confirm a changed price, and a lost response never charges two projects', async ({
  phone,
  service,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/benefit/detail?id=8')
  // Stops with the confirmation dialog open, so that the caller can change the price or break the
  // connection before tapping 确定.
  const payFor = async (sum: string) => {
    await phone.tap('公益捐赠')
    await phone.tap('确定')
    await phone.tap('我的钱包')
    await phone.front.getByLabel('关联明星').tap()
    await phone.tap('林夏')
    await phone.tap('确认')
    await phone.fill({ 邮箱地址: 'linxia@zelvo.example' })
    await phone.tap('立即支付')
    await phone.isOn('pages/mine/station/pay')
    await phone.sees(sum)
    await phone.tap('舞台同款耳返 · 竞拍')
    await phone.tap('结算')
  }
  await payFor('¥20')
  const { id } = (await service.desk('prices')).find(({ text }) => text.startsWith('山区图书角'))!
  // The price rises from ¥20 to ¥30 while the dialog still shows the old sum. Confirming must
  // therefore charge nothing and lead back to the start.
  await service.operate('prices', '涨价', { id })
  await phone.tap('确定')
  await phone.sees('价格有变动，请确认后重新付款')
  await phone.isOn('pages/benefit/detail')

  await payFor('¥30')
  await phone.loseAnswer('**/benefit/order/build')
  await phone.tap('确定')
  // The order exists although its answer was lost, so the app leads to the orders, where it is
  // listed first, instead of letting the user try another project.
  await phone.sees('未收到下单结果')
  await phone.isOn('pages/mine/order')
  await expect(phone.front.getByRole('article').first()).toContainText('山区图书角')
  // Going back skips the payment page. Otherwise the user could choose a second project and pay
  // twice.
  await phone.goBack()
  await phone.isOn('pages/benefit/detail')
})

test('the head chooses supervisors among the administrators, and at least two are required', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/station/safety')
  await phone.tap('监督员管理编辑')
  await phone.tap('新增')
  await phone.tap('确认')
  await phone.sees('请选择监督人')
  // This administrator has no phone number bound, which rules them out as a supervisor.
  await phone.front.getByRole('checkbox', { name: /拾光/ }).tap()
  await phone.tap('确认')
  await phone.sees('管理员[拾光]未绑定手机号，无法设置为监督人')
  await phone.tap('取消')
  await phone.front.getByRole('checkbox', { name: /阿柚/ }).tap()
  await phone.tap('删除')
  await phone.tap('确认')
  await phone.sees('安全监督人设置成功')
  await phone.goBack()
  // One of the two rows is the heading, which leaves a single supervisor. The switch asks for two,
  // so it has to refuse and stay off.
  await expect(phone.front.getByRole('row')).toHaveCount(2)
  await phone.front.getByRole('switch').tap()
  await phone.sees('至少增加2个监督人且需要绑定实名认证')
  await expect(phone.front.getByRole('switch')).toHaveAttribute('aria-checked', 'false')
})

test('a new supervisor has to accept the agreement and pass a face scan', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn('13800000002')
  await phone.open()
  await phone.sees('粉丝俱乐部')
  const head = await phoneOf('13800000003')
  await head.open('/pages/idols/station/power_edit?sid=801')
  await head.front.getByRole('searchbox').fill('一只栗子')
  await head.front.getByRole('searchbox').press('Enter')
  await head.front.getByRole('dialog').getByText('一只栗子').tap()
  // The anchor and the trailing space pick the checkbox whose name starts with exactly this
  // permission, not one that mentions it later.
  await head.front.getByRole('checkbox', { name: /^安全提现 / }).tap()
  await head.tap('确定提交')
  await head.tap('确认')
  await head.sees('成功新增管理员。。。')
  await head.open('/pages/idols/station/safety')
  await head.tap('新增')
  await head.front.getByRole('checkbox', { name: /一只栗子/ }).tap()
  await head.tap('确认')
  await head.sees('安全监督人设置成功')

  // The new supervisor has been signed in all the time, and follows the link in the notification.
  await phone.follow('/pages/idols/station/audit_financeStaff')
  await phone.sees('未进行人脸检测')
  await phone.tap('立即参与人脸采集')
  await phone.sees('请同意安全提现监督协议')
  await phone.front.getByRole('checkbox').tap()
  await phone.tap('立即参与人脸采集')
  await phone.isOn('pages/identity-user')
  // The dialogs of the plug-ins lie over the whole app, so they are looked up on the page rather
  // than in `phone.front`.
  const plugin = (name: string) => phone.page.getByRole('dialog', { name, exact: true })
  await plugin('身份证识别').getByText('完成').tap()
  await phone.sees('身份证确认')
  // The first tap after a plug-in has closed is ignored, and the button is disabled for a moment.
  await phone.tap('下一步')
  await phone.tap('下一步')
  await plugin('身份证识别').getByText('完成').tap()
  await plugin('人脸核身').getByText('完成').tap()
  await phone.isOn('pages/idols/station/audit_financeStaff')
  await expect(phone.front.getByText('未进行人脸检测')).toHaveCount(0)
  // The two supervisors from before have passed already, so the new one makes three.
  await expect(phone.front.getByText('已通过人脸检测')).toHaveCount(3)

  await head.front.getByRole('checkbox', { name: /一只栗子/ }).tap()
  await head.tap('删除')
  await head.tap('确认')
  await head.sees('安全监督人设置成功')
  await expect(head.front.getByText('一只栗子')).toHaveCount(0)
  await checked(head)
  await head.open('/pages/mine/station/index')
  // An init script has no effect on a document that is already loaded. The reload makes sure that
  // it has run.
  await head.reload()
  await head.tap(/安全提现\s*\(未开启\)/)
  await head.toggleSwitch('安全提现')
  await head.sees('安全提现已开启')
  await head.goBack()
  await head.sees('福利社')
  // The settings page was open behind the switch all along, so it must update its label on return
  // without a reload.
  await expect(head.front.getByText('(未开启)')).toHaveCount(0)
})

test('a user who cannot reach the head of a station applies to replace them, with six proofs', async ({
  phone,
  phoneOf,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/helpcenter/index')
  await phone.tap('粉丝站怎么更换站长？')
  await phone.tap('查看换届步骤')
  await phone.isOn('pages/idols/station/changeUser')
  const search = phone.front.getByRole('searchbox')
  // Two characters are refused, while the four typed next are accepted and completed to the full
  // name of the station.
  await search.fill('林夏')
  await search.press('Enter')
  await phone.sees('输入的关键词长度应该大于3个字符')
  await search.fill('林夏应援')
  await search.press('Enter')
  await expect(search).toHaveValue('林夏应援站')
  // Hides the imported helper of the same name within this test. The path is relative, so the
  // tests have to be run from the project's root folder.
  const picture = 'public/static/image/logo.png'
  // Records each upload as it is sent, which allows checking both when uploads happen and how many
  // there are.
  const uploads: string[] = []
  phone.page.on('request', (request) => {
    if (request.url().includes('upfile')) uploads.push(new URL(request.url()).pathname)
  })
  for (const place of [0, 1, 2, 3, 4, 5]) {
    // With five of six pictures chosen, submitting is refused and nothing may have been sent:
    // choosing a picture doesn't upload it yet.
    if (place === 5) {
      await phone.tap('确认提交')
      await phone.sees('请上传身份证手持照图片')
      expect(uploads).toEqual([])
    }
    const asked = phone.page.waitForEvent('filechooser')
    // A filled place offers to view its picture instead of uploading one, so the first upload
    // button left is the next empty place.
    await phone.front.getByRole('button', { name: /^上传/ }).first().tap()
    await (await asked).setFiles(picture)
    await expect(phone.front.getByRole('button', { name: '查看图片' })).toHaveCount(place + 1)
  }
  await phone.tap('确认提交')
  await phone.sees('提交成功')
  // Exactly six uploads prove that the refused attempt caused none and that no picture was sent
  // twice.
  expect(uploads).toEqual(Array(6).fill('/upfile/media'))
  const [request] = await service.desk('handovers')
  await service.operate('handovers', '通过', { id: request!.id })
  await checked(phone)
  await phone.open('/pages/mine/station/index')
  // The check is marked as passed when a document loads, so the page is loaded again after
  // `checked`.
  await phone.reload()
  await phone.sees('管理权限及操作记录')
  const before = await phoneOf('13800000003')
  await before.page.goto(`${service.url}/#/pages/mine/station/index`)
  // The approval works both ways: the new head gets the settings, and the former one loses them.
  await before.sees('您非粉丝站')
})

test('fans can see how trustworthy a station is, and only its members can open the settings', async ({
  phone,
  service,
  phoneOf,
}) => {
  await phone.signIn('13800000002')
  await phone.open('/pages/idols/detail?id=1')
  // The ranking contains the station's name, too.
  await phone.front.locator('.who', { hasText: '林夏应援站' }).tap()
  await phone.isOn('pages/idols/station/order')
  await expect(phone.front.getByRole('img', { name: '信用优秀' })).toBeVisible()
  await phone.tap('+订阅')
  await phone.sees('已订阅')
  await phone.sees('订阅 2')

  await phone.front.getByRole('button', { name: '真爱值详情' }).tap()
  const scale = phone.front.locator('.scale b')
  await expect(scale).toHaveText('799')
  // One point is enough to cross a limit: 799 counts as 优秀 and 800 as 极好. The pages already open
  // have to follow the change.
  await service.operate('scores', '记分', { id: 801, title: '微博持续更新' })
  await phone.tap('历史记录')
  await expect(scale).toHaveText('800')
  const newest = phone.front.getByRole('article').first()
  await expect(newest).toContainText('+1')
  await expect(newest).toContainText('800分')
  await phone.goBack()
  await expect(phone.front.getByRole('img', { name: '信用极好' })).toBeVisible()
  // The project's page shows the grade as well, and must not lag behind the station's page.
  await phone.tap('林夏 25 岁生日 · 地铁灯箱应援')
  await expect(phone.front.getByRole('img', { name: '信用极好' })).toBeVisible()

  const head = await phoneOf('13800000003')
  await head.open('/pages/mine/station/safety')
  await head.toggleSwitch('安全提现')
  await head.sees('安全提现已开启')
  await head.open('/pages/idols/station/score?id=801')
  await head.sees('2人')
  await head.tap('财务监督员')
  await head.isOn('pages/mine/station/index')
  await phone.open('/pages/idols/station/score?id=801')
  await phone.sees('2人')
  await phone.tap('财务监督员')
  // This could pass before a late navigation starts. The next tap closes that gap, as it needs an
  // entry of this same page.
  await phone.isOn('pages/idols/station/score')
  await phone.tap('45条')
  await phone.isOn('pages/idols/bill/index')
})

test('a score that does not load is not shown as a bad one', async ({ phone }) => {
  const path = '**/idols/sitelevel/stats'
  // Unlike `interceptNext`, this fails each matching request until `restore` is called, so the
  // page's own repeated attempts can't succeed.
  const restore = await phone.intercept(path, (route) => route.abort())
  await phone.open('/pages/idols/station/order?id=10086203')
  await phone.sees('真爱值没有加载成功')
  // Searches the whole page, not just the one in front, so a grade can't show up anywhere while
  // the score is unknown.
  await expect(phone.page.getByAltText(/^信用/)).toHaveCount(0)
  restore()
  await phone.tap('重试')
  await expect(phone.front.getByRole('img', { name: '信用优秀' })).toBeVisible()
})

test('a station ships the items that fans have exchanged, once it knows the address', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/station/index')
  await passCheck(phone)
  const toSend = phone.front.getByRole('button', { name: /福利社/ })
  await expect(toSend).toContainText('2')
  await toSend.tap()
  await phone.tap(/待发货物品：/)
  await phone.tap('上传物流')
  const number = phone.front.getByPlaceholder('请输入快递单号')
  await number.fill('SF20261223')
  await phone.tap('确定')
  await phone.sees('请选择快递公司')
  // The refusal for the missing company must not cost the user the number already typed.
  await expect(number).toHaveValue('SF20261223')
  await phone.front.getByPlaceholder('请选择快递公司').tap()
  await phone.page.getByRole('button', { name: '顺丰速运', exact: true }).tap()
  await phone.tap('确定')
  // The tracking page opens in a new window. Waiting has to start before the tap, or the event
  // could be missed.
  const opened = phone.page.waitForEvent('popup')
  await phone.tap('SF20261223')
  await expect((await opened).getByText('顺丰速运 SF20261223')).toBeVisible()
  await phone.goBack()
  await phone.goBack()
  // One of the two items has been shipped, so the count must drop on return, without a reload.
  await expect(toSend).toContainText('1')

  // This administrator passes the SMS check like anyone else, but still needs the permission for
  // the items.
  const finance = await phoneOf('13800000005')
  await finance.open('/pages/mine/station/index')
  await passCheck(finance)
  await finance.tap('福利社')
  await finance.sees('您暂无权限查看')
})
