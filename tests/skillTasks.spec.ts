import { expect, test, TYPED, type Phone } from './phone'

const FAN = '13800000001'
const CHESTNUT = '13800000002'
const STATION = '13800000003'
const PLANETS = '13800000004'

const CONSOLE = '/pages/skill/order'
const row = (phone: Phone, title: string) =>
  phone.front.getByRole('article').filter({ hasText: title }).first()
const tap = (phone: Phone, title: string, button: string) =>
  row(phone, title).getByRole('button', { name: button, exact: true }).tap()
const sheet = (phone: Phone) => phone.front.getByRole('dialog').last()

/** Publishes a design task. Ends on the console page. */
async function post(phone: Phone, title: string, price: string, about = `竖版\n${TYPED}`) {
  await phone.open('/pages/skill/apply_task')
  await phone.pickCroppedPicture('封面图')
  await phone.front.getByPlaceholder('请将您的技能任务的描述说明清').fill(about)
  await phone.fill({ 标题: title, 预付金额: price })
  await phone.tap('发布')
  await phone.sees('请选择任务标签')
  await phone.tap('海报设计')
  await phone.tap('发布')
  await phone.sees('发布成功,请支付预付款上架哟.')
  await phone.isOn('pages/skill/order')
}

async function pay(phone: Phone, sum: string) {
  await expect(phone.page.getByRole('dialog', { name: '支付宝' })).toContainText(sum)
  await phone.pay('完成')
  await phone.isOn('pages/paysuccess')
}

test('a user hires somebody for a task, who is paid once the work is accepted', async ({
  phone: owner,
  phoneOf,
}) => {
  test.slow()
  await owner.signIn(FAN)
  await post(owner, '演唱会海报', '100')
  await tap(owner, '演唱会海报', '支付定金上架')
  await owner.tap('技能卡')
  await owner.tap('十元代金卡')
  await owner.tap('确认使用')
  await owner.tap('立即支付')
  await pay(owner, '90.00')
  await owner.goBack()
  await expect(row(owner, '演唱会海报')).toContainText('已付款：¥100')
  await expect(row(owner, '演唱会海报')).toContainText(TYPED)

  const shopless = await phoneOf(CHESTNUT)
  await shopless.open('/pages/skill/index_task')
  await shopless.tap('演唱会海报')
  await shopless.tap('接受任务')
  await shopless.sees('您当前未添加技能服务,不能接受任务哟')

  const worker = await phoneOf(STATION)
  await worker.open('/pages/skill/index_task')
  await worker.tap('演唱会海报')
  await worker.sees(TYPED)
  await worker.tap('接受任务')
  await worker.sees('您已接受任务,请耐心等待接收方确认哟.')
  await expect(worker.front.getByRole('button', { name: '已接受' })).toBeDisabled()

  await owner.open('/pages/skill/index_task')
  await owner.tap('演唱会海报')
  await owner.tap('查看候选人')
  await owner.tap('查看')
  await owner.tap('确认聘用TA')
  await owner.tap('确定')
  await owner.sees('被选人')
  await owner.tap('确认')
  await owner.sees('请输入补充金额')
  await owner.front.getByLabel('补充金额').fill('20')
  await owner.tap('确认')
  await owner.tap('立即支付')
  await pay(owner, '20.00')
  await owner.goBack()
  await owner.isOn('pages/skill/detail_task')
  await owner.sees('联系执行人')

  await worker.open(CONSOLE)
  await tap(worker, '演唱会海报', '确认服务')
  await worker.tap('确定')
  await expect(row(worker, '演唱会海报').getByText('确认服务')).toHaveCount(0)

  await owner.open(CONSOLE)
  await tap(owner, '演唱会海报', '验收付款')
  await expect(row(owner, '演唱会海报').getByText('支付余款')).toHaveCount(0)
  await owner.tap('确定')
  await owner.sees('成功确认服务')
  await tap(owner, '演唱会海报', '评分')
  await sheet(owner).getByRole('radio', { name: '4分' }).tap()
  await owner.tap('确定')
  await owner.sees('完成评分')
  await expect(row(owner, '演唱会海报').getByText('已完成')).toBeVisible()

  await worker.open('/pages/mine/wallet')
  await worker.tap('金额流水')
  await worker.sees('技能任务「演唱会海报」')
  await worker.sees('+¥120')
})

