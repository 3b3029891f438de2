import { Refusal } from '../../core/area'
import { userOf } from '../../core/db'
import { pages } from '../../core/pages'
import { ownProject, type StoredProject } from './projects'

/** Lists of a project that its station downloads as spreadsheets. */

/** The right to download lists and to enter tracking numbers. */
export const LISTS = 'F006'

/** Escapes a cell. The apostrophe keeps a spreadsheet from running a supporter's text as a formula. */
const cell = (value: string) => `"${value.replace(/^(?=[=+\-@\t\r])/, "'").replaceAll('"', '""')}"`

/** Serves a list, beginning with the header row, to members of the station who have the right to it. */
export function serveList(path: string, make: (project: StoredProject) => string[][]) {
  pages.get(path, (context) => {
    const { s, __sid = '' } = context.req.query()
    const user = userOf(__sid)
    if (!user) return context.text('登录已失效,请重新登录', 401)
    try {
      const rows = make(ownProject(user, s, LISTS))
      const list = rows.map((row) => row.map(cell).join(',')).join('\r\n')
      // The byte order mark tells spreadsheet programs that the text is UTF-8.
      return context.body(`\ufeff${list}`, 200, { 'Content-Type': 'text/csv; charset=utf-8' })
    } catch (error) {
      if (error instanceof Refusal) return context.text(error.msg, 403)
      throw error
    }
  })
}
