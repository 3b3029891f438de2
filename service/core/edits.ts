import { number, refuse, type Call } from './area'
import { records } from './db'

/** The tokens of all sessions that have changed a record, the oldest change first. */
const kept = records(() => ({ authors: new Map<string, string[]>() }))

const authorsOf = (kind: string, id: number) => kept.authors.get(`${kind} ${id}`) ?? []

/** Returns the revision of a record. It is sent with the record, and the form sends it back. */
export const editsOf = (kind: string, id: number) => authorsOf(kind, id).length

/**
 * Changes a record that several people edit. Refuses the change if somebody else has changed the record since the form
 * was opened, because it would undo theirs. The session's own changes don't count: a form without a response is sent
 * again with its old revision.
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
