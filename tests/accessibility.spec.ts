import axe from 'axe-core'
import { expect, test, type Phone } from './phone'
import { tours, visit } from './visit'

/** A violation that axe has found in the page. */
interface Violation {
  id: string
  nodes: { html: string }[]
}
/** A layout shift, as the browser reports it: the moved share of the screen, and the distance. */
interface Move extends PerformanceEntry {
  value: number
  /** A shift right after a tap may be intended. */
  hadRecentInput: boolean
  sources: { node?: Element }[]
}
declare const window: {
  moves: { value: number; what: string[] }[]
  /** Earlier shifts are ignored. */
  since: number
  /** Position of the first card in the last placeholder, in pixels from the top. */
  promised?: number
  findCards: (selector: string) => number[]
  axe: { run: (context: object, options: object) => Promise<{ violations: Violation[] }> }
}

/**
 * Finds problems that axe doesn't look for: small buttons with unused space around them, picture buttons that all have
 * the same name, and elements that can't be scrolled into view.
 */
function findUnhandy(front: Element): Record<string, string[]> {
  const HITS = 'button, a, input, textarea, label, [role=switch], [role=checkbox]'
  // A clickable row enlarges the tap target.
  const ROWS = '.van-cell--clickable, .van-cell:has(.van-cell__right-icon)'
  const REACH = 20
  const buttons = [
    ...front.querySelectorAll<HTMLElement>('button:enabled, [role=switch], [role=checkbox]'),
  ]
  const lost = buttons.filter((button) => {
    const { x, y, width, height } = button.getBoundingClientRect()
    const middle = y + height / 2
    const at = (down: number) =>
      document.elementFromPoint(x + width / 2, middle + down)?.closest(`${HITS}, ${ROWS}`)
    // A link in a sentence is only as high as its line.
    const isInText = [...button.parentNode!.childNodes].some(
      (near) => near.nodeType === Node.TEXT_NODE && near.textContent!.trim(),
    )
    const isSeen = middle > REACH && middle < innerHeight - REACH && at(0) === button
    return isSeen && !isInText && !at(-REACH) && !at(REACH)
  })
  const names = new Map<string, HTMLElement[]>()
  for (const button of buttons) {
    const name = button.innerText.trim() ? '' : button.ariaLabel
    // Screen readers announce the name together with the entry that contains the button.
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

/** Finishes colour transitions, and stops moving text where it can be read. */
function holdStill(front: Element) {
  for (const motion of front.getAnimations({ subtree: true })) {
    const end = motion.effect!.getComputedTiming().endTime as number
    if (motion instanceof CSSTransition) motion.finish()
    else if (end < Infinity) {
      motion.pause()
      motion.currentTime = end / 2
    }
  }
}

/** Records layout shifts: they move a button away just before the user taps it. */
function watchMoves() {
  window.moves = []
  window.since = 0
  new PerformanceObserver((list) => {
    for (const { startTime, hadRecentInput, value, sources } of list.getEntries() as Move[]) {
      const what = sources.map(({ node }) => String(node?.outerHTML).slice(0, 200))
      if (startTime > window.since && !hadRecentInput) window.moves.push({ value, what })
    }
  }).observe({ type: 'layout-shift' })
}

/** Remembers the position of the first card in the placeholder of the current page. */
function watchPlaceholders() {
  window.findCards = (selector) =>
    [...document.querySelectorAll(`.page:not([inert]) ${selector}`)].flatMap((element) => {
      const { x, y, width, height } = element.getBoundingClientRect()
      const { backgroundColor, borderRadius, overflow } = getComputedStyle(element)
      const isCard = backgroundColor === 'rgb(255, 255, 255)' || /hidden|clip/.test(overflow)
      const isInSight = x >= 0 && x + width <= innerWidth && y < innerHeight
      const isLarge = width > 60 && height > 20
      return isCard && isInSight && isLarge && parseFloat(borderRadius) > 5 ? [y] : []
    })
  new MutationObserver(() => {
    window.promised = window.findCards('.skeleton > *')[0] ?? window.promised
  }).observe(document, { subtree: true, childList: true })
}

/** More than one line of text, in pixels. */
const JUMP = 32

/** Reports a first card that isn't where its placeholder was. */
function findJump(most: number): string[] {
  const { promised } = window
  // A placeholder can't know that a list is empty.
  if (promised === undefined || document.querySelector('.page:not([inert]) .empty')) return []
  const jumps = window.findCards('main *').map((top) => Math.round(Math.abs(top - promised)))
  const jump = Math.min(...jumps)
  return jump > most && jumps.length ? [`${jump} px from ${promised}`] : []
}

/** Called before another page opens. The browser may report earlier shifts late. */
function forgetMoves() {
  window.moves = []
  window.promised = undefined
  window.since = performance.now()
}

/** Users notice larger shifts. */
const FELT = 0.05

function findMoved(felt: number): string[] {
  const sum = window.moves.reduce((total, { value }) => total + value, 0)
  return sum > felt ? window.moves.flatMap(({ value, what }) => [value.toFixed(3), ...what]) : []
}

/** Pages lie on top of each other, and each has its own landmarks. */
const TWICE = ['landmark-no-duplicate-main', 'landmark-no-duplicate-banner']

/** Returns the problems of the current page for users of screen readers, once it has loaded. */
async function listen({ page, front }: Phone): Promise<Record<string, string[]>> {
  await front.evaluate(holdStill)
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source)
  const { violations } = await page.evaluate((twice) => {
    const rules = Object.fromEntries(twice.map((rule) => [rule, { enabled: false }]))
    const front = [...document.querySelectorAll('.page:not([inert])')].at(-1)
    // A toast may be fading out, and the page below may still be visible.
    return window.axe.run({ include: [front], exclude: ['.van-toast'] }, { rules })
  }, TWICE)
  const heard = violations.map(({ id, nodes }) => [id, nodes.map(({ html }) => html.slice(0, 200))])
  const unhandy = Object.entries(await front.evaluate(findUnhandy))
  unhandy.push(['moves', await page.evaluate(findMoved, FELT)])
  unhandy.push(['placeholder', await page.evaluate(findJump, JUMP)])
  return Object.fromEntries([...heard, ...unhandy.filter(([, found]) => found.length)])
}

async function start(phone: Phone, user: string) {
  // On a phone, data arrives bit by bit.
  const line = await phone.page.context().newCDPSession(phone.page)
  const speed = { latency: 100, downloadThroughput: 250_000, uploadThroughput: 250_000 }
  await line.send('Network.emulateNetworkConditions', { offline: false, ...speed })
  await phone.page.addInitScript(watchMoves)
  await phone.page.addInitScript(watchPlaceholders)
  await phone.signIn(user)
  await phone.open()
}

for (const [index, { user, pages }] of tours.entries()) {
  test(`screen readers can use the pages, and nothing moves while they load, part ${index + 1}`, async ({
    phone,
    service,
  }) => {
    await service.operate('stations', '设为理事站', { id: 801 })
    await start(phone, user)
    const found: Record<string, object> = {}
    for (const path of pages) {
      await visit(phone, path, () => phone.page.evaluate(forgetMoves))
      const faults = await listen(phone)
      if (Object.keys(faults).length) found[path] = faults
    }
    expect(found).toEqual({})
  })
}

test('a user of a screen reader can sign in', async ({ phone }) => {
  await phone.page.addInitScript(watchMoves)
  await phone.open('/pages/signin/login')
  expect(await listen(phone)).toEqual({})
})
