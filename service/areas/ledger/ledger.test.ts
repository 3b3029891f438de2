import { expect, test } from 'vitest'
import writeXlsxFile from 'write-excel-file/node'
import type {
  Entry,
  EntryRow,
  EntrySums,
  LedgerProject,
  LedgerStats,
  Reader,
} from '@/areas/ledger/billSrv'
import { dateStr } from '@/libs/core'
import { HOUR } from '@/libs/core/dates'
import { moveClock } from '../../core/clock'
import { call, FAN, FINANCE, FRIEND, HEAD, OTHER_HEAD } from '../../testing'
import './accounts'
import './comments'
import './readers'
import { takeTable } from './tables'
import '../station/members'

const STATION = 801
const ask = <Reply = object>(who: number, path: string, body: object = {}) =>
  call<Reply>(who, `/bills/${path}`, { sid: STATION, ...body })

const ledger = () => ask<{ stats: LedgerStats; projects: LedgerProject[] }>(HEAD, 'stats')
const left = () => ledger().stats.lastAmount!
const listed = (filter: object = {}) =>
  ask<{ list: EntryRow[]; stats: EntrySums }>(HEAD, 'listBill', { projectid: -1, ...filter })
const detail = (prjbillid: number) => ask<{ datas: Entry }>(HEAD, 'billDetail', { prjbillid }).datas
const entry = (fields: object = {}) => ({
  projectid: ledger().projects[0]!.id,
  amount: -12.5,
  addtime: `${dateStr(null, 'Y-m-d h:i')}:00`,
  ...fields,
})

test('balance and sums follow the entries, and editing an entry keeps its author', () => {
  const before = { left: left(), ...listed().stats }
  ask(HEAD, 'editBill', entry())
  expect(left()).toBe(before.left - 12.5)
  const [row] = listed().list
  const nick = detail(row!.id).nick

  call(HEAD, '/teamer/edituser', { userid: FINANCE, role: 1, access: ['P001'] })
  const second = ledger().projects[1]!
  ask(FINANCE, 'editBill', entry({ prjbillid: row!.id, amount: 20, projectid: second.id }))
  expect(detail(row!.id)).toMatchObject({ amount: 20, nick })
  expect(listed({ projectid: second.id }).list[0]).toMatchObject({ project: second.name })
  expect(listed().stats).toEqual({ income: before.income + 20, payout: before.payout })

  ask(HEAD, 'deleteBill', { prjbillid: row!.id })
  expect({ left: left(), ...listed().stats }).toEqual(before)
})

test('an administrator who may add entries can also add projects for them, but not change others', () => {
  call(HEAD, '/teamer/edituser', { userid: FINANCE, role: 1, access: ['P001'] })
  const project = { name: '应援手幅', color: '#ffcdb0', remark: '' }
  ask(FINANCE, 'editProject', { projectid: 0, ...project })
  const projectid = ledger().projects.find(({ name }) => name === project.name)!.id
  ask(FINANCE, 'editBill', entry({ projectid }))
  for (const path of ['editProject', 'deleteProject']) {
    expect(() => ask(FINANCE, path, { projectid, ...project })).toThrow('您暂无权限')
  }
})

test.each([
  ['letters for an amount', { amount: 'abc' }, '输入的金额必须大于0'],
  ['less than a cent', { amount: 0.001 }, '输入的金额必须大于0'],
  ['an unknown project', { projectid: 1 }, '请选择项目'],
  ['a picture from elsewhere', { thumbs: ['http://evil.example/a.png'] }, '请重新上传图片'],
])('an entry with %s is refused', (_, fields, says) => {
  expect(() => ask(HEAD, 'editBill', entry(fields))).toThrow(says)
})

