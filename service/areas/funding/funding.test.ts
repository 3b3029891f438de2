/*
 * Drives the funding requests as different users and compares what supporters, stations and staff
 * see afterwards. The imports without names register the requests that the tests call. The usual
 * path is launch, then buy, which creates an unpaid order and returns its charge, then redeem,
 * which pays it, and endOrder, which refunds it. Tests read the latest order with newest right
 * after buying, and moveClock takes a project past its end or a link past its validity.
 */
import { expect, test } from 'vitest'
import type {
  LaunchedProject,
  Sales,
  StationMoney,
  StationProject,
} from '@/areas/funding/consoleRecord'
import {
  IN_REVIEW,
  ONLINE,
  PRIVATE,
  type Project,
  type Ranking,
} from '@/areas/funding/projectRecord'
import { isOpen } from '@/areas/help/ticketRecord'
import { REFUNDED, type Certificate } from '@/areas/order/orderRecord'
import { DAY, HOUR } from '@/libs/core/dates'
import { handlers, type Call } from '../../core/area'
import { moveClock } from '../../core/clock'
import { once } from '../../core/once'
import { pages } from '../../core/pages'
import { findTicket, reopen } from '../help/tickets'
import { endOrder, findOrders, redeem } from '../order/orders'
import './console'
import './guarantee'
import './handlers'
import { projectOf } from './projects'
import './refunds'
import './shipping'
import './stationMoney'
import '../station/members'
import { CERTIFIED, REFUSED as REFUSED_STATION, stationOfUser } from '../station/stations'
import './support'
import {
  at,
  call,
  DESIGNER,
  FAN,
  FINANCE,
  form,
  FRIEND,
  goods,
  HEAD,
  launch,
  OTHER_HEAD,
  PLANNER,
  review,
} from '../../testing'

/**
 * The extra fields select the view: a cryptcode opens a private project, and edit: 1 returns the
 * stored form to a member with the right F004.
 */
const show = (id: number, who = FAN, more = {}) =>
  call<{ datas: Project }>(who, '/detail', { id, ...more }).datas

/** Buys pieces of the project's first goods. 401 and 403 are the first addresses of the two users. */
function buy(yyaid: number, nums: number, who = FAN, more = {}) {
  const [first] = show(yyaid, HEAD).goods
  const address = { id: who === FAN ? 401 : 403 }
  // The extra fields come last so that a test can replace a default, such as the address or the
  // items, as well as add a remark or the guarantee.
  const body = { paytype: 1, channel: 'alipay', items: [{ id: first!.id, nums }], address, ...more }
  return call<{ charge: string }>(who, '/join/build', { yyaid, ...body })
}
/**
 * Relies on findOrders returning the latest order first, so read it before another purchase is
 * made.
 */
const newest = () => findOrders(() => true)[0]!

test('the service computes the price with postage by province and the guarantee', async () => {
  const id = await launch()
  buy(id, 1)
  // One piece costs 12.5 and postage to this address is 6, which makes 18.5.
  expect(newest()).toMatchObject({ amount: 18.5, shipfee: 6, premoney: 0, refid: id, starid: 1 })
  buy(id, 2, FRIEND, { security: 2, payable: '42.00' })
  // Two pieces cost 25 and postage to the other province is 15, so amount is 40. The guarantee of
  // 2 is kept apart in premoney, although the payable sum of 42.00 includes it.
  expect(newest()).toMatchObject({ amount: 40, shipfee: 15, premoney: 2 })
  // 12.5 leaves out the postage of 6, so it differs from the computed 18.5 and the purchase is
  // refused.
  expect(() => buy(id, 1, FAN, { payable: 12.5 })).toThrow('价格有变动')
})