test('a refund for a task is paid when the other side agrees', async ({ phone, phoneOf }) => {
  await phone.signIn(FAN)
  await phone.open(CONSOLE)
  await tap(phone, '生日立牌图', '申请退款')
  await phone.isOn('pages/mine/refund')
  await phone.front.getByRole('radio').first().tap()
  await phone.front.getByPlaceholder('请描述您的退款理由').fill('一周没有消息')
  await phone.tap('提交')
  await phone.sees('退款申请提交成功')
  await phone.isOn('pages/skill/order')
  await expect(row(phone, '生日立牌图').getByText('退款中')).toBeVisible()

  const worker = await phoneOf(PLANETS)
  await worker.open(CONSOLE)
  await tap(worker, '生日立牌图', '退款进度')
  await worker.tap('退款')
  await worker.tap('同意')
  await worker.sees('退款成功！')

  await phone.open(CONSOLE)
  await expect(row(phone, '生日立牌图').getByText('已退款')).toBeVisible()
  await expect(row(phone, '生日立牌图').getByRole('button')).toHaveText(['联系对方'])
})

test('a user can still pay a cancelled deposit, from the task or from its order', async ({
  phone,
}) => {
  await phone.signIn(FAN)
  await phone.open(CONSOLE)
  await tap(phone, '生日手账内页', '支付定金上架')
  await phone.tap('立即支付')
  await phone.pay('取消')
  await phone.sees('支付已取消')
  await phone.goBack()
  await expect(row(phone, '生日手账内页').getByText('支付定金上架')).toBeVisible()

  await phone.open('/pages/mine/order')
  await phone.front.getByText('查看详情').first().tap()
  await phone.isOn('pages/skill/order_detail')
  await phone.sees('待付款')
  await phone.tap('重新付款¥80')
  await phone.tap('立即支付')
  await pay(phone, '80.00')
  await phone.open(CONSOLE)
  await expect(row(phone, '生日手账内页')).toContainText('已付款：¥80')
  await tap(phone, '生日手账内页', '重新编辑')
  await phone.tap('重新发布')
  await phone.sees('任务已保存')

  await phone.open(CONSOLE)
  await tap(phone, '生日手账内页', '重新编辑')
  await phone.fill({ 预付金额: '100' })
  await phone.tap('重新发布')
  await phone.sees('请支付预付款上架哟')
  // An owner who doesn't want to pay the rest can get the deposit back.
  await phone.open(CONSOLE)
  await tap(phone, '生日手账内页', '申请退款')
  await phone.front.getByRole('radio').first().tap()
  await phone.front.getByPlaceholder('请描述您的退款理由').fill('预算不够')
  await phone.tap('提交')
  await phone.sees('退款申请提交成功')
  await phone.isOn('pages/skill/order')
  await expect(row(phone, '生日手账内页')).toContainText('已付款：¥0')
})

test('a user can choose among all candidates, except those whose shop has closed', async ({
  phone,
  phoneOf,
}) => {
  await phone.signIn(FAN)
  await phone.open('/pages/mine/skill?type=1')
  await tap(phone, '25 岁生日主海报', '选择候选人')
  await phone.sees(/有9名候选人/)
  await expect(phone.front.getByRole('button', { name: '查看', exact: true })).toHaveCount(9)
  await expect(phone.front.getByText('确认', { exact: true })).toHaveCount(0)
  await tap(phone, '林夏应援站', '查看')

  const seller = await phoneOf(STATION)
  await seller.open('/pages/mine/skill')
  await seller.tap('下架服务')
  await seller.tap('确定')
  await seller.sees('技能服务已下架,目前无法为他人提供技能服务了哟')
  await phone.tap('确认聘用TA')
  await phone.tap('确定')
  await phone.sees('TA的技能服务已下架')
  await phone.tap('取消')
  await expect(phone.front.getByRole('button', { name: '未上架' })).toBeDisabled()
  await phone.goBack()
  await phone.sees(/有8名候选人/)
  await phone.open(`/pages/skill/list?s=${encodeURIComponent('应援视频剪辑')}`)
  await phone.sees('暂无数据')
})

test('a long description scrolls in its card, and back without pulling down the list', async ({
  phone,
}) => {
  await phone.signIn(FAN)
  await post(phone, '演唱会海报', '100', '竖版，留出标题的位置\n'.repeat(100))
  await expect(
    row(phone, '演唱会海报').getByRole('button', { name: '支付定金上架' }),
  ).toBeInViewport()
  const text = row(phone, '演唱会海报').getByText('竖版')
  const top = async () => (await text.boundingBox())!.y
  const start = await top()
  await text.evaluate((words) => words.parentElement!.scrollTo(0, 100))
  expect(await top()).toBe(start - 100)
  await phone.swipe([180, start + 20], [180, start + 220])
  await expect.poll(top).toBe(start)
})
