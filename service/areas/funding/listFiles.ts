import { Refusal } from '../../core/area'
import { userOf } from '../../core/db'
import { pages } from '../../core/pages'
import { ownProject, type StoredProject } from './projects'

/** Lists of a project that its station downloads and opens with a table program. */

/** The right to have them, and to enter what was sent. */
export const LISTS = 'F006'

/** A cell of the list. A table program must not take what a supporter wrote for a formula. */
const cell = (value: string) => `"${value.replace(/^(?=[=+\-@\t\r])/, "'").replaceAll('"', '""')}"`

/** Serves a list, its head first, to those of the station who may have it. */
export function serveList(path: string, make: (project: StoredProject) => string[][]) {
  pages.get(path, (context) => {
    const { s, __sid = '' } = context.req.query()
    const user = userOf(__sid)
    if (!user) return context.text('登录已失效,请重新登录', 401)
    try {
      const rows = make(ownProject(user, s, LISTS))
      const list = rows.map((row) => row.map(cell).join(',')).join('\r\n')
      // The mark at the front tells table programs how the characters are written.
      return context.body(`\ufeff${list}`, 200, { 'Content-Type': 'text/csv; charset=utf-8' })
    } catch (error) {
      if (error instanceof Refusal) return context.text(error.msg, 403)
      throw error
    }
  })
}
