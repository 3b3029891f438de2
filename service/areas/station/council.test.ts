/*
 * Tests how a station gets a council seat, what it sees of complaints and which operations it may
 * request. App requests go through `ask`, staff decisions through `press`, and both act on the
 * same records. Tests that read council data first seat station 801, because the council paths
 * refuse its head until then. `complain` and `counts` cover the way from a fan's complaint to the
 * number that the council sees.
 */
import { KIND, PAID, UNPAID } from '@/areas/order/orderRecord'
import { expect, test } from 'vitest'
import type { Complaint, Oversight, WatchedStation } from '@/areas/station/councilSrv'
import { HOUR } from '@/libs/core/dates'
import { handlers, type Call } from '../../core/area'
import { moveClock } from '../../core/clock'
import { db } from '../../core/db'
import { operator } from '../../core/operator'
import { call, FAN, FINANCE, HEAD, OTHER_HEAD } from '../../testing'
import '../help/handlers'
import { openTicket } from '../help/tickets'
import { changeOrder, findOrders } from '../order/orders'
import './council'
import { toOwnStation } from './stations'

const STAR = 1
const [OWN, WATCHED] = [801, 802]
const ask = <Reply = object>(who: number, path: string, body: object = {}) =>
  call<Reply>(who, `/council/${path}`, { starid: STAR, ...body })
/**
 * The action is a Chinese label, so it must be encoded to become part of the path.
 */
const press = (desk: string, action: string, id: number) =>
  operator.request(`/${desk}/${encodeURIComponent(action)}`, {
    method: 'POST',
    body: JSON.stringify({ id }),
  })
const apply = (who: number, ...remarks: string[]) => ask(who, 'apply', { remarks })
const link = 'https://weibo.example/1'

test("a station can't apply twice at a time, but again after a refusal", async () => {
  // Three blank links count as none, so this fails before an application is stored.
  expect(() => apply(HEAD, '', ' ', '')).toThrow('请填写活动链接')
  expect(() => apply(FINANCE, link)).toThrow('您非粉丝站站长')
  apply(HEAD, link)
  expect(toOwnStation(HEAD)).toMatchObject({ isCouncil: 0, isCouncilWaitCheck: 1 })
  expect(() => apply(HEAD, link)).toThrow('正在审核中')
  await press('stations', '拒绝理事申请', OWN)
  // This would throw if the refusal had left the old application in place.
  apply(HEAD, link)
  await press('stations', '同意理事申请', OWN)
  expect(toOwnStation(HEAD)).toMatchObject({ isCouncil: 1, isCouncilWaitCheck: 0 })
  expect(() => apply(HEAD, link)).toThrow('已是理事站')
})

/**
 * Maps station ids to complaint counts. `main` drops stations without complaints, so an empty
 * object means that nothing counts.
 */
const counts = () =>
  Object.fromEntries(ask<Oversight>(HEAD, 'main').evtSites.map(({ sid, nsize }) => [sid, nsize]))

test('the council counts the complaints of three months, without claims', async () => {
  await press('stations', '设为理事站', OWN)
  const about = { userid: FAN, title: '没有发货', data: '一个月了', sid: WATCHED }
  openTicket(about)
  // The `step` marks this ticket as a guarantee claim, so the count below stays at 1.
  openTicket({ ...about, step: { step: 0, marks: [] } })
  expect(counts()).toEqual({ [WATCHED]: 1 })
  const { list } = ask<{ list: Complaint[] }>(FINANCE, 'events', { sid: WATCHED })
  expect(list[0]).toMatchObject({ title: '没有发货' })
  // Two days past the term of 90 days, so the complaint is too old to count.
  moveClock(92 * 24 * HOUR)
  expect(counts()).toEqual({})
})

/** A fan complains about an order for a project of the council station. */
async function complain(status = PAID) {
  await press('stations', '设为理事站', OWN)
  const [order] = findOrders(({ userid, optype }) => userid === FAN && optype === KIND.FUNDING)
  changeOrder(order!, { status })
  db.files.set('/a.png', { type: 'image/png', bytes: new Uint8Array() })
  const about = { orderid: order!.id, categoryid: 1, title: '没有发货', data: '一个月了' }
  const me = db.users.find(({ id }) => id === FAN)!
  const complaint = { body: { ...about, attchs: ['/a.png'] }, me, user: me }
  // Calls the handler directly with just the body and the user, hence the cast.
  handlers['/hcenter/event/publish']!(complaint as unknown as Call)
  return me
}

test("a complaint about an unpaid order doesn't count against the station", async () => {
  await complain(UNPAID)
  expect(counts()).toEqual({})
})

test('a complaint about an order counts against the station that launched the project', async () => {
  const me = await complain()
  expect(counts()).toEqual({ [OWN]: 1 })

  // The station can read the complaint, but not who wrote it.
  const { list } = ask<{ list: Complaint[] }>(HEAD, 'events', { sid: OWN })
  // Turns the whole answer into text, so that the search below also covers nested fields.
  const read = (who: number, path: string) => {
    const reader = db.users.find(({ id }) => id === who)!
    const call = { body: { eventid: list[0]!.id }, me: reader, user: reader }
    return JSON.stringify(handlers[`/hcenter/event/${path}`]!(call as unknown as Call))
  }
  // Adds a message by the fan, so that `replys` has an author to hide as well.
  const answer = { body: { eventid: list[0]!.id, data: '还是没有' }, me, user: me }
  handlers['/hcenter/event/doreply']!(answer as unknown as Call)
  for (const path of ['detail', 'replys']) {
    expect(read(HEAD, path)).not.toMatch(new RegExp(`${me.id}|${me.nickname}|${me.avatar}`))
    // The fan's own view contains the id, which shows that the answer isn't simply empty.
    expect(read(FAN, path)).toContain(`${me.id}`)
  }
})

// FINANCE belongs to the council station without being its head, so `events` is missing from that
// user's rows: any member may read it.
test.each([
  ['main', FINANCE],
  ['apstatus', FINANCE],
  ['sites', FINANCE],
  ['dtevent', FINANCE],
  ['main', OTHER_HEAD],
  ['events', OTHER_HEAD],
  ['events', FAN],
])('%s is refused to users who are not supervisors', async (path, who) => {
  await press('stations', '设为理事站', OWN)
  expect(() => ask(who, path, { sid: WATCHED })).toThrow(/站/)
})

test('each operation can be requested once, for another station of the same star', async () => {
  await press('stations', '设为理事站', OWN)
  const { list } = ask<{ list: WatchedStation[] }>(HEAD, 'sites')
  expect(list.map(({ id }) => id)).toEqual([802, 804, 805])
  const request = (fields: object = {}) =>
    ask(HEAD, 'dtevent', { sid: WATCHED, optype: '2', remark: '停更', thumbs: [], ...fields })
  // Each case spoils one field of a valid request: the own station, a station outside the list
  // above, an unknown operation, and a picture that was never uploaded.
  for (const fields of [{ sid: OWN }, { sid: 803 }, { optype: '5' }, { thumbs: ['/x.png'] }]) {
    expect(() => request(fields)).toThrow()
  }
  // Passes only because the refused attempts left no request behind.
  request()
  expect(request).toThrow('正在审核中')
  expect(ask(HEAD, 'apstatus')).toEqual({ optypes: ['2'] })
  await press('oversight', '拒绝', 1)
  expect(ask(HEAD, 'apstatus')).toEqual({ optypes: [] })
})
