import { html } from 'hono/html'
import { createHash } from 'node:crypto'
import readXlsxFile from 'read-excel-file/node'
import writeXlsxFile from 'write-excel-file/node'
import { dateStr, DAY } from '@/libs/core/dates'
import { Refusal, area, entryOf, refuse, typedText } from '../../core/area'
import { atMost, readable } from '../../core/bodies'
import { seconds } from '../../core/clock'
import { db, nextId, records, type UserRecord } from '../../core/db'
import { pages } from '../../core/pages'
import { amountOf, ledgers, ownLedger, paidAt, projectsIn, type StoredEntry } from './ledgers'

/** Import of many entries at once: a template to fill in, and a web page to upload it from a computer. */

export const TEMPLATE = '/idols/bills/template.xlsx'
const XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
const LARGEST = 5 * 1024 * 1024

const COLUMNS = ['日期', '项目', '类型（收入/支出）', '金额', '备注']
const TYPES: Record<string, number> = { 收入: 1, 支出: -1 }

pages.get(TEMPLATE, async ({ body }) => {
  const head = COLUMNS.map((value) => ({ value, fontWeight: 'bold' as const }))
  const columns = COLUMNS.map((_, index) => ({ width: index === 4 ? 40 : 20 }))
  const file = await writeXlsxFile([head], { columns }).toBuffer()
  return body(new Uint8Array(file), 200, { 'Content-Type': XLSX })
})

type Cell = string | number | boolean | Date | null

/** Reads the date of a row: a date cell, or a text such as 2026/12/24 or 2026-12-24 18:30. */
function timeIn(cell: Cell): number {
  // Spreadsheets have no time zone, so the UTC fields of the date are the local time that the user typed.
  if (cell instanceof Date) return paidAt(cell.toISOString())
  const [, year, month, day, time = '00:00'] =
    /^(\d{4})[-/.](\d{1,2})[-/.](\d{1,2})(?: +(\d\d:\d\d))?/.exec(String(cell).trim()) ?? []
  return paidAt(`${year}-${month?.padStart(2, '0')}-${day?.padStart(2, '0')} ${time}`)
}

type Fields = Pick<StoredEntry, 'projectid' | 'amount' | 'addtime' | 'remark'>

function entryFrom([day, name, type, amount, remark]: Cell[], sid: number): Fields {
  const wanted = String(name ?? '').trim()
  const project = projectsIn(sid).find((row) => row.name === wanted)
  if (!project) refuse(wanted ? `项目“${wanted}”不存在` : '请填写项目')
  const sign = entryOf(TYPES, String(type ?? '').trim()) ?? refuse('类型应为“收入”或“支出”')
  return {
    projectid: project.id,
    amount: sign * Math.abs(amountOf(amount)),
    addtime: timeIn(day ?? null),
    remark: typedText(String(remark ?? ''), 500, '备注'),
  }
}

const isEmpty = (row: Cell[]) => row.every((cell) => cell === null || cell === '')

/** Reads a filled table. Returns its valid entries, and a message for each invalid row. */
function readTable([head = [], ...rows]: Cell[][], sid: number) {
  const faults: string[] = []
  const entries: Fields[] = []
  if (COLUMNS.some((name, index) => head[index] !== name)) {
    return { entries, faults: ['表格的标题与模板不一致，请使用下载的模板'] }
  }
  rows.forEach((row, index) => {
    if (isEmpty(row)) return
    try {
      entries.push(entryFrom(row, sid))
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      faults.push(`第${index + 2}行：${error.msg}`)
    }
  })
  if (!entries.length && !faults.length) faults.push('表格里没有账目')
  return { entries, faults }
}

interface Pass {
  sid: number
  userid: number
  expire: number
  /** Hashes of the tables that were already imported with this pass. */
  imported: Set<string>
}

/** Upload passes by key. A key only allows importing into one ledger. */
const kept = records(() => ({ passes: new Map<string, Pass>() }))

