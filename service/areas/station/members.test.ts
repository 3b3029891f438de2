/*
 * Tests who may manage a station's administrators, who can join, how users are found, and when
 * safe withdrawal may be on. Requests go straight to the handlers through `call`, with the
 * signed-in user passed as an id. Within a test the steps build on each other, since each changes
 * the shared records. `resetRecords` runs before each test, so the tests themselves don't depend
 * on their order.
 */
import { beforeEach, expect, test } from 'vitest'
import type { StationMember } from '@/areas/station/teamerSrv'
import { NO_ACCESS } from '@/libs/core'
import { handlers, type Call } from '../../core/area'
import { db, resetRecords } from '../../core/db'
import { funding } from '../funding/projects'
import { newProject } from '../funding/samples'
import { realNameOf } from '../identity/identity'
import { requireSupervisors, handOver } from './members'
import { requireRight, requireStation, toOwnStation, stationOfUser } from './stations'

beforeEach(resetRecords)

/**
 * Taken by position, so these names depend on the order of `db.users`.
 */
const [FAN, SECOND, HEAD, OTHER_HEAD, FINANCE, PLANNER, NO_PHONE] = db.users.map(({ id }) => id)
const call = <Reply>(who: number | undefined, path: string, body: object = {}) => {
  const me = db.users.find(({ id }) => id === who)!
  return handlers[`/idols/teamer${path}`]!({ body, me, user: me } as Call) as Reply
}
const members = (who = HEAD) => call<{ list: StationMember[] }>(who, '').list

test('the head comes first with all rights, administrators have the granted ones', () => {
  expect(members().map(({ userid, issuper }) => [userid, issuper])).toEqual([
    [HEAD, 1],
    [FINANCE, 0],
    [PLANNER, 0],
    [NO_PHONE, 0],
  ])
  expect(toOwnStation(PLANNER!)).toMatchObject({
    issuper: false,
    role: { userid: PLANNER, role: 2 },
  })
  requireStation(HEAD!, 'F003')
  requireStation(PLANNER!, 'F004')
  // The planner passes with F004 but not with F003, so membership alone isn't enough.
  expect(() => requireStation(PLANNER!, 'F003')).toThrow('暂无权限')
  // Users without a station pass `requireRight`, because its requests are also for themselves.
  requireRight(FAN!, 'F003')
  expect(() => requireStation(FAN!)).toThrow('还没有应援站')
})

test('only the head can search for users and manage rights, and only in their own station', () => {
  // X999 is no known right and is dropped when the user is added. The `sid` is ignored too: the
  // fan ends up in station 801, the station of the signed-in head.
  const grant = { userid: FAN, role: 0, access: ['F002', 'X999'], sid: 802 }
  for (const who of [FAN, FINANCE]) {
    for (const path of ['/search', '/logger', '/adduser', '/edituser', '/deluser']) {
      expect(() => call(who, path, { ...grant, query: '小满' }), path).toThrow()
    }
  }
  call(HEAD, '/adduser', grant)
  expect(toOwnStation(FAN!)).toMatchObject({ id: 801, role: { access: ['F002'], role: 0 } })
  // A member of one station can't be added to another.
  expect(() => call(OTHER_HEAD, '/adduser', grant)).toThrow('已经是粉丝站成员')
  // The other head's station is searched, and the fan isn't a member there.
  expect(() => call(OTHER_HEAD, '/deluser', grant)).toThrow('不是粉丝站管理员')
  expect(() => call(HEAD, '/deluser', { userid: HEAD })).toThrow('不是粉丝站管理员')
  // Goes from role 0 with F002 to role 2 with F001 and F004. Two rights are added, one is
  // withdrawn and the role changes, all in a single log entry.
  call(HEAD, '/edituser', { ...grant, role: 2, access: ['F001', 'F004'] })
  call(HEAD, '/deluser', grant)
  // With this code, the app removes what a former administrator still sees.
  expect(() => members(FAN)).toThrow(
    expect.objectContaining({ code: NO_ACCESS, msg: '您还没有应援站' }) as Error,
  )
  // The log is newest first, so a limit of 3 leaves out the sample entries.
  const { list } = call<{ list: { remark: string }[] }>(HEAD, '/logger', { limit: 3 })
  expect(list.map(({ remark }) => remark)).toEqual([
    '删除管理员',
    '新增权限：查看项目、发起项目；取消权限：查看财务；角色：策划',
    '新增管理员',
  ])
})

