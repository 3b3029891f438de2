import axe from 'axe-core'
import { readdirSync } from 'node:fs'
import { expect, test, type Phone } from './phone'

/** What the engine found, as it stands in the page. */
interface Violation {
  id: string
  nodes: { html: string }[]
}
/** Something that was there already moved, as the browser tells it: how much of the screen, and how far. */
interface Move extends PerformanceEntry {
  value: number
  /** It may be what a tap has asked for. */
  hadRecentInput: boolean
  sources: { node?: Element }[]
}
declare const window: {
  moves: { value: number; what: string[] }[]
  /** Since when they count. */
  since: number
  /** Where the first card of the last placeholder stood, in pixels from the top. */
  promised?: number
  findCards: (selector: string) => number[]
  axe: { run: (context: object, options: object) => Promise<{ violations: Violation[] }> }
}

/** With what a page is opened that an id alone does not open. */
const QUERIES: Record<string, string> = {
  'market/detail': 'idstr=musical-notes-5es',
  'market/custom': 'spuid=5',
  'market/order': 'id=500064',
  'market/order2': 'id=500063',
  'market/refund': 'id=500063',
  'mall/order': 'id=500080&issegs=1',
  'resource/order': 'id=500061',
  'resource/reserve': 'resourceid=1',
  'resource/batchs': 's=LX25',
  'skill/detail': 'idstr=poster-31c',
  'skill/detailv2': 'idstr=film-frames-6k5',
  'skill/detail_task': 'idstr=stadium-6t3',
  'skill/candidate': 'idstr=stadium-6t3',
  'skill/order_detail': 'id=500089&issegs=1',
  'star/detail': 'id=6001&starid=1',
  'star/anony/detail': 'id=3001',
  'star/fans/home': 'id=10086201',
  'star/fans/score': 'id=10086201',
  'star/broadcast/detail1': 's=1',
  'star/broadcast/detail2': 's=2',
  'star/starshow/detail': 's=6',
  'star/starshow/datas-fscore': 's=6',
  'star/starshow/datas-gscore': 's=6',
  'star/starshow/datas-hscore': 's=6',
  'star/starshow/rank': 's=1',
  'activity/guess/detail': 'tagid=11',
  'activity/vow_order': 'id=500081&issegs=1',
  'activity/welfare/detail': 's=801',
  'activity/welfare/star': 's=1',
  'benefit/detail_star': 'id=9008',
  'benefit/order': 'id=500082&issegs=1',
  'helpcenter/detail': 'id=16',
  'helpcenter/state_detail': 'id=9014',
  'index/detail': 'id=101',
  'index/plaza/detail_auction': 'id=62',
  'index/plaza/detail_convert': 'id=911',
  'index/plaza/detail_draw': 'id=61',
  'index/plaza/setCard': 'ustype=2&price=100',
  'index/starVideo/starFans': 's=3',
  'idols/detail_pk': 'actids=14',
  'idols/detail_task': 'id=18',
  'idols/pkgroup': 'id=14',
  'idols/order': 'id=500062',
  'idols/paycertify': 's=500002;10086201;0;',
  'idols/coopen_paycertify': 's=16;10086201;',
  'idols/securely_index': 'id=500062',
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
  'mine/logistics': 'id=500080&issegs=1',
  'mine/order/kivbi': 'id=500065',
  'mine/refund': 'id=1&optype=1',
  'mine/setAddress': '',
  'mine/station/COUNCIL/index': 'starid=1',
  'mine/station/COUNCIL/complain': 'id=802&starid=1',
  'mine/station/COUNCIL/operation': 'type=2',
  'mine/station/square/detail': 's=911',
}

