import type {
  Entry,
  EntryRow,
  LedgerProject,
  LedgerStation,
  LedgerStats,
} from '@/areas/ledger/billSrv'
import { dateStr } from '@/libs/core/dates'
import { addMoney } from '@/libs/core/money'
import { area, isOwnFile, number, page, refuse, text, typedText, type Body } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile, nextId } from '../../core/db'
import { edit, editsOf } from '../../core/edits'
import { onCorrectedForm } from '../../core/once'
import { findStation } from '../station/stations'
import {
  amountOf,
  dayOf,
  entriesOf,
  entryIn,
  isOpen,
  ledgers,
  ownLedger,
  paidAt,
  projectsIn,
  readersOf,
  readLedger,
  sumOf,
  type StoredEntry,
} from './ledgers'
import { TEMPLATE } from './tables'

/** Requests for the projects and entries of a ledger, and for the figures derived from them. */

const PICTURES = 9
const LONGEST = { name: 30, purpose: 100, remark: 500 }

/** Entries within a date range, of one project or of all. */
function entriesFor(sid: number, { symd, eymd, projectid, query }: Body): StoredEntry[] {
  const [first, last] = [text(symd), text(eymd) || '9']
  const project = number(projectid)
  const words = text(query).trim()
  return entriesOf(sid).filter(
    (entry) =>
      dayOf(entry) >= first &&
      dayOf(entry) <= last &&
      (project <= 0 || entry.projectid === project) &&
      entry.remark.includes(words),
  )
}

/** Groups entries by a key and returns the sum of each group. */
function sumsBy(entries: StoredEntry[], share: (entry: StoredEntry) => string) {
  const sums = new Map<string, number>()
  for (const entry of entries) {
    sums.set(share(entry), addMoney(sums.get(share(entry)) ?? 0, entry.amount))
  }
  return [...sums]
}

/** Dates outside the current year include the year. */
const dayText = (time: number) =>
  dateStr(time, dateStr(time, 'Y') === dateStr(seconds(), 'Y') ? 'm月d日' : 'Y年m月d日')

function rowOf({ id, projectid, addtime, amount, remark }: StoredEntry): EntryRow {
  const project = ledgers.projects.find((row) => row.id === projectid)
  const { name = '', color = '' } = project ?? {}
  return { id, day: dayText(addtime), amount, project: name, color, remark }
}

onCorrectedForm({
  '/idols/bills/editBill': ({ id }) => ({ fields: { prjbillid: id } }),
  '/idols/bills/editProject': ({ id }) => ({ fields: { projectid: id } }),
})

