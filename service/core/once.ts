import { text } from './area'
import { records } from './db'

/** So many writes are remembered: what is sent again comes soon. */
const MOST = 1000

const writes = records(() => ({ answers: new Map<string, Promise<object>>() }))

/**
 * A write comes with a key. One that has been made is not made again, whoever repeats it: the person, as no
 * answer came, or the network by itself. It is answered as it was the first time.
 */
export function once([path, userid, key]: unknown[], work: () => Promise<object>) {
  if (!text(key)) return work()
  const { answers } = writes
  const write = [path, userid, key].join()
  const known = answers.get(write)
  if (known) return known
  const answer = work()
  answers.set(write, answer)
  const [oldest] = answers.keys()
  if (answers.size > MOST) answers.delete(oldest!)
  // What was refused may be tried again.
  const forget = () => void answers.delete(write)
  answer.then((reply) => 'code' in reply && reply.code !== 0 && forget(), forget)
  return answer
}
