import axe from 'axe-core'
import { readdirSync } from 'node:fs'
import { expect, test } from './phone'

/** What the engine found, as it stands in the page. */
interface Violation {
  id: string
  nodes: { html: string }[]
}
declare const window: {
  axe: { run: (context: object, options: object) => Promise<{ violations: Violation[] }> }
}

/** With what a page is opened that an id alone does not open. */
const QUERIES: Record<string, string> = {
  'resource/reserve': 'resourceid=1',
  'resource/batchs': 's=LX25',
  'activity/guess/detail': 'tagid=11',
  'index/plaza/setCard': 'ustype=2&price=100',
  'activity/welfare/detail': 's=801',
  'activity/welfare/star': 's=1',
  'benefit/detail_star': 'id=9010',
  'idols/detail_task': 'id=18',
  'idols/bill/index': 'sid=801',
  'idols/bill/detail': 'sid=801&id=7001',
  'idols/bill/editBill': 'sid=801',
  'idols/bill/editBill_more': 'sid=801',
  'idols/bill/projects': 'sid=801',
  'idols/bill/prjusers': 'sid=801',
  'idols/station/order': 'id=10086203',
  'idols/station/power_index': 'sid=801',
  'idols/station/power_edit': 'sid=801&index=1',
  'idols/station/score': 'id=801',
  'mine/station/COUNCIL/index': 'starid=1',
  'mine/station/COUNCIL/complain': 'id=802&starid=1',
  'mine/station/COUNCIL/operation': 'type=2',
}

const pages = readdirSync('src/pages', { recursive: true, encoding: 'utf8' })
  .filter((file) => /^(?!start|request-failed|webview).*\.vue$/.test(file))
  .map((file) => file.slice(0, -'.vue'.length))

/**
 * What the engine does not look for: small buttons with nothing but dead ground around them, pictures as
 * buttons that have one name for all, such as those of a list of people, and what no scrolling brings into sight.
 */
function findUnhandy(front: Element): Record<string, string[]> {
  const HITS =
    'button, a, input, textarea, label, .van-cell--clickable, [role=switch], [role=checkbox]'
  const REACH = 20
  const buttons = [
    ...front.querySelectorAll<HTMLElement>('button:enabled, [role=switch], [role=checkbox]'),
  ]
  const lost = buttons.filter((button) => {
    const { x, y, width, height } = button.getBoundingClientRect()
    const middle = y + height / 2
    const at = (down: number) =>
      document.elementFromPoint(x + width / 2, middle + down)?.closest(HITS)
    // A link in a sentence is as high as its line.
    const isInText = [...button.parentNode!.childNodes].some(
      (near) => near.nodeType === Node.TEXT_NODE && near.textContent!.trim(),
    )
    const isSeen = middle > REACH && middle < innerHeight - REACH && at(0) === button
    return isSeen && !isInText && !at(-REACH) && !at(REACH)
  })
  const names = new Map<string, HTMLElement[]>()
  for (const button of buttons) {
    const name = button.innerText.trim() ? '' : button.ariaLabel
    // What belongs to an entry of its own is heard with it.
    const entry = button.closest('article, li, tr, section, .van-cell-group') ?? front
    const alike = names.get(name ?? '')?.filter((other) => entry.contains(other)) ?? []
    if (name) names.set(name, [...alike, button])
  }
  const vague = [...names.values()].filter(({ length }) => length > 3).map(([first]) => first!)
  const cut = [...front.querySelectorAll<HTMLElement>('main, .van-pull-refresh')].filter(
    (box) =>
      /hidden|clip/.test(getComputedStyle(box).overflowY) && box.scrollHeight > box.clientHeight,
  )
  const shown = (found: HTMLElement[]) => found.map(({ outerHTML }) => outerHTML.slice(0, 200))
  return { reach: shown(lost), names: shown(vague), cut: shown(cut) }
}

/** Pages lie over one another, and each has its own. */
const TWICE = ['landmark-no-duplicate-main', 'landmark-no-duplicate-banner']

/** Side by side they take a fraction of the time. */
const PARTS = 8

for (let part = 0; part < PARTS; part++) {
  const ours = pages.filter((_, index) => index % PARTS === part)
  test(`who listens to the screen can use the pages, part ${part + 1} of ${PARTS}`, async ({
    phone,
    service,
  }) => {
    const { page } = phone
    await service.operate('stations', '设为理事站', { id: 801 })
    await phone.signIn('13800000003')
    await phone.open()
    await page.evaluate(axe.source)
    const found: Record<string, string[]> = {}
    for (const path of ours) {
      await page.evaluate(
        (hash) => {
          location.hash = hash
        },
        `/pages/${path}?${QUERIES[path] ?? 'id=1'}`,
      )
      await page.waitForTimeout(400)
      await expect(phone.front.locator('.skeleton')).toHaveCount(0)
      // Until the page has slid in; what passes over pictures never rests.
      await page
        .waitForFunction(
          () =>
            document
              .getAnimations()
              .every(({ effect }) => effect?.getComputedTiming().endTime === Infinity),
          undefined,
          { timeout: 2000 },
        )
        .catch(() => undefined)
      const { violations } = await page.evaluate((twice) => {
        const rules = Object.fromEntries(twice.map((rule) => [rule, { enabled: false }]))
        const front = [...document.querySelectorAll('.page:not([inert])')].at(-1)
        // A toast may be fading, and the page below may still be seen.
        return window.axe.run({ include: [front], exclude: ['.van-toast'] }, { rules })
      }, TWICE)
      for (const { id, nodes } of violations) {
        found[`${path}: ${id}`] = nodes.map(({ html }) => html.slice(0, 200))
      }
      for (const [rule, buttons] of Object.entries(await phone.front.evaluate(findUnhandy))) {
        if (buttons.length) found[`${path}: ${rule}`] = buttons
      }
    }
    expect(found).toEqual({})
  })
}