// Each row holds the changed project fields, the number of pieces, extra purchase fields and the
// expected message. An empty maxbuy lifts the limit of 2, so that 4 pieces reach the check against
// the stock of 3. In the target case, two pieces cost 25, which is more than 20.
test.each<[string, object, number, object, string]>([
  ['before the start', { start: at(2) }, 1, {}, '还未开始'],
  ['more than the stock', { goods: [{ ...goods, maxbuy: '' }] }, 4, {}, '库存不足'],
  ['more than the limit', {}, 3, {}, '限购2件'],
  ['half a piece', {}, 0.5, {}, '数量不正确'],
  ['more than the target amount', { amount: '20', issurpass: 0 }, 2, {}, '不能超过目标数'],
  ['for another user’s address', {}, 1, { address: { id: 403 } }, '收货地址不存在'],
  [
    'without a required remark',
    { isremark: 1, remarks: [{ name: '微博ID', isempty: 0 }] },
    1,
    { remarks: [{ name: '微博ID', value: ' ' }] },
    '微博ID',
  ],
  [
    'with a remark that is too long',
    { isremark: 1, remarks: [{ name: '微博ID', isempty: 0 }] },
    1,
    { remarks: [{ name: '微博ID', value: '长'.repeat(201) }] },
    '微博ID不能超过200字',
  ],
  [
    'with a remark for another field',
    { isremark: 1, remarks: [{ name: '微博ID', isempty: 0 }] },
    1,
    { remarks: [{ name: '尺码', value: 'M' }] },
    '备注有变动',
  ],
  [
    'with a remark that has no field',
    {},
    1,
    { remarks: [{ name: '尺码', value: 'M' }] },
    '备注有变动',
  ],
])('buying is refused: %s', async (_, fields, nums, more, says) => {
  const id = await launch(fields)
  expect(() => buy(id, nums, FAN, more)).toThrow(says)
})

test('certificate, statistics and console show the same amounts, with postage and guarantee', async () => {
  const id = await launch()
  const paid = (nums: number, who: number, more = {}) => {
    redeem(buy(id, nums, who, more).charge)
    return newest()
  }
  const kept = paid(2, FRIEND, { security: 2 })
  const back = paid(1, FAN)
  // 40 from the first order and 18.5 from the second. The guarantee of 2 isn't part of the
  // donation.
  expect(show(id).donation).toBe(58.5)
  endOrder(back, REFUNDED)
  const { sales } = call<{ sales: Sales }>(HEAD, '/mine/sales', { actid: id })
  // The refunded order leaves the amount and appears under refunds, so 58.5 becomes 40 and 18.5.
  expect(sales.stats).toMatchObject({ xsale: 2, refunds: 18.5, amount: show(id).donation })
  // The rows must add up to the totals above: 25 and 15 make 40, and 12.5 and 6 make 18.5. Postage
  // has a row of its own.
  expect(sales.goods).toMatchObject([
    { refunds: 12.5, amount: 25 },
    { name: '运费', refunds: 6, amount: 15 },
  ])
  // This handler is called directly with nothing but a body, since the order and its user are both
  // named in the parameter s.
  const certificate = handlers['/user/order/paycertify']!({
    body: { s: `${kept.id};${FRIEND};0;` },
  } as unknown as Call) as { order: Certificate }
  // Unlike the donation, the certificate includes the guarantee: 25 for the goods, 15 for postage
  // and 2.
  expect(certificate.order.amount).toBe(42)
})

test('the guarantee is claimed once, and a refund closes the claim', async () => {
  const id = await launch()
  redeem(buy(id, 1, FAN, { security: 2 }).charge)
  const order = newest()
  const claim = () => call(FAN, '/hcenter/security', { orderid: order.id, data: '联系不上' })
  claim()
  call(FAN, '/refund/apply', { id: order.id, remark: '等不了了' })
  call(FAN, '/refund/cancel', { id: order.id })
  // Applying for a refund and cancelling it doesn't clear the order's eventid, so a second claim
  // is still refused.
  expect(claim).toThrow('已申请过赔付')
  const ticket = findTicket((row) => row.id === order.eventid)!
  expect(isOpen(ticket)).toBe(true)
  // Ending the order runs the refunded hook of the guarantee, which closes the claim. After that
  // the ticket can't be reopened either.
  endOrder(order, REFUNDED)
  expect(isOpen(ticket)).toBe(false)
  expect(() => reopen(ticket)).toThrow('该订单已退款')
})

