import { expect, test, type Phone } from './phone'

/** Passes the check that stands before the administration of a station. */
async function passCheck(phone: Phone) {
  const check = phone.page.getByRole('dialog', { name: '短信验证' })
  await check.getByPlaceholder('验证码').fill(await phone.getSmsCode())
  await check.getByRole('button', { name: '确定' }).tap()
  await expect(check).toBeHidden()
}

test('the head of a station passes the check and changes how it presents itself', async ({
  phone,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/station/index')
  const check = phone.page.getByRole('dialog', { name: '短信验证' })
  await expect(check).toBeVisible()
  await phone.page.touchscreen.tap(180, 780)
  await passCheck(phone)

  const typed = phone.front.getByRole('textbox')
  await phone.front.getByRole('button', { name: '编辑名称' }).tap()
  await expect(typed).toHaveValue('林夏应援站')
  await typed.fill(' ')
  await phone.tap('确认')
  await phone.sees('请输入新昵称')
  await typed.fill('林夏的夏天')
  await phone.tap('确认')
  await phone.sees('修改成功')
  await phone.give('更换头像', {
    name: 'summer.png',
    mimeType: 'image/png',
    buffer: Buffer.from(
      'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==',
      'base64',
    ),
  })
  await phone.page.getByRole('button', { name: '确定' }).tap()
  await phone.sees('修改成功')

  await phone.page.reload()
  await expect(phone.front.getByText('林夏的夏天', { exact: true }).first()).toBeVisible()
  await phone.sees('简介：陪林夏走过的第四年,每一笔都公开')
  await expect(check).toBeHidden()
})

test('administrators come as far as the head lets them, and no further once they are gone', async ({
  phone,
  meet,
}) => {
  await phone.signIn('13800000003')
  await phone.open('/pages/mine/station/index')
  await passCheck(phone)
  await phone.tap('管理权限及操作记录')
  const row = phone.front.getByRole('table').first().getByRole('row', { name: /小满/ })
  const log = phone.front.getByRole('table').last().getByRole('row')
  await expect(log.nth(1)).toContainText('修改权限')

  await phone.tap('新增')
  await phone.tap('确定提交')
  await phone.sees('添加管理员信息')
  const search = phone.front.getByRole('searchbox')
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
  await expect(row.getByRole('img', { name: '有权限' })).toHaveCount(1)
  await expect(log.nth(1)).toContainText('新增管理员')

  // She sees the figures, and nothing that she has no right for.
  const hers = await meet('13800000001')
  await hers.open('/pages/mine/station/index')
  await passCheck(hers)
  await hers.sees('累计筹集：')
  const projects = hers.front.getByText('以林夏之名 · 山区小学的冬天')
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
  await expect(projects).toHaveCount(0)
  await hers.open('/pages/mine/station/idols')
  await hers.sees('暂无权限查看粉丝站发起的经费活动哟~')

  await phone.front.getByRole('checkbox', { name: '选择小满' }).tap()
  await phone.tap('修改')
  await phone.front.getByRole('checkbox', { name: '查看项目' }).tap()
  await phone.tap('确定提交')
  await phone.tap('确认')
  await phone.sees('成功修改管理员权限')
  await hers.page.reload()
  await hers.filter('搜索', '待提现')
  await expect(hers.front.locator('button.card')).toHaveCount(1)
  await expect(projects).toBeVisible()
  // What is chosen without 确定 counts for nothing.
  await hers.tap('搜索')
  await hers.tap('进行中')
  await hers.page.goBack()
  await expect(hers.front.locator('button.card')).toHaveCount(1)

  await phone.isOn('pages/idols/station/power_index')
  await phone.tap('删除')
  await phone.tap('确认')
  await phone.sees('删除成功')
  await expect(row).toHaveCount(0)
  await hers.page.reload()
  await hers.sees('您非粉丝站')
})
