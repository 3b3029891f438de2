import { expect, picture, test } from './phone'

test('a fan submits proof of a donation made elsewhere, and her star gets points once staff approve it', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open('/pages/benefit/star?id=1')
  await phone.tap('上传我的公益凭证')
  await phone.isOn('pages/benefit/upload')
  const field = (label: string) => phone.front.getByLabel(label, { exact: true })
  await expect(field('相关明星')).toHaveValue('林夏')
  const choose = async (label: string, choice: string) => {
    await field(label).tap()
    await phone.page.getByRole('dialog', { name: label }).getByText(choice, { exact: true }).tap()
  }

  await field('公益项目').tap()
  await phone.sees('请先选择公益类型')
  await choose('公益类型', '动物保护')
  await choose('公益组织', '新增公益组织')
  await phone.fill({ 公益单位: '星海护鲸', 联系方式: '@星海护鲸' })
  await phone.front.getByPlaceholder('项目名称').fill('净滩日')
  const arrive = await phone.holdAnswer('**/benefit/gysite/doprojects')
  await phone.tap('确定')
  // The user cancels and enters another organisation. The late response must not change that entry.
  await phone.tap('取消')
  await choose('公益组织', '新增公益组织')
  await phone.fill({ 公益单位: '蓝湾净滩' })
  arrive()
  await phone.sees('提交成功')
  await expect(field('公益单位')).toHaveValue('蓝湾净滩')
  await phone.tap('取消')
  await choose('公益组织', '星海护鲸')
  await choose('公益项目', '净滩日')

  await choose('捐赠', '物品')
  await phone.front.getByPlaceholder('如:包狗粮50KG').fill('包狗粮50KG')
  await phone.front.getByPlaceholder('添加简介,不少于4个字').fill('周末送到了海边')
  const stored = phone.page.waitForResponse('**/upfile/main')
  await phone.pickFiles('添加图片', [await picture(), await picture()])
  await stored
  await expect(phone.front.getByText('2/9')).toBeVisible()
  // The proof is saved, but the response is lost. A corrected retry must not count as a second donation.
  await phone.loseAnswer('**/gysite/docertify')
  await phone.tap('上传凭证')
  await phone.sees('目前网络拥堵,请重试哟!')
  await phone.front.getByPlaceholder('添加简介,不少于4个字').fill('周末送到了海边的救助站')
  await phone.tap('上传凭证')
  await phone.sees('之前已经提交成功，这次的修改没有生效')

  await phone.isOn('pages/benefit/star')
  const proof = phone.front.getByRole('article').filter({ hasText: '净滩日' })
  await expect(proof.getByText('待核验')).toBeVisible()
  await expect(proof.getByRole('button')).toHaveCount(0)

  const score = phone.front.getByText('累计获得')
  const before = parseInt((await score.textContent())!.replace(/\D/g, ''))
  const id = (await service.desk('proofs')).find(({ text }) => text.includes('净滩日'))!.id
  await service.operate('proofs', '通过', { id })
  await phone.open('/pages/benefit/list_star')
  await expect(phone.front.getByRole('button', { name: '林夏' })).toContainText(String(before + 20))
})

test('anybody can open a certificate, but not a proof that is still in review', async ({
  phone,
  service,
}) => {
  const proofs = await service.desk('proofs')
  const idOf = (words: RegExp) => proofs.find(({ text }) => words.test(text))!.id
  await phone.open(`/pages/benefit/detail_star?id=${idOf(/^已核验/)}`)
  await phone.sees('感谢您的无私贡献')
  await expect(phone.front.getByRole('button', { name: '查看大图' })).toHaveCount(2)
  await phone.open(`/pages/benefit/detail_star?id=${idOf(/^待核验/)}`)
  await phone.sees('该凭证正在核验')
})

test('a list of proofs returns to its top when the user chooses another category', async ({
  phone,
}) => {
  await phone.open('/pages/benefit/user?id=1')
  const proofs = phone.front.getByRole('article')
  await proofs.last().scrollIntoViewIfNeeded()
  await phone.front.getByRole('button', { name: '动物保护' }).tap()
  await phone.settles()
  const head = (await phone.front.locator('header.head').boundingBox())!
  await expect
    .poll(async () => (await proofs.first().boundingBox())?.y)
    .toBeGreaterThanOrEqual(head.y + head.height)
})

test('a search for a star applies to both rankings', async ({ phone }) => {
  await phone.open('/pages/benefit/list_star')
  const stars = phone.front.getByRole('button', { name: /林夏|沈星禾/ })
  await expect(stars).toHaveCount(2)
  const search = phone.front.getByPlaceholder('搜索明星')
  await search.fill('沈')
  await search.press('Enter')
  await expect(stars).toHaveText(/沈星禾/)
  await phone.tap('飙升')
  await expect(stars).toHaveText(/沈星禾/)
  await search.fill('')
  await search.press('Enter')
  await expect(stars).toHaveCount(2)
})