/** What the page before has kept on the phone for one that takes a payment. */
const placement = { id: 1, title: '灯箱', price: 4800, days: 3, nums: 1 }
const gift = { id: 2, price: 15, nums: 5, remark: '' }
const banner = {
  args: { price: 3.5, nums: 50, remark: '' },
  sku: { skuid: 1, title: '手幅', ads: '', unit: '条', attrs: [] },
}
const HANDED: Record<string, Record<string, object>> = {
  'market/cart': { dzMKShopping: [banner] },
  'resource/cart': { dzShopping: [placement] },
  'benefit/transfer': { dzGYPay: { items: gift, star: { id: 1, star: '林夏' }, anonymous: 0 } },
  'market/transfer': { dzMKPay: { list: [banner], price: '175.00' } },
  'resource/transfer': { dzPay: { list: [placement], price: '14400.00' } },
  'mine/station/pay': { stationpay: { items: [placement], amount: 14400 } },
}

/** Where somebody comes from to a page that opens only there, and what they tap. */
const WAYS: Record<string, [from: string, ...taps: string[]]> = {
  'activity/guess/starList': ['star/starshow/index', 'role=button[name="选择明星"]'],
  'chat/detail': ['chat/index', 'text=小满'],
  'star/album/detail': ['star/album/index', 'text=/夏天的/'],
  'star/detail-comment': [
    'star/detail?id=6001&starid=1',
    '.acts button:has-text("9")',
    'text=/共.条回复/',
  ],
  paysuccess: ['idols/detail?id=12', 'text=立即签到', 'text=结算', 'text=确认支付', 'text=完成'],
  'mine/payment/idols': ['idols/detail?id=1', 'text=立刻购买', '.van-stepper__plus', 'text=结算'],
  'mine/payment/idols_auction': ['idols/detail?id=7', 'text=竞拍出价', 'text=立刻付款'],
  'mine/payment/idols_coopen': [
    'idols/detail?id=16',
    'text=支持',
    '.van-stepper__plus',
    'text=结算',
  ],
  'mine/payment/idols_sign': ['idols/detail?id=12', 'text=立即签到', 'text=结算'],
  'mine/station/square/detail': ['mine/station/square/list', 'text=林夏生日明信片'],
  'mine/station/task/detailVerify': ['mine/station/task/list?id=18', 'text=今天的三票都投啦'],
}

const pages = readdirSync('src/pages', { recursive: true, encoding: 'utf8' })
  .filter((file) => /^(?!start|request-failed|webview|signin.login).*\.vue$/.test(file))
  .map((file) => file.slice(0, -'.vue'.length))

/**
 * What the engine does not look for: small buttons with nothing but dead ground around them, pictures as
 * buttons that have one name for all, such as those of a list of people, and what no scrolling brings into sight.
 */
function findUnhandy(front: Element): Record<string, string[]> {
  const HITS = 'button, a, input, textarea, label, [role=switch], [role=checkbox]'
  // A row that leads on takes the finger, too.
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

/** What changes its colour has done so, and what passes over pictures stops where it can be read. */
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

/** What is about to be tapped moves away when something else comes late. */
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

/** Remembers where the placeholder of the page in front shows its first card. */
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

/** More than a line of text. */
const JUMP = 32

/** The first card moved when the data took the place of the placeholder. */
function findJump(most: number): string[] {
  const { promised } = window
  // Nobody could know that there is nothing.
  if (promised === undefined || document.querySelector('.page:not([inert]) .empty')) return []
  const jumps = window.findCards('main *').map((top) => Math.round(Math.abs(top - promised)))
  const jump = Math.min(...jumps)
  return jump > most && jumps.length ? [`${jump} px from ${promised}`] : []
}

/** Something else opens. The browser may be late with what moved before. */
function forgetMoves() {
  window.moves = []
  window.promised = undefined
  window.since = performance.now()
}

/** More than this people feel. */
const FELT = 0.05

function findMoved(felt: number): string[] {
  const sum = window.moves.reduce((total, { value }) => total + value, 0)
  return sum > felt ? window.moves.flatMap(({ value, what }) => [value.toFixed(3), ...what]) : []
}

/** Pages lie over one another, and each has its own. */
const TWICE = ['landmark-no-duplicate-main', 'landmark-no-duplicate-banner']

/** What is wrong with the page in front for who listens to it, once all of it is there. */
async function listen({ page, front }: Phone): Promise<Record<string, string[]>> {
  await front.evaluate(holdStill)
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source)
  const { violations } = await page.evaluate((twice) => {
    const rules = Object.fromEntries(twice.map((rule) => [rule, { enabled: false }]))
    const front = [...document.querySelectorAll('.page:not([inert])')].at(-1)
    // A toast may be fading, and the page below may still be seen.
    return window.axe.run({ include: [front], exclude: ['.van-toast'] }, { rules })
  }, TWICE)
  const heard = violations.map(({ id, nodes }) => [id, nodes.map(({ html }) => html.slice(0, 200))])
  const unhandy = Object.entries(await front.evaluate(findUnhandy))
  unhandy.push(['moves', await page.evaluate(findMoved, FELT)])
  unhandy.push(['placeholder', await page.evaluate(findJump, JUMP)])
  return Object.fromEntries([...heard, ...unhandy.filter(([, found]) => found.length)])
}