test('stock, donation, ranking and counts change with each payment and refund', async () => {
  const id = await launch()
  // Collects the same facts from three requests, so that one comparison shows whether they agree
  // at each stage.
  const state = () => {
    const { donation, sellstats, goods: rows } = show(id)
    const { list, mine } = call<Ranking>(FAN, '/join/rank', { id })
    const { stats } = call<{ stats: object }>(FAN, '/join/buystats', { yyaid: id })
    const [{ store, sells }] = rows as [Project['goods'][0]]
    const ranks = list.map(({ userid, money }) => [userid, money])
    return { donation, sellstats, store, sells, ranks, rank: mine?.rank, bought: { ...stats } }
  }
  // The rank is left out here because it is undefined without a payment, and toEqual treats an
  // undefined property like a missing one.
  const nothing = { donation: 0, sellstats: 0, store: 3, sells: 0, ranks: [], bought: {} }
  const { charge } = buy(id, 1)
  // An unpaid order changes nothing, not even the stock.
  expect(state()).toEqual(nothing)
  redeem(charge)
  redeem(buy(id, 2, FRIEND).charge)
  const [{ id: row }] = show(id).goods as [Project['goods'][0]]
  // 18.5 and 40 make 58.5, and the three pieces use up the stock of 3. FRIEND paid more and leads
  // the ranking; bought counts only the one piece of FAN, who is asking.
  expect(state()).toEqual({
    donation: 58.5,
    sellstats: 3,
    store: 0,
    sells: 3,
    ranks: [
      [FRIEND, 40],
      [FAN, 18.5],
    ],
    rank: 2,
    bought: { [row]: 1 },
  })
  // The clock is now past the end of the project. The stock is also empty, but the message must
  // name the end.
  moveClock(25 * HOUR)
  expect(() => buy(id, 1)).toThrow('已结束')
  // Only the orders of this project are refunded. Everything must return to the initial state,
  // even though the project has ended.
  findOrders(({ refid }) => refid === id).forEach((order) => endOrder(order, REFUNDED))
  expect(state()).toEqual(nothing)
})

test('each virtual piece delivers its own code, which is never used again', async () => {
  // Three codes for a stock of three, without a purchase limit, so that two pieces can go into one
  // order.
  const virtual = { ...goods, maxbuy: '', isvirtual: 1, data: 'A\nB\nC' }
  const id = await launch({ isaddress: 0, goods: [virtual] })
  redeem(buy(id, 2).charge)
  // Codes are handed out in the order of their lines, one for each piece.
  expect(newest().virtualTxts).toEqual(['A', 'B'])
  endOrder(newest(), REFUNDED)
  redeem(buy(id, 1, FRIEND).charge)
  expect(newest().virtualTxts).toEqual(['C'])
  // The refunded codes stay used up.
  expect(() => buy(id, 1)).toThrow('库存不足')
})

test('only the station sees codes and secrets, and only users with the code see the rest', async () => {
  const virtual = { ...goods, isvirtual: 1, isonlyone: 1, data: 'SECRET' }
  const id = await launch({ privacy: 1, cryptcode: 'SECRET12', goods: [virtual] })
  const locked = expect.objectContaining({ code: PRIVATE })
  // 'SECRET' is the beginning of the right code, which shows that a partial match doesn't open the
  // project.
  for (const cryptcode of ['', 'SECRET']) {
    expect(() => show(id, FAN, { cryptcode })).toThrow(locked)
  }
  // Without the code, no request reveals anything or sells anything.
  for (const path of ['/join', '/join/rank', '/join/buystats', '/join/build']) {
    expect(() => call(FAN, path, { id })).toThrow(locked)
  }
  expect(call(FAN, '/join', { id, cryptcode: 'SECRET12' })).toEqual({ list: [] })
  const open = show(id, FAN, { cryptcode: 'SECRET12' })
  // Both the project's code and the virtual goods contain this word, so one search through the
  // whole answer covers both.
  expect(JSON.stringify(open)).not.toContain('SECRET')
  // Supporters get each line as a paragraph with its markup escaped, while the edit view below
  // returns the description as it was typed.
  expect(open.desc).toBe('<p>一起&#60;b&#62;点亮&#60;/b&#62;</p><p>回家的路</p>')
  // The head of another station is told that the project doesn't exist, rather than that a right
  // is missing.
  expect(() => show(id, OTHER_HEAD, { edit: 1 })).toThrow('活动不存在')
  expect(show(id, PLANNER, { edit: 1 })).toMatchObject({ cryptcode: 'SECRET12', desc: form.desc })
})

