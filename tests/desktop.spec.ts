import { expect, test } from './phone'

test.use({ hasTouch: false, isMobile: false })

test('a new user completes the guide and signs in with a mouse and a keyboard', async ({
  phone,
  service,
}) => {
  const { page, front } = phone
  await page.goto(service.url)
  await front.getByText('跳过').click()
  const next = front.getByRole('button', { name: '下一步' })
  const isShown = (title: string) => expect(front.getByText(title)).toBeInViewport({ ratio: 1 })
  await isShown('加入他的社区')
  await page.keyboard.press('Enter')
  await isShown('一起应援')
  await next.click()
  await isShown('经费看得见')
  await page.keyboard.press('Space')
  await isShown('集市与商城')
  await next.click()
  await isShown('攒下 Kiv币')
  await page.keyboard.press('Enter')

  await page.getByRole('navigation').getByText('我的').click()
  await front.getByText('立刻登录').click()
  await phone.isOn('pages/signin/login')
  await phone.fill({ 账号: '13800000001', 密码: 'zelvo123' })
  const terms = front.getByRole('checkbox')
  await terms.press('Space')
  await expect(terms).toBeChecked()
  await terms.press('Enter')
  await phone.isOn('pages/mine/index')
  await phone.sees('小满')
})

test('the operator page keeps typed text after a refusal and while its desks change', async ({
  page,
  service,
}) => {
  await page.goto(`${service.url}/operator`)
  const clock = page.locator('section', { hasText: '时钟' })
  const time = clock.getByRole('listitem')
  const before = await time.textContent()
  await clock.getByLabel('小时').fill('两')
  await clock.getByRole('button', { name: '快进' }).click()
  await expect(time).not.toHaveText(before!)
  await expect(clock.getByLabel('小时')).toHaveValue('两')
})