area({
  '/idols/bills/editPlus': (call) => {
    const { id: sid } = ownLedger(call, 'P001')
    const key = crypto.randomUUID()
    const expire = seconds() + DAY
    kept.passes.set(key, { sid, userid: call.me.id, expire, imported: new Set() })
    return { link: `${call.origin}/idols/bills/import/${key}` }
  },
})

/** Returns the pass for a key, with its user. Refuses it once the user has lost the right to edit the ledger. */
function passOf(key: string): Pass & { me: UserRecord } {
  const pass = kept.passes.get(key)
  const me = db.users.find(({ id }) => id === pass?.userid)
  if (!pass || !me || pass.expire <= seconds()) refuse('链接已失效，请在应用中重新复制')
  ownLedger({ me, body: { sid: pass.sid } }, 'P001')
  return { ...pass, me }
}

const webpage = (says: string[], isOpen = true) =>
  html`<!doctype html>
    <html lang="zh-CN">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width" />
      <meta name="color-scheme" content="only light" />
      <title>批量导入账目</title>
      <style>
        body {
          max-width: 36rem;
          margin: 4rem auto;
          padding: 0 1rem;
          font:
            1rem/1.7 system-ui,
            sans-serif;
        }
        button {
          padding: 0.6rem 2rem;
          border: 0;
          border-radius: 2rem;
          background: #ffd300;
          font: inherit;
        }
      </style>
      <h1>批量导入账目</h1>
      <ul role="status">
        ${says.map((line) => html`<li>${line}</li>`)}
      </ul>
      ${
        isOpen
          ? html`<form method="post" enctype="multipart/form-data">
              <p><input type="file" name="table" accept=".xlsx" aria-label="表格" required /></p>
              <button>上传</button>
            </form>`
          : ''
      }
    </html>`

/**
 * Imports a filled table, either completely or not at all. A repeated upload imports nothing. Returns the messages for
 * the page.
 */
export async function takeTable(key: string, file: Buffer): Promise<string[]> {
  const { sid, me, imported } = passOf(key)
  const [sheet] = await readXlsxFile(file).catch(() => [])
  if (!sheet) return ['文件无法读取，请保持模板的格式']
  const { entries, faults } = readTable(sheet.data as Cell[][], sid)
  if (faults.length) return [...faults, '没有导入任何账目，请修改后重新上传']
  // Browsers and users repeat an upload that got no response.
  const hash = createHash('sha256').update(JSON.stringify(entries)).digest('hex')
  if (imported.has(hash)) {
    return ['这个表格刚才已经导入，没有重复导入', '如需再次导入，请在应用中重新复制链接']
  }
  imported.add(hash)
  for (const entry of entries) {
    const id = nextId('ledgerEntry', 7001)
    ledgers.entries.push({ id, sid, userid: me.id, thumbs: [], ...entry })
  }
  return [`成功导入${entries.length}笔账目`]
}

const IMPORT = '/idols/bills/import/:key'

pages
  .get(IMPORT, (context) => {
    try {
      const { sid } = passOf(context.req.param('key'))
      const names = projectsIn(sid).map(({ name }) => name)
      const today = dateStr(seconds(), 'Y-m-d')
      return context.html(webpage([`日期请写成${today}`, `可以使用的项目：${names.join('、')}`]))
    } catch (error) {
      if (error instanceof Refusal) return context.html(webpage([error.msg], false), 403)
      throw error
    }
  })
  .post(IMPORT, atMost(LARGEST), async (context) => {
    const { table } = await readable(() => context.req.parseBody())
    const file = table instanceof File ? await table.arrayBuffer() : new ArrayBuffer()
    try {
      const says = await takeTable(context.req.param('key'), Buffer.from(file))
      return context.html(webpage(says))
    } catch (error) {
      if (error instanceof Refusal) return context.html(webpage([error.msg], false), 403)
      throw error
    }
  })