test('only members of the station with the right for an action can change a project', async () => {
  const yyaid = await launch()
  // One body serves all three requests: the edit form reads id, and the others read yyaid.
  const body = { ...form, id: yyaid, yyaid }
  const acts = { '/editinfo': 'F004', '/mine/isaddress': 'F004', '/mine/dolink': 'F006' }
  for (const [path, right] of Object.entries(acts)) {
    // Besides a supporter and the head of another station, a member of the same station who has
    // only the other right is refused.
    for (const who of [FAN, OTHER_HEAD, right === 'F004' ? FINANCE : PLANNER]) {
      expect(() => call(who, path, body), `${path} ${who}`).toThrow()
    }
    // The same body succeeds for a member with the right, so the refusals above come from the user
    // and not from the fields.
    call(right === 'F004' ? PLANNER : FINANCE, path, body)
  }
})

test('only members with a right about projects see the figures of a project', async () => {
  const id = await launch({ privacy: 1 })
  for (const path of ['/mine/status', '/mine/sales']) {
    // Sends the project under both names because status reads id and sales reads actid. No code is
    // sent, although the project is private.
    const look = (who: number) => () => call(who, path, { id, actid: id })
    for (const who of [HEAD, FINANCE, PLANNER]) expect(look(who), path).not.toThrow()
    expect(look(DESIGNER), path).toThrow('您暂无权限')
  }
})

test('a station whose certification was refused can’t launch a project', () => {
  stationOfUser(HEAD)!.status = REFUSED_STATION
  expect(() => call(HEAD, '/apply', form)).toThrow('认证未通过')
})

test('staff approve a project only after its station', async () => {
  const station = stationOfUser(HEAD)!
  station.status = 0
  const id = await launch()
  // launch normally ends with the project online. With an uncertified station it stays in review,
  // because the desk refuses the approval.
  expect(projectOf(id).status).toBe(IN_REVIEW)
  station.status = CERTIFIED
  await review(id, '通过')
  expect(projectOf(id).status).toBe(ONLINE)
})

// Each row spoils one field of an otherwise valid form. The first end also lies in the past, but
// termOf compares it with the start first, which decides the message.
test.each([
  [{ expire: at(-2) }, '结束时间应晚于开始时间'],
  [{ start: '0001-01-01 00:00' }, '开始时间不能早于一年前'],
  [{ amount: '很多' }, '目标金额应为数字'],
  [{ goods: [{ ...goods, store: '1.5' }] }, '库存应为整数'],
  [{ goods: [{ ...goods, price: '0' }] }, '价格应在'],
  [{ goods: [] }, '请添加商品'],
])('the service refuses invalid fields: %o', (fields, says) => {
  expect(() => call(HEAD, '/apply', { ...form, ...fields })).toThrow(says)
})

test('goods and projects with supporters keep their identity, and other changes are refused with a reason', async () => {
  const id = await launch()
  redeem(buy(id, 1).charge)
  const [stored] = show(id, HEAD, { edit: 1 }).goods
  // Keeps the id of the stored goods, so the form changes them instead of adding a row. A new
  // stock and description are allowed; the changed isprepaid is ignored once the project is
  // online.
  const changed = { ...stored, store: '9', memo: '新的说明', isprepaid: 1 }
  const { stime } = show(id)
  const save = (item: object, fields: object = {}) =>
    call(HEAD, '/editinfo', { ...form, ...fields, id, goods: [{ ...changed, ...item }, goods] })
  for (const fixed of [{ name: '别的' }, { price: '99' }, { icon: '/upfile/b.png' }]) {
    expect(() => save(fixed)).toThrow('已有人购买')
  }
  for (const fixed of [{ title: '别的' }, { ads: '/upfile/b.png' }]) {
    expect(() => save({}, fixed)).toThrow('已有人参与')
  }
  expect(() => save({}, { start: at(2) })).toThrow('已经开始')
  // This save is accepted, but an online project keeps its address setting and postage whatever
  // the form says.
  save({}, { isaddress: 0 })
  // The clock may advance by a second between two requests.
  expect(show(id)).toMatchObject({ isaddress: 1, postage: 6, stime: expect.closeTo(stime, -1) })
  // The second row of the form had no id, so it became new goods with the same name and its own
  // stock of 3.
  expect(show(id).goods).toMatchObject([
    { name: '礼包A', price: 12.5, quantity: 9, memo: '新的说明', isprepaid: 0 },
    { name: '礼包A', quantity: 3 },
  ])
  // The project is online, which is enough for a refusal; the paid piece would be a second reason.
  expect(() => call(HEAD, '/mine/delete', { yyaid: id, id: stored!.id })).toThrow('无法删除')
})

