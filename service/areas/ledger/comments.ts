import { area, number, page, refuse, typedText, type Call } from '../../core/area'
import { seconds } from '../../core/clock'
import { publicProfile, nextId, onAccountDeletion } from '../../core/db'
import { requireReader, ledgers, type StoredComment, type StoredEntry } from './ledgers'

/** Comments on the entries of a ledger. */

/** Returns the entry of a request. Comments on a closed ledger are only for those who may read it. */
function entryOf({ body, user }: Pick<Call, 'body' | 'user'>): StoredEntry {
  const entry = ledgers.entries.find(({ id }) => id === number(body.billid)) ?? refuse('账单不存在')
  requireReader(entry.sid, user)
  return entry
}

const commentsOn = ({ id }: StoredEntry) => ledgers.comments.filter(({ billid }) => billid === id)

const commentIn = (entry: StoredEntry, id: unknown): StoredComment =>
  commentsOn(entry).find((row) => row.id === number(id)) ?? refuse('该评论不存在或已删除')

/** The app expects user profiles as JSON text. */
const userText = (userid: number) => JSON.stringify(publicProfile(userid))

const asSent = ({ id, lineid, userid, touserid, text, stime }: StoredComment) => ({
  id,
  lineid,
  text,
  stime,
  user: userText(userid),
  touser: touserid ? userText(touserid) : '{}',
})

area({
  /** Newest threads first, each with all of its replies. */
  '/idols/bills/listComment': (call) => {
    const comments = commentsOn(entryOf(call))
    const threads = comments.filter(({ lineid }) => !lineid).reverse()
    const list = page(threads, call.body).map((thread) => {
      const childrens = comments.filter(({ lineid }) => lineid === thread.id).map(asSent)
      return { ...asSent(thread), comments: childrens.length, childrens }
    })
    return { list }
  },

  /** The author comes from the session, the addressee from the comment that is replied to. */
  '/idols/bills/pubComment': (call) => {
    const { me, body } = call
    const entry = entryOf(call)
    const answered = number(body.pid) ? commentIn(entry, body.pid) : undefined
    const words = typedText(body.text)
    if (!words) refuse('请填写您留言')
    const id = nextId('ledgerComment', 7501)
    ledgers.comments.push({
      id,
      billid: entry.id,
      userid: me.id,
      text: words,
      stime: seconds(),
      lineid: answered ? answered.lineid || answered.id : 0,
      touserid: answered?.userid ?? 0,
    })
    return { id }
  },

  '/idols/bills/deleteComment': (call) => {
    const gone = commentIn(entryOf(call), call.body.id)
    if (gone.userid !== call.me.id) refuse('只能删除自己的评论')
    ledgers.comments = ledgers.comments.filter(
      (row) => row !== gone && (gone.lineid || row.lineid !== gone.id),
    )
  },
})

onAccountDeletion(({ id }) => {
  const threads = new Set(
    ledgers.comments.filter(({ userid }) => userid === id).map((row) => row.id),
  )
  ledgers.comments = ledgers.comments
    .filter((row) => !threads.has(row.id) && !threads.has(row.lineid))
    .map((row) => (row.touserid === id ? { ...row, touserid: 0 } : row))
})