// Status 2 is a refused application, which frees its author unless a project is online. An
// application under review always binds.
test.each<[string, number, object | undefined, boolean]>([
  ['is under review', 0, undefined, false],
  ['was refused', 2, undefined, true],
  ['was refused but still has an online project', 2, { status: 1 }, false],
  ['was refused and has no online project', 2, { status: 0 }, true],
])('the applicant of a station that %s can join another one: %s', (_, status, project, joins) => {
  const own = stationOfUser(OTHER_HEAD!)!
  own.status = status
  // Replaces all projects, so that only the given one decides whether the applicant is bound.
  funding.projects = project ? [newProject({ sid: own.id, ...project })] : []
  const join = () => call(HEAD, '/adduser', { userid: OTHER_HEAD, role: 0 })
  if (!joins) return expect(join).toThrow('已经是粉丝站成员')
  join()
  expect(toOwnStation(OTHER_HEAD!)).toMatchObject({ id: 801, issuper: false })
})

// Part of a phone number finds nobody, the full number finds its user. Nicknames match in part, so
// 栗子 finds 一只栗子.
test.each([
  ['', []],
  ['1380000', []],
  ['13800000001', ['小满']],
  ['10086202', ['一只栗子']],
  ['栗子', ['一只栗子']],
])("a search for %o doesn't reveal parts of ids or phone numbers", (query, names) => {
  const { list } = call<{ list: { nickname: string }[] }>(HEAD, '/search', { query })
  expect(list.map(({ nickname }) => nickname)).toEqual(names)
})

test('safe withdrawal needs two verified supervisors at any time', () => {
  const supervise = (isfinance: number, ...userids: unknown[]) =>
    call(HEAD, '/finance', { isfinance, userids })
  expect(() => supervise(1, NO_PHONE)).toThrow('未绑定手机号')
  // Allowed because safe withdrawal is still off. Only the planner remains as a supervisor, so
  // turning it on fails next.
  supervise(0, FINANCE)
  expect(() => call(HEAD, '/isnotify', { issafe: 1 })).toThrow('至少增加2个监督人')
  supervise(1, FINANCE)
  call(HEAD, '/isnotify', { issafe: 1 })
  // Supervisors may see withdrawals, but not switch off their own control.
  expect(() => call(PLANNER, '/isnotify', { issafe: 0 })).toThrow('暂无权限')
  // Both ways to lose a supervisor, taking the role away and removing the member, go through the
  // same check and would leave just one.
  expect(() => supervise(0, FINANCE)).toThrow('至少保留2个监督人')
  expect(() => call(HEAD, '/deluser', { userid: PLANNER })).toThrow('至少保留2个监督人')
  // The refused changes must not have been applied in part.
  expect(members().filter(({ isfinance }) => isfinance)).toHaveLength(2)
  expect(toOwnStation(SECOND!)).toBe(null)

  // A supervisor without a verified identity doesn't count.
  call(HEAD, '/adduser', { userid: SECOND, role: 0 })
  // Marked as a supervisor but not verified, so the list below still holds two ids.
  supervise(1, SECOND)
  expect(requireSupervisors(requireStation(HEAD!))).toEqual([FINANCE, PLANNER])

  // Two accounts of the same person count as one supervisor.
  const planner = realNameOf(PLANNER!)!
  const { idnostr } = planner
  // Changes the stored record itself. Two verified accounts remain but only one id number, so the
  // second check in `requireSupervisors` refuses.
  planner.idnostr = realNameOf(FINANCE!)!.idnostr
  expect(() => requireSupervisors(requireStation(HEAD!))).toThrow('同一身份证')
  planner.idnostr = idnostr

  // The head replaces the planner as a supervisor. This has to come first, because taking the
  // planner out before would leave only one who counts.
  supervise(1, HEAD)
  supervise(0, PLANNER)
  // The former head no longer counts and the new one isn't verified. That leaves only FINANCE, so
  // the handover turns safe withdrawal off instead of failing.
  handOver(
    requireStation(HEAD!),
    db.users.find(({ id }) => id === SECOND)!,
  )
  expect(toOwnStation(SECOND!)).toMatchObject({ issuper: true, isnotify: 0 })
  // Read as the new head, since only the head may open the log.
  const { list } = call<{ list: { remark: string }[] }>(SECOND, '/logger', { limit: 1 })
  expect(list).toMatchObject([{ remark: '监督人不足，安全提现已关闭' }])
})
