import type { Conversation, PrivateContent } from '@/areas/chat/imSrv'
import {
  area,
  isOwnFile,
  number,
  page,
  refuse,
  rowsOf,
  text,
  typedText,
  type Body,
} from '../../core/area'
import { seconds } from '../../core/clock'
import { db, publicProfile, nextId, records, type UserRecord } from '../../core/db'
import { addDesk } from '../../core/operator'

/** Private conversations of two users. Each one is about one subject. */

export interface PrivateRow {
  id: number
  fromid: number
  toid: number
  oreftype: number
  orefid: number
  /** The content as JSON text. */
  msg: string
  stime: number
  /** The phone's own number for the message. */
  seqno: string
  isread: boolean
}

type Item = NonNullable<Conversation['target']>

/** Finds the subject of a conversation. Users can send any id, so the function only returns what the viewer may see. */
type FindItem = (id: number, viewer: number) => Item | undefined

const items = new Map<number, FindItem>()

/** Registers how subjects of a kind are found. */
export const addChatItem = (reftype: number, find: FindItem) => void items.set(reftype, find)

const kept = records(() => ({
  /** The oldest first. */
  rows: [] as PrivateRow[],
}))

type Said = Omit<PrivateRow, 'id' | 'isread' | 'stime'> & { stime?: number }

/**
 * Stores a message. Returns nothing if it is already stored, because the phone sends it again after a lost response.
 */
function keep({ stime = seconds(), ...said }: Said): PrivateRow | undefined {
  const isKnown = kept.rows.some(
    ({ fromid, seqno, msg }) =>
      !!said.seqno && fromid === said.fromid && seqno === said.seqno && msg === said.msg,
  )
  if (isKnown) return undefined
  const row = { id: nextId('privateMessage'), isread: false, stime, ...said }
  kept.rows.push(row)
  return row
}

/** Adds a message to a sample conversation, marked as read. */
export function saidBefore(about: Omit<Said, 'msg' | 'seqno'>, words: string, minutesAgo: number) {
  const msg: PrivateContent = { ostype: 1, text: words }
  const stime = seconds() - minutesAgo * 60
  keep({ ...about, msg: JSON.stringify(msg), seqno: '', stime })!.isread = true
}

type Partner = Pick<Conversation, 'touserid' | 'reftype' | 'refid'>

const between =
  (userid: number, { touserid, reftype, refid }: Partner) =>
  ({ fromid, toid, oreftype, orefid }: PrivateRow) =>
    oreftype === reftype &&
    orefid === refid &&
    ((fromid === userid && toid === touserid) || (fromid === touserid && toid === userid))

const isUnread = (userid: number) => (row: PrivateRow) => row.toid === userid && !row.isread

export const unreadMessages = (userid: number) => kept.rows.filter(isUnread(userid)).length

function profileOf(userid: number) {
  const user = db.users.find(({ id }) => id === userid)
  if (!user) return null
  return { nick: user.nickname, avatar: user.avatar, ename: user.nickname.slice(0, 1) }
}

function conversationsOf({ id }: UserRecord): Conversation[] {
  const found = new Map<string, Conversation>()
  for (const row of kept.rows.toReversed()) {
    if (row.fromid !== id && row.toid !== id) continue
    const touserid = row.fromid === id ? row.toid : row.fromid
    const partner = { touserid, reftype: row.oreftype, refid: row.orefid }
    const key = Object.values(partner).join('/')
    const talk = found.get(key) ?? {
      ...partner,
      touser: profileOf(touserid),
      target: items.get(partner.reftype)?.(partner.refid, id) ?? null,
      lstmsg: { stime: row.stime, msg: JSON.parse(row.msg) as Body },
      unreads: 0,
    }
    talk.unreads += Number(isUnread(id)(row))
    found.set(key, talk)
  }
  return [...found.values()]
}

const partnerIn = (body: Body): Partner => ({
  touserid: number(body.touserid),
  reftype: number(body.oreftype ?? body.reftype),
  refid: number(body.orefid ?? body.refid),
})

function markRead(userid: number, partner: Partner) {
  for (const row of kept.rows.filter(between(userid, partner))) {
    if (row.toid === userid) row.isread = true
  }
}

/**
 * Marks a conversation as read up to the last message that the user saw. Later messages are unread even if the phone
 * has requested them, because the user may have left before the response arrived. If the last message was the user's
 * own, its time may differ from the service's; then only the time decides.
 */