test('nobody pays for goods that the station has renamed in the meantime', async () => {
  const id = await launch()
  const { charge } = buy(id, 1)
  const [stored] = show(id, HEAD, { edit: 1 }).goods
  // Renaming is possible here because the order is still unpaid and doesn't count as sold.
  call(HEAD, '/editinfo', { ...form, id, goods: [{ ...stored, name: '别的' }] })
  expect(redeem(charge)).toBe(false)
  // A buyer whose page still shows the old name sends it along and is refused, even though the id
  // is right.
  const items = [{ id: stored!.id, nums: 1, name: stored!.name }]
  expect(() => buy(id, 1, FAN, { items })).toThrow('内容有变动')
})

test('the shipping link opens once and accepts a tracking number for each order', async () => {
  const yyaid = await launch()
  // Buys one piece twice to get two orders; their ids name the fields of the shipping form.
  const ids = [1, 1].map((pieces) => {
    redeem(buy(yyaid, pieces).charge)
    return newest().id
  })
  const { link } = call<{ link: string }>(HEAD, '/mine/dolink', { yyaid })
  // Without numbers the page is only opened. Otherwise each number is posted for the order at the
  // same position in ids, and next is the address that the returned form submits to.
  const open = async (url: string, ...numbers: string[]) => {
    const fields = numbers.flatMap((trackno, index) => [
      [`express-${ids[index]}`, 'jd'],
      [`trackno-${ids[index]}`, trackno],
    ])
    const body = numbers.length ? new URLSearchParams(fields) : undefined
    const answer = await pages.request(url, body ? { method: 'POST', body } : undefined)
    const page = await answer.text()
    return { page, next: /action="([^"]+)"/.exec(page)?.[1] ?? '' }
  }
  const first = await open(link)
  expect(first.page).toContain('陈小满')
  // Opening the link has used it up, so continuing is possible only through the address in the
  // form.
  expect((await open(link)).page).toContain('链接已失效')
  // An invalid number stays in the form and doesn't stop the other parcel.
  const wrong = await open(first.next, 'JD 12', 'JD1234567')
  expect(wrong.page).toMatch(/已提交1个包裹；运单号只能是[^]*value="jd" selected[^]*value="JD 12"/)
  // The newest order is the second one, whose number was valid and was stored despite the error in
  // the first.
  expect(newest()).toMatchObject({ shipstatus: 1, logistics: [{ trackno: 'JD1234567' }] })
  // Only the parcel with the rejected number is left, so a single number for the first order is
  // sent.
  expect((await open(wrong.next, 'JD12')).page).toContain('已提交1个包裹')
})

const member = (fields: object) => ({ userid: FINANCE, role: 1, access: ['F006'], ...fields })

// The changes are functions because they must take effect after the links have been made, not
// while the table is built.
test.each<[string, () => unknown]>([
  ['its user has left the station', () => call(HEAD, '/teamer/deluser', member({}))],
  ['its user has lost the right', () => call(HEAD, '/teamer/edituser', member({ access: [] }))],
  ['a day has passed', () => moveClock(DAY)],
])('the shipping link shows no address once %s', async (_, change) => {
  const yyaid = await launch()
  redeem(buy(yyaid, 1).charge)
  const open = async (url: string) => (await pages.request(url)).text()
  const copy = () => call<{ link: string }>(FINANCE, '/mine/dolink', { yyaid }).link
  // Two links are needed because opening uses one up: the first stays unopened, and the second is
  // opened to get the address of its form. Both stages must stop working after the change.
  const [link, other] = [copy(), copy()]
  const next = /action="([^"]+)"/.exec(await open(other))![1]!
  change()
  for (const page of [
    await open(link),
    await (await pages.request(next, { method: 'POST' })).text(),
  ])
    expect(page).toContain('链接已失效')
})

