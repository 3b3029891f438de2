import { rowsOf, number, text, type Body } from './area'
import { records, userOf } from './db'

/** Number of writes to remember. Retries follow soon after the first attempt. */
const MOST = 1000
/**
 * Number of earlier attempts that a form can name. Without a limit, one request could push out the writes of all other
 * users.
 */
const MOST_TRIES = 100

export type Answer = Body & { code: number }

const writes = records(() => ({
  answers: new Map<string, Promise<Answer>>(),
  /** User ids by token. A token stays known after its session has ended, so that a repeated sign-out is recognised. */
  writers: new Map<string, number>(),
}))

/** Describes how a corrected form changes the record that its first attempt created. */
interface Correction {
  /** Sent with the form, so that it updates the record instead of creating another one. */
  fields: Body
  /**
   * Removes what only the first attempt contained. Runs once the form is accepted, and returns fields that replace
   * those of the response.
   */
  finish?: () => Body
}

/**
 * Only describes the correction, because the form may still be refused. Returns nothing if the record can't be changed.
 */
type Change = (made: Body, body: Body) => Correction | undefined

const changes = new Map<string, Change>()

/**
 * Registers how corrected forms are handled, by path. After a lost response, users correct their input and send the
 * form again. This must not create a second record.
 */
export const onCorrectedForm = (own: Record<string, Change>) =>
  Object.entries(own).forEach(([path, change]) => changes.set(path, change))

/** For forms that update a record when they contain its id. */
export const byId: Change = ({ id }) => ({ fields: { id } })

/** For records that can be deleted or withdrawn, but not changed. */
export const unchangeable: Change = () => undefined

/**
 * Gives the new rows of a corrected form the ids of the rows that its first attempt created. `rest` has the ids that
 * are left over.
 */
export function sameRows(sent: unknown, made: unknown) {
  const before = rowsOf(sent)
  const rest = (made as number[]).filter((id) => !before.some((row) => number(row.id) === id))
  const rows = before.map((row) => (number(row.id) ? row : { ...row, id: rest.shift() ?? 0 }))
  return { rows, rest }
}

async function correct(
  { fields, finish }: Correction,
  content: Body,
  work: (body: Body) => Promise<Answer>,
): Promise<Answer> {
  // Revision 0, because the author of a new form hasn't seen any change that others have made since the first attempt.
  const answer = await work({ edits: 0, ...content, ...fields })
  return answer.code === 0 ? { ...answer, ...finish?.() } : answer
}

interface Write {
  path: string
  token: string
  body: Body
}

/**
 * Executes a write only once per key. A repeated request, sent by the user or by the network, gets the first response
 * again. A form that was corrected in the meantime also names the keys of its earlier attempts.
 */
export function once({ path, token, body }: Write, work: (body: Body) => Promise<Answer>) {
  const { _once_, _earlier_, ...content } = body
  if (!text(_once_)) return work(content)
  const { answers, writers } = writes
  const userid = userOf(token)?.id
  if (userid) writers.set(token, userid)
  const nameOf = (key: unknown) => [path, writers.get(token), text(key)].join()

  const name = nameOf(_once_)
  const known = answers.get(name)
  // The app tells the user that a second equal action has not been executed.
  if (known) return known.then((reply) => (reply.code ? reply : { ...reply, isrepeat: 1 }))
  const change = changes.get(path)
  const earlier = change && Array.isArray(_earlier_) ? _earlier_.slice(-MOST_TRIES).map(nameOf) : []
  const first = earlier.map((key) => answers.get(key)).findLast(Boolean)
  const answer = first
    ? first.then((made) => {
        if (made.code !== 0) return work(content)
        const correction = change!(made, content)
        return correction ? correct(correction, content, work) : { ...made, ismade: 1 }
      })
    : work(content)

  // An earlier attempt may still arrive. It then gets the response of this one.
  const names = [name, ...earlier.filter((key) => !answers.has(key))]
  for (const key of names) answers.set(key, answer)
  for (const oldest of answers.keys()) {
    if (answers.size <= MOST) break
    answers.delete(oldest)
  }
  // A refused write may be sent again.
  const forget = () => names.forEach((key) => answers.delete(key))
  answer.then(({ code }) => code !== 0 && forget(), forget)
  return answer
}