area({
  '/idols/bills/stats': (call) => {
    const { body, user, origin } = call
    const { id: sid, avatar, name } = readLedger(call)
    const reader = readersOf(sid).find(({ userid }) => userid === user?.id)
    if (reader && number(body.isvisit)) {
      Object.assign(reader, { times: reader.times + 1, lsttime: seconds() })
    }
    const projects = projectsIn(sid)
    const stats: LedgerStats = {
      avatar,
      name,
      lastAmount: sumOf(entriesOf(sid)),
      isopenbill: Number(isOpen(sid)),
      prjusers: readersOf(sid).length,
      projects: projects.length,
      tpl: origin + TEMPLATE,
    }
    const sent = projects.map(({ id, name, color, remark }): LedgerProject => ({
      id,
      name,
      color,
      remark,
      edits: editsOf('ledgerProject', id),
    }))
    return { stats, projects: sent }
  },

  '/idols/bills/setBillState': (call) => {
    const { id } = ownLedger(call, 'P000')
    ledgers.closed = ledgers.closed.filter((sid) => sid !== id)
    if (!number(call.body.isopen)) ledgers.closed.push(id)
  },

  /** Lists the stations that keep a ledger. */
  '/idols/bills/stations': ({ body }) => {
    const words = text(body.query).trim()
    const found = [...new Set(ledgers.entries.map(({ sid }) => sid))]
      .map((sid) => findStation(sid)!)
      .filter(({ name }) => name.includes(words))
    const list = page(found, body).map(({ id, avatar, name }): LedgerStation => ({
      id,
      avatar,
      name,
      bills: entriesOf(id).length,
      isopenbill: Number(isOpen(id)),
    }))
    return { list }
  },

  /* Entries. */

  '/idols/bills/listBill': (call) => {
    const entries = entriesFor(readLedger(call).id, call.body)
    const income = sumOf(entries.filter(({ amount }) => amount > 0))
    const payout = Math.abs(sumOf(entries.filter(({ amount }) => amount < 0)))
    return { list: page(entries, call.body).map(rowOf), stats: { income, payout } }
  },

  '/idols/bills/billDetail': (call) => {
    const entry = entryIn(readLedger(call), call.body.prjbillid)
    const { id, projectid, addtime, amount, userid, remark, thumbs } = entry
    const datas: Entry = {
      id,
      projectid,
      addtime,
      amount,
      nick: publicProfile(userid).nick,
      remark,
      thumbs,
      edits: editsOf('ledgerEntry', id),
      comments: ledgers.comments.filter(({ billid }) => billid === id).length,
    }
    return { datas }
  },

  /** Editing an entry doesn't change its author. */
  '/idols/bills/editBill': (call) => {
    const { me, body } = call
    const station = ownLedger(call, 'P001')
    const known = number(body.prjbillid) ? entryIn(station, body.prjbillid) : undefined
    const project = projectsIn(station.id).find(({ id }) => id === number(body.projectid))
    const thumbs = Array.isArray(body.thumbs) ? body.thumbs.map(text) : []
    if (thumbs.length > PICTURES) refuse(`最多上传${PICTURES}张图片`)
    if (!thumbs.every(isOwnFile)) refuse('请重新上传图片')
    const fields = {
      projectid: project?.id ?? refuse('请选择项目'),
      amount: amountOf(body.amount),
      addtime: paidAt(body.addtime),
      remark: typedText(body.remark, LONGEST.remark),
      thumbs,
    }
    if (known) edit('ledgerEntry', known.id, call, () => Object.assign(known, fields))
    const id = known?.id ?? nextId('ledgerEntry', 7001)
    if (!known) ledgers.entries.push({ id, sid: station.id, userid: me.id, ...fields })
    return { id }
  },

  '/idols/bills/deleteBill': (call) => {
    const gone = entryIn(ownLedger(call, 'P001'), call.body.prjbillid)
    ledgers.entries = ledgers.entries.filter((entry) => entry !== gone)
    ledgers.comments = ledgers.comments.filter(({ billid }) => billid !== gone.id)
  },

  /* Projects. */

  '/idols/bills/editProject': (call) => {
    const { body } = call
    const projectid = number(body.projectid)
    // An entry needs a project, so users who may add entries may add projects, too.
    const { id: sid } = ownLedger(call, 'P002', ...(projectid ? [] : ['P001']))
    const known = projectsIn(sid).find(({ id }) => id === projectid)
    const name = typedText(body.name, LONGEST.name, '应援项目')
    const color = text(body.color)
    if (projectid && !known) refuse('项目不存在')
    if (!name) refuse('请输入项目名称')
    // Imported tables refer to projects by name.
    if (projectsIn(sid).some((row) => row !== known && row.name === name)) refuse('项目名称已存在')
    if (!/^#[\da-f]{6}$/i.test(color)) refuse('请选择代表颜色')
    const fields = { name, color, remark: typedText(body.remark, LONGEST.purpose, '项目用途') }
    if (known) edit('ledgerProject', known.id, call, () => Object.assign(known, fields))
    const id = known?.id ?? nextId('ledgerProject', 71)
    if (!known) ledgers.projects.push({ id, sid, ...fields })
    return { id }
  },

  /** Deleting a project keeps its entries. */
  '/idols/bills/deleteProject': (call) => {
    const { id: sid } = ownLedger(call, 'P002')
    const gone = projectsIn(sid).find(({ id }) => id === number(call.body.projectid))
    if (!gone) refuse('项目不存在')
    ledgers.projects = ledgers.projects.filter((project) => project !== gone)
    for (const entry of ledgers.entries) if (entry.projectid === gone.id) entry.projectid = 0
  },

  /* Charts. */

  /** Sorted by size, because only the largest projects get their own slice. */
  '/idols/bills/pieStats': (call) => {
    const entries = entriesFor(readLedger(call).id, call.body).filter(({ projectid }) => projectid)
    const list = sumsBy(entries, ({ projectid }) => String(projectid))
      .map(([projectid, data]) => ({ projectid: Number(projectid), data }))
      .sort((one, other) => Math.abs(other.data) - Math.abs(one.data))
    return { list }
  },

  '/idols/bills/lineStats': (call) => {
    const entries = entriesFor(readLedger(call).id, call.body)
    const sums = sumsBy(entries, (entry) => `${dayOf(entry)}/${entry.projectid}`)
    const list = sums.map(([place, data]) => {
      const [symd, projectid] = place.split('/')
      return { symd, projectid: Number(projectid), data }
    })
    return { list }
  },
})