async function start(phone: Phone, user: string) {
  // Not everything comes at once, as on a phone.
  const line = await phone.page.context().newCDPSession(phone.page)
  const speed = { latency: 100, downloadThroughput: 250_000, uploadThroughput: 250_000 }
  await line.send('Network.emulateNetworkConditions', { offline: false, ...speed })
  await phone.page.addInitScript(watchMoves)
  await phone.page.addInitScript(watchPlaceholders)
  await phone.signIn(user)
  await phone.open()
}

async function open(phone: Phone, path: string, query = 'id=1') {
  await phone.page.evaluate(forgetMoves)
  await phone.follow(`/pages/${path}?${query}`)
  await phone.isOn(`pages/${path}`)
  await expect(phone.front.locator('.skeleton')).toHaveCount(0)
  await phone.settles()
}

/** Opens a page on the way that people take, and gives its faults. */
async function visit(phone: Phone, path: string) {
  const { page } = phone
  const [from, ...taps] = WAYS[path] ?? []
  if (from) await open(phone, ...(from.split('?') as [string, string?]))
  for (const button of taps) await page.locator(`${button} >> visible=true`).last().tap()
  await page.evaluate(forgetMoves)
  await page.evaluate(
    (handed) => {
      for (const [key, value] of handed) localStorage.setItem(key, JSON.stringify(value))
    },
    Object.entries(HANDED[path] ?? {}),
  )
  if (!from || QUERIES[path]) await open(phone, path, QUERIES[path])
  await phone.settles()
  await phone.isOn(`pages/${path}`)
  return listen(phone)
}

/** Members of a station do not bid at its own auctions. */
const BID = 'mine/payment/idols_auction'

/** Side by side they take a fraction of the time. */
const PARTS = 8

for (let part = 0; part < PARTS; part++) {
  const ours = pages.filter((path, index) => path !== BID && index % PARTS === part)
  test(`who listens to the screen can use the pages, and nothing moves away, part ${part + 1} of ${PARTS}`, async ({
    phone,
    service,
  }) => {
    await service.operate('stations', '设为理事站', { id: 801 })
    await start(phone, '13800000003')
    const found: Record<string, object> = {}
    for (const path of ours) {
      const faults = await visit(phone, path)
      if (Object.keys(faults).length) found[path] = faults
    }
    expect(found).toEqual({})
  })
}

test('who listens to the screen can pay for a bid, and nothing moves away', async ({ phone }) => {
  await start(phone, '13800000001')
  expect(await visit(phone, BID)).toEqual({})
})

test('who listens to the screen can sign in', async ({ phone }) => {
  await phone.page.addInitScript(watchMoves)
  await phone.open('/pages/signin/login')
  expect(await listen(phone)).toEqual({})
})
