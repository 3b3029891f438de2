/*
 * Collects the page components under `src/pages`, divides them into tours, and opens a single page
 * with whatever it needs to show content. The tables are keyed by the page's path without `.vue`,
 * and `visit` looks a path up in them: it first walks through another page if there is a way, then
 * stores the handed data, and then opens the path with its query. A page without any entry is
 * opened with `id=1`.
 */
import { readdirSync } from 'node:fs'
import { expect, type Phone } from './phone'

/** Queries of pages that need more than `id=1`. */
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

/** Data that the previous page stores for a payment page. */
const placement = { id: 1, title: '灯箱', price: 4800, days: 3, nums: 1 }
const gift = { id: 2, price: 15, nums: 5, remark: '' }
const banner = {
  args: { price: 3.5, nums: 50, remark: '' },
  sku: { skuid: 1, title: '手幅', ads: '', unit: '条', attrs: [] },
}
/**
 * The outer key is the page, the inner one the `localStorage` key. The totals agree with the
 * items: 3.5 × 50 is 175.00, and 4800 × 3 days × 1 is 14400.
 */
const HANDED: Record<string, Record<string, object>> = {
  'market/cart': { dzMKShopping: [banner] },
  'resource/cart': { dzShopping: [placement] },
  'benefit/transfer': { dzGYPay: { items: gift, star: { id: 1, star: '林夏' }, anonymous: 0 } },
  'market/transfer': { dzMKPay: { list: [banner], price: '175.00' } },
  'resource/transfer': { dzPay: { list: [placement], price: '14400.00' } },
  'mine/station/pay': { stationpay: { items: [placement], amount: 14400 } },
}

/** For pages that open only from another one: that page, and what to tap there. */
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

/** Members of a station can't bid at its own auctions. */
const BID = 'mine/payment/idols_auction'

/**
 * The recursive listing gives paths relative to `src/pages`, so cutting off `.vue` leaves the keys
 * used in the tables above. The excluded names count only at the beginning of a path, and
 * `star/detail` stays because `start` needs a second `t`. The index in this list decides the tour:
 * pages 0, 8 and 16 share the first one.
 */
const pages = readdirSync('src/pages', { recursive: true, encoding: 'utf8' })
  .filter((file) => /^(?!start|request-failed|webview|signin.login).*\.vue$/.test(file))
  .map((file) => file.slice(0, -'.vue'.length))
  .filter((path) => path !== BID)

/** The tours through all pages run in parallel. */
const PARTS = 8

/** Every page, in several tours, each with the phone number of a user who may open its pages. */
export const tours = [
  ...Array.from({ length: PARTS }, (_, part) => ({
    user: '13800000003',
    pages: pages.filter((_, index) => index % PARTS === part),
  })),
  { user: '13800000001', pages: [BID] },
]

/**
 * The default applies only if the query is undefined. The empty one of `mine/setAddress` stays
 * empty, so that page gets no `id`. The page is confirmed before the skeletons are counted,
 * because a count of zero proves nothing while the previous page is still shown.
 */
async function open(phone: Phone, path: string, query = 'id=1') {
  await phone.follow(`/pages/${path}?${query}`)
  await phone.isOn(`pages/${path}`)
  await expect(phone.front.locator('.skeleton')).toHaveCount(0)
  await phone.settles()
}

/** Opens a page as users do, and waits until it has loaded. `begin` is called before each page on the way. */
export async function visit(phone: Phone, path: string, begin?: () => Promise<unknown>) {
  const { page } = phone
  const [from, ...taps] = WAYS[path] ?? []
  if (from) {
    await begin?.()
    // Splits `star/detail?id=6001&starid=1` into path and query. `chat/index` has no query, so
    // `open` falls back to `id=1`.
    await open(phone, ...(from.split('?') as [string, string?]))
  }
  // Hidden matches are skipped, and of several visible ones the last is tapped, since Playwright
  // would refuse an ambiguous locator.
  for (const button of taps) await page.locator(`${button} >> visible=true`).last().tap()
  await begin?.()
  // Must run before the page is opened, so that it finds the data when it loads. The entries are
  // passed as an argument because the function runs in the browser, where `HANDED` doesn't exist.
  await page.evaluate(
    (handed) => {
      for (const [key, value] of handed) localStorage.setItem(key, JSON.stringify(value))
    },
    Object.entries(HANDED[path] ?? {}),
  )
  // After a way, the taps have normally led to the page already, as for `chat/detail`.
  // `mine/station/square/detail` has a query too, so it is opened once more with `s=911`.
  if (!from || QUERIES[path]) await open(phone, path, QUERIES[path])
  // A page reached by taps alone hasn't gone through `open`, so its loading and path are checked
  // here.
  await phone.settles()
  await phone.isOn(`pages/${path}`)
}
