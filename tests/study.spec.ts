/*
 * Two browser tests play a quiz and check what gets counted and where the quiz resumes. Both type
 * the first answer through one shared helper, which ends by moving on to the next question. The
 * first test compares a number from the group list before and after two answers; the second makes
 * the submit request fail, then puts another user's token into the browser storage.
 */
import { expect, test, type Phone } from './phone'

const boxes = (phone: Phone) => phone.front.getByRole('textbox')

/**
 * Joins the values of all boxes in page order, so the result doesn't depend on how the characters
 * are spread over them.
 */
const typedIn = (phone: Phone) =>
  boxes(phone).evaluateAll((inputs: HTMLInputElement[]) =>
    inputs.map(({ value }) => value).join(''),
  )

/** Types the first answer key by key, with a typo, and corrects it. */
async function answerFirst(phone: Phone) {
  await boxes(phone).first().tap()
  await phone.page.keyboard.type('1958')
  for (let slips = 2; slips; slips--) await phone.page.keyboard.press('Backspace')
  expect(await typedIn(phone)).toBe('19')
  await phone.page.keyboard.type('49')
  expect(await typedIn(phone)).toBe('1949')
  await phone.tap('下一题')
}

test('correct answers count for the group of a star, and the quiz continues where the user left it', async ({
  phone,
}) => {
  await phone.signIn()
  await phone.open('/pages/index/study/list')
  const group = phone.front.locator('.row').filter({ hasText: '林夏' })
  const before = Number((await group.innerText()).split(/\s+/).at(-1))
  await phone.open('/pages/index/study/index')
  await phone.sees('1/12')
  await answerFirst(phone)
  await phone.tap('A.诚信')
  await expect(phone.front.getByText('下一题')).toHaveCount(0)
  await phone.tap('C.友善')
  await phone.tap('B.攀比')
  await expect(phone.front.getByText('下一题')).toHaveCount(0)
  // The second tap on B takes it back, which leaves A and C. The button was absent with A alone
  // and with all three.
  await phone.tap('B.攀比')
  await phone.tap('下一题')
  await phone.sees('3/12')

  await phone.tap('学习组情况')
  await phone.goBack()
  await phone.front.getByLabel('返回').tap()
  await phone.isOn('pages/index/study/list')
  await phone.settles()
  await phone.reload()
  await expect(group).toContainText(String(before + 2))
  await phone.open('/pages/index/study/index')
  // Two of 12 questions are answered, so 10 are left and the count restarts at 1.
  await phone.sees('1/10')
})

test('a user repeats answers that were not submitted, and the next user starts from the beginning', async ({
  phone,
  service,
}) => {
  await phone.signIn()
  await phone.open()
  await phone.open('/pages/index/study/index')
  await answerFirst(phone)
  const restore = await phone.intercept('**/subject/submit', (route) => route.abort())
  await phone.goBack()
  await phone.sees('网络出现了波动,请重试')
  restore()
  await phone.open('/pages/index/study/index')
  await phone.sees('1/12')
  await answerFirst(phone)
  // Leaving the quiz sends the answers, so the wait has to be registered before the step back, or
  // a fast response could be missed.
  const arrived = phone.page.waitForResponse('**/subject/submit')
  await phone.goBack()
  await arrived

  const friend = await service.operate('sessions', '登录', { phone: '13800000002' })
  await phone.page.evaluate((token) => {
    localStorage.setItem('_TOKEN_', JSON.stringify(token))
  }, friend!.token)
  await phone.reload()
  await phone.open('/pages/index/study/index')
  await phone.sees('1/12')
  await expect(phone.front.getByRole('button', { name: '周屿' })).toBeVisible()
})