test('the figures of a station change with each payment, and money for a splash day can’t be withdrawn', async () => {
  const id = await launch()
  const figures = () => {
    const { totalAmount, lastAmount, payStats } = call<{ datas: StationMoney }>(
      FINANCE,
      '/stats/sitev2',
    ).datas
    return [totalAmount, lastAmount, payStats.vals.at(-1)!]
  }
  // The station has other money already, so the test compares differences instead of totals.
  const before = figures()
  redeem(buy(id, 1).charge)
  // The total, the amount still to be withdrawn and the last value of the chart each grow by 12.5
  // plus 6 for postage.
  expect(figures()).toEqual(before.map((sum) => sum + 18.5))

  const mine = (status: number) =>
    call<{ list: StationProject[] }>(HEAD, '/mine/main', { status }).list.map((row) => row.id)
  expect(mine(0)[0], 'the newest project comes first').toBe(id)
  const toWithdraw = () => mine(3)
  // The money of a running project can't be withdrawn yet; it is listed only after the clock has
  // passed the end.
  expect(toWithdraw()).not.toContain(id)
  moveClock(25 * HOUR)
  expect(toWithdraw()).toContain(id)
  projectOf(id).reserve = 20260520
  expect(toWithdraw()).not.toContain(id)
  // With a splash day reserved, the 18.5 leaves the withdrawable amount again, which returns to
  // its earlier value.
  expect(figures()[1]).toBe(before[1])
  expect(() => call(PLANNER, '/stats/sitev2')).toThrow('您暂无权限')
  expect(() => call(FAN, '/mine/main')).toThrow('还没有应援站')
})

/** Sends the form of a new project with its key and the keys of earlier attempts without a response. */
const send = (goods: object[], _once_: string, ..._earlier_: string[]) =>
  once(
    { path: '/idols/apply', token: `${HEAD}`, body: { ...form, goods, _once_, _earlier_ } },
    async (body) => ({ code: 0, ...call<{ id: number }>(HEAD, '/apply', body) }),
  ) as Promise<unknown> as Promise<{ id: number }>
const [poster, badge, card] = ['海报', '徽章', '小卡'].map((name) => ({ ...goods, name }))
const namesIn = (id: number) => projectOf(id).goods.map(({ name }) => name)

test('a form that is corrected after a lost response updates the created project and its goods', async () => {
  const { id } = await send([poster!, badge!], 'a')
  // The key of the lost attempt leads to the project it created, so the same id comes back. The
  // poster gets its new price, and the badge is removed because the corrected form no longer has
  // it.
  expect(await send([{ ...poster, price: '20' }], 'b', 'a')).toMatchObject({ id })
  // Both earlier keys are sent. The poster must still be recognised as the same goods, while the
  // card is added.
  await send([{ ...poster, price: '20' }, card!], 'c', 'a', 'b')
  const { datas } = call<{ datas: LaunchedProject }>(HEAD, '/mine/status', { id })
  expect(datas.goods.map(({ name, price }) => [name, price])).toEqual([
    ['海报', 20],
    ['小卡', 12.5],
  ])
})

// In the second row the colleague sends no goods. Stored goods that a form leaves out stay, so
// this counts as a change without altering the list.
test.each<[string, (id: number) => unknown, string]>([
  ['is online in the meantime', (id) => review(id, '通过'), '活动已上线'],
  [
    'a colleague has changed in the meantime',
    (id) => call(PLANNER, '/apply', { ...form, id, goods: [] }),
    '其他人刚刚修改过',
  ],
])('a refused correction changes nothing in a project that %s', async (_, change, says) => {
  const { id } = await send([poster!, badge!], 'a')
  await change(id)
  await expect(send([card!], 'b', 'a')).rejects.toThrow(says)
  // Neither the new card was added nor the missing badge removed, so the clean-up after a
  // correction doesn't run when the save is refused.
  expect(namesIn(id)).toEqual(['海报', '徽章'])
})
