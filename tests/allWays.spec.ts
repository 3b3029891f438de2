import { tabs } from '../src/routes'
import { expect, test } from './phone'

/**
 * Starting points: the tabs, and two pages with many links. These journeys take longest. The file name puts them near
 * the front, so that they start early.
 */
const starts = [
  ...tabs,
  { text: 'Kiv币广场', path: 'pages/index/plaza/index' },
  { text: '帮助中心', path: 'pages/helpcenter/index' },
]

// The home tab has more than a hundred links. On a busy machine they take longer than other journeys may.
test.describe.configure({ timeout: 6 * 60_000 })

/**
 * Taps the next button or link of a page and returns its name. The name includes the heading of its section, because
 * many sections have a button 更多.
 */
async function tapNext(page: Element, tapped: string[]) {
  const nameOf = (button: HTMLElement) => {
    const box = button.closest('section')?.querySelector('h2')?.textContent ?? ''
    return `${box} ${button.ariaLabel || button.textContent}`.replace(/[\s\d]+/g, ' ').trim()
  }
  // Tabs come last: they switch to another pane, which hides this one.
  const all = ['button:not([role=tab]), a, [role=button]', '[role=tab]:not([aria-selected=true])']
  const find = () =>
    all
      .flatMap((kind) => [...page.querySelectorAll<HTMLElement>(kind)])
      .filter((one) => one.checkVisibility() && !one.matches(':disabled, [aria-current=true]'))
      .find((one) => !tapped.includes(nameOf(one)))
  // Content further down is rendered only when it comes near the viewport.
  for (let looks = 0; looks < 20 && !find(); looks++) {
    await new Promise((resolve) => setTimeout(resolve, 100))
  }
  const button = find()
  const name = button && nameOf(button)
  button?.scrollIntoView()
  button?.click()
  return name
}

/** Returns the visible errors of a page. */
function faultsOf(page: HTMLElement): string[] {
  const alerts = [...page.querySelectorAll('[role=alert]')].map(({ textContent }) => textContent)
  const isEmpty = !page.innerText.trim() && !page.querySelector('iframe')
  return isEmpty ? ['an empty page'] : alerts
}

for (const { text, path } of starts) {
  test(`every link from ${text} opens a working page`, async ({ phone }) => {
    const { page, front } = phone
    const soon = page.getByText('即将开放')
    const tapped = ['退出登录']
    const dead: string[] = []
    const note = (fault: string) => dead.push(`${tapped.at(-1)}: ${fault}`)
    page.on('pageerror', ({ message }) => note(message))
    page.on('console', (line) => line.type() === 'error' && note(line.text()))
    await phone.signIn()
    await phone.open(`/${path}`)

    for (;;) {
      await expect(front.locator('.skeleton')).toHaveCount(0)
      await phone.settles()
      const place = await front.getAttribute('data-page')
      if (place !== path || (await front.getByRole('dialog').count())) {
        for (const fault of await front.evaluate(faultsOf)) note(fault)
        if (place !== path && tabs.some((tab) => tab.path === place)) await phone.open(`/${path}`)
        else await page.goBack()
        continue
      }
      if (await soon.isVisible()) {
        note('即将开放')
        await soon.waitFor({ state: 'hidden' })
      }
      const name = await front.evaluate(tapNext, tapped)
      if (name === undefined) break
      tapped.push(name)
    }
    expect(dead).toEqual([])
  })
}