function readUntil(userid: number, partner: Partner, { stime, msg }: Body) {
  const talk = kept.rows.filter(between(userid, partner))
  const words = JSON.stringify(msg)
  const last = talk.findLast((row) => row.stime === stime && row.msg === words)
  for (const row of talk) {
    if (row.toid === userid) row.isread = last ? row.id <= last.id : row.stime <= number(stime)
  }
}

/**
 * Sends a new message to the connected phones. The chat server sets this function, so that messages from reports are
 * delivered, too.
 */
let deliver: (row: PrivateRow) => void = () => {}
export const onSaid = (work: typeof deliver) => void (deliver = work)

/** Reads the content of a message. Users send texts and pictures; only the service sends links. */
function contentOf(sent: unknown): PrivateContent | undefined {
  const { ostype, text: words, src } = (sent ?? {}) as Body
  if (ostype === 1 && typedText(words, 1000)) return { ostype, text: text(words) }
  if (ostype === 2 && isOwnFile(text(src))) return { ostype, src: text(src) }
  return undefined
}

/** Stores a message from a phone and delivers it. Returns whether its content is valid. */
export function takeMessage(fromid: number, toid: number, about: Body, sent: unknown): boolean {
  const content = contentOf(sent)
  if (!content) return false
  const row = keep({
    fromid,
    toid,
    oreftype: number(about.oreftype),
    orefid: number(about.orefid),
    msg: JSON.stringify(content),
    seqno: text(about.seqno),
  })
  if (row) deliver(row)
  return true
}

/**
 * Handles the messages that a phone reports. Those that hadn't arrived before are delivered now. A refused message
 * doesn't hold back the others.
 */
function takeReport(me: UserRecord, sent: unknown) {
  const refusals: unknown[] = []
  for (const message of rowsOf(sent)) {
    // Messages in rooms aren't sent again this way.
    if (number(message.reftype) !== 0) continue
    try {
      takeMessage(me.id, number(message.refid), message, message.msg)
    } catch (refusal) {
      refusals.push(refusal)
    }
  }
  if (refusals.length) throw refusals[0]
}

area({
  '/skill/webim/users': ({ me, body }) => ({ list: page(conversationsOf(me), body) }),

  '/skill/webim/immsgs': ({ me, body }) => {
    const partner = partnerIn(body)
    const before = number(body.minid) || Infinity
    const talk = kept.rows.filter(between(me.id, partner)).filter(({ id }) => id < before)
    if (before === Infinity) markRead(me.id, partner)
    const rows = page(talk.toReversed(), { limit: body.limit })
    return {
      list: rows.map(({ id, seqno, fromid, msg, stime }) => ({
        id,
        seqno,
        userid: fromid,
        msg,
        stime,
      })),
    }
  },

  '/skill/webim/setim': ({ me, body }) => {
    const read = body.readmsg ?? body.lstmsg
    if (read) readUntil(me.id, partnerIn(body), read as Body)
    takeReport(me, body.qmsgs)
  },

  '/skill/webim/setmsgs': ({ me, body }) => takeReport(me, body.qmsgs),

  '/skill/webim/touser': ({ body }) => ({
    touser: profileOf(number(body.userid)) ?? refuse('用户不存在'),
  }),
})

addDesk('conversations', {
  title: '私聊',
  rows: () =>
    kept.rows.slice(-5).map(({ id, fromid, toid, msg }) => {
      const said = JSON.parse(msg) as PrivateContent
      const words = said.ostype === 2 ? '[图片]' : said.text
      const text = `${publicProfile(fromid).nick} → ${publicProfile(toid).nick}：${words}`
      return { id, text, actions: ['发送交易提醒'] }
    }),
  actions: {
    发送交易提醒: ({ id }) => {
      const last = kept.rows.find((row) => row.id === Number(id))!
      const card: PrivateContent = {
        ostype: 3,
        title: '交易提醒',
        text: '请在平台内下单，款项由平台担保',
        link: '/pages/helpcenter/index',
      }
      const { fromid, toid, oreftype, orefid } = last
      const about = { fromid, toid, oreftype, orefid }
      deliver(keep({ ...about, msg: JSON.stringify(card), seqno: '' })!)
    },
  },
})
