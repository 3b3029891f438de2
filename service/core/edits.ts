import { number, refuse, type Call } from './area'
import { records } from './db'

/** By record, the sign-ins that have changed it, one after the other. */
const kept = records(() => ({ authors: new Map<string, string[]>() }))

const authorsOf = (kind: string, id: number) => kept.authors.get(`${kind} ${id}`) ?? []

/** The mark of the last change of a record. It goes out with the record, and its form sends it back. */
export const editsOf = (kind: string, id: number) => authorsOf(kind, id).length

/**
 * Changes a record that several people edit. Who has not seen somebody else's last change would take it back, and
 * is refused. Their own changes stop nobody: a form that met no answer is sent again as it was opened.
 */
export function edit<Reply>(
  kind: string,
  id: number,
  { body, token }: Pick<Call, 'body' | 'token'>,
  change: () => Reply,
): Reply {
  const authors = authorsOf(kind, id)
  const unseen = body.edits === undefined ? [] : authors.slice(number(body.edits))
  if (unseen.some((author) => author !== token)) refuse('其他人刚刚修改过，请重新打开后修改')
  const reply = change()
  kept.authors.set(`${kind} ${id}`, [...authors, token])
  return reply
}