test('every request for a closed ledger is refused, except to its station and its readers', () => {
  const billid = listed().list[0]!.id
  ask(HEAD, 'setBillState', { isopen: 0 })
  const paths = {
    stats: {},
    listBill: {},
    billDetail: { prjbillid: billid },
    pieStats: {},
    lineStats: {},
    listComment: { billid },
    pubComment: { billid, text: '在吗' },
  }
  const refused = (who: number) =>
    Object.entries(paths).filter(([path, body]) => {
      try {
        ask(who, path, body)
        return false
      } catch (error) {
        expect(error).toMatchObject({ code: 30999 })
        return true
      }
    })
  expect(refused(FAN)).toHaveLength(7)
  expect(refused(FINANCE)).toHaveLength(0)

  const { link } = ask<{ link: string }>(HEAD, 'inviteLink', {
    code: 'abcd1234',
    times: '1',
    hours: '2',
  })
  const s = new URL(link.replace('#/', '')).searchParams.get('s')
  const join = (who: number) => () => ask(who, 'joinPrjUser', { s })
  // Members of the station don't use up the invitation.
  join(HEAD)()
  join(FRIEND)()
  join(FRIEND)()
  expect(refused(FRIEND)).toHaveLength(0)
  expect(join(FAN)).toThrow('邀请链接已失效')

  const remove = () => {
    const { list } = ask<{ list: Reader[] }>(HEAD, 'prjUsers')
    ask(HEAD, 'deletePrjUser', { id: list.find(({ user }) => user.id === FRIEND)!.id })
  }
  remove()
  expect(refused(FRIEND)).toHaveLength(7)

  // A new invitation readmits a removed reader. Once removed again, they can't reuse it, while others still can.
  ask(HEAD, 'inviteLink', { code: 'efgh5678', times: '5', hours: '2' })
  const comeBack = () => ask(FRIEND, 'joinPrjUser', { s: 'efgh5678' })
  comeBack()
  remove()
  expect(comeBack).toThrow('您已被移出')
  moveClock(2 * HOUR)
  expect(() => ask(FAN, 'joinPrjUser', { s: 'efgh5678' })).toThrow('邀请链接已失效')
})

test("a removed administrator can't return to a closed ledger with an old invitation", () => {
  ask(HEAD, 'setBillState', { isopen: 0 })
  ask(HEAD, 'inviteLink', { code: 'abcd1234', times: '5', hours: '2' })
  call(HEAD, '/teamer/deluser', { userid: FINANCE })
  expect(() => ask(FINANCE, 'joinPrjUser', { s: 'abcd1234' })).toThrow('您已被移出')
})

test.each([
  ['editBill', {}],
  ['deleteBill', {}],
  ['editProject', {}],
  ['deleteProject', {}],
  ['setBillState', { isopen: 0 }],
  ['inviteLink', {}],
  ['prjUsers', {}],
  ['deletePrjUser', {}],
  ['editPlus', {}],
])('%s is limited to members of the station with the right', (path, body) => {
  for (const who of [FAN, OTHER_HEAD, FINANCE]) {
    expect(() => ask(who, path, body)).toThrow(/暂无权限|您还没有应援站/)
  }
})

test('a table is imported completely or not at all, and only with a valid key', async () => {
  const { link } = ask<{ link: string }>(HEAD, 'editPlus')
  const send = async (...rows: (string | number)[][]) => {
    const head = ['日期', '项目', '类型（收入/支出）', '金额', '备注']
    const file = await writeXlsxFile([head, ...rows]).toBuffer()
    return takeTable(link.split('/').at(-1)!, file)
  }
  const rows = [
    ['2024/12/1', '生日应援', '支出', 12.5, '贴纸'],
    ['2024-12-02 18:30', '星星计划', '收入', '300', ''],
  ]
  const before = left()
  expect(await send(...rows)).toContain('第3行：项目“星星计划”不存在')
  expect(left()).toBe(before)

  ask(HEAD, 'editProject', { name: '星星计划', color: '#ffcdb0', remark: '' })
  const tomorrow = dateStr(Date.now() + 24 * HOUR * 1000)
  expect(await send([tomorrow, '生日应援', '支出', 1, ''])).toContain('第2行：日期不能晚于今天')
  expect(await send(...rows)).toContain('成功导入2笔账目')
  expect(await send(...rows)).toContain('这个表格刚才已经导入，没有重复导入')
  expect(left()).toBe(before + 287.5)

  // Entries stay when their project is deleted.
  const project = ledger().projects.at(-1)!
  const [row] = listed({ projectid: project.id }).list
  ask(HEAD, 'deleteProject', { projectid: project.id })
  expect(detail(row!.id)).toMatchObject({ projectid: 0, amount: 300 })
  expect(left()).toBe(before + 287.5)

  moveClock(25 * HOUR)
  await expect(send(...rows)).rejects.toThrow('链接已失效')
})
