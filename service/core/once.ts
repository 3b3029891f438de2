import { rowsOf, number, text, type Body } from './area'
import { records, userOf } from './db'

/** How many writes are remembered: what is sent again comes soon. */
const MOST = 1000
/** How many earlier tries a form can name, or one call would push out those of everybody else. */
const MOST_TRIES = 100

export type Answer = Body & { code: number }

const writes = records(() => ({
  answers: new Map<string, Promise<Answer>>(),
  /** Who sent them, by the token: one that has ended since tells nobody. */
  writers: new Map<string, number>(),
}))

/** How a corrected form changes what its first try has made. */
interface Correction {
  /** Sent with the form, so that it is a change. */
  fields: Body
  /** Removes what only the first try had. Runs once the form is accepted, and returns the updated answer. */
  finish?: () => Body
}

/**
 * Only describes the correction, because the form may still be refused. Returns nothing where the first try can't be
 * changed.
 */
type Change = (made: Body, body: Body) => Correction | undefined

const changes = new Map<string, Change>()

/**
 * For forms that make something. When the answer was lost, people correct what they typed and send it again, and
 * nothing may be there twice.
 */
export const onCorrectedForm = (own: Record<string, Change>) =>
  Object.entries(own).forEach(([path, change]) => changes.set(path, change))

/** What has an id in a form is changed by that. */
export const byId: Change = ({ id }) => ({ fields: { id } })

/** What can be deleted or withdrawn, but not changed. */
export const unchangeable: Change = () => undefined

/**
 * The rows of a form: new ones are those that its first try has made. Gives the ids of what that had besides, too.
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
  // A new form has no mark: its author has not seen what others have changed since the first try.
  const answer = await work({ edits: 0, ...content, ...fields })
  return answer.code === 0 ? { ...answer, ...finish?.() } : answer
}

interface Write {
  path: string
  token: string
  body: Body
}

/**
 * A write comes with a key. One that has been made is not made again, whoever repeats it: the person, as no
 * answer came, or the network by itself. It is answered as it was the first time. A form that was corrected meanwhile
 * names the keys of its earlier tries, too.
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

  // An earlier try that is still on its way has been overtaken.
  const names = [name, ...earlier.filter((key) => !answers.has(key))]
  for (const key of names) answers.set(key, answer)
  for (const oldest of answers.keys()) {
    if (answers.size <= MOST) break
    answers.delete(oldest)
  }
  // What was refused may be tried again.
  const forget = () => names.forEach((key) => answers.delete(key))
  answer.then(({ code }) => code !== 0 && forget(), forget)
  return answer
}
