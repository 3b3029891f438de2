/*
 * The tests run the app while a script swaps its text nodes for new elements, and check that
 * changing numbers still reach the screen. The script must be registered before the first page
 * load, since it affects only documents loaded afterwards.
 */
import { expect, test } from './phone'

/** Replaces all texts, like a browser that translates the page. */
function translate() {
  const texts = () => {
    const found: Text[] = []
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    while (walker.nextNode()) found.push(walker.currentNode as Text)
    // Text inside a `font` element is already replaced. Without this filter, the observer would
    // react to its own changes forever.
    return found.filter((text) => text.data.trim() && !text.parentElement!.closest('font, script'))
  }
  const observer = new MutationObserver(() => {
    for (const text of texts()) {
      const translation = document.createElement('font')
      translation.textContent = text.data
      text.replaceWith(translation)
    }
  })
  const start = () => observer.observe(document.body, { childList: true, subtree: true })
  // The script runs before the page has a body, so observing has to wait.
  document.addEventListener('DOMContentLoaded', start)
}

test('a translated page shows the sum that the buyer pays', async ({ phone }) => {
  await phone.page.addInitScript(translate)
  await phone.signIn()
  await phone.open('/pages/mall/detail?id=1')
  await phone.tap('立刻购买')
  const sheet = phone.front.getByRole('dialog')
  await sheet.getByText('小太阳').tap()
  const more = sheet.locator('.van-stepper__plus')
  // One piece costs ¥5, so the second tap gives 2 × 5 = 10.
  for (const sum of ['¥5一共1件', '¥10一共2件']) {
    await more.tap()
    await expect(sheet).toContainText(sum)
  }
})

test('a like that is taken back on a translated page disappears at once', async ({ phone }) => {
  await phone.page.addInitScript(translate)
  await phone.signIn()
  await phone.open('/pages/star/anony/index')
  const post = phone.front.getByRole('article').filter({ hasText: '人觉得赞' }).first()
  const likes = async () => Number(/(\d+)人觉得赞/.exec((await post.textContent())!)![1])
  const before = await likes()
  await post.getByLabel('点赞或评论').tap()
  await post.getByText('取消').tap()
  // Reading the number once could catch the old one, so the check repeats until it fits.
  await expect.poll(likes).toBe(before - 1)
  await expect(post.locator('p .f-red')).toHaveCount(0)
})
