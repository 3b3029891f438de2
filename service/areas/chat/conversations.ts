import type { Conversation, PrivateContent } from '@/areas/chat/imSrv'
import {
  area,
  isOwnFile,
  number,
  page,
  refuse,
  rowsOf,
  text,
  wordsOf,
  type Body,
} from '../../core/area'
import { seconds } from '../../core/clock'
import { db, publicProfile, nextId, records, type UserRecord } from '../../core/db'
import { addDesk } from '../../core/operator'

/** Conversations of two people, each about one thing. */

export interface PrivateRow {
  id: number
  fromid: number
  toid: number
  oreftype: number
  orefid: number
  /** The content, as JSON text. */
  msg: string
  stime: number
  /** The phone's own number for it. */
  seqno: string
  isread: boolean
}

type Item = NonNullable<Conversation['target']>

/** Finds what people talk about. Anybody can write about any number, so it gives only what the viewer may see. */
type FindItem = (id: number, viewer: number) => Item | undefined

const items = new Map<number, FindItem>()

/** Hands in the things of an area that people talk about, by the kind that the chat gives them. */
export const addChatItem = (reftype: number, find: FindItem) => void items.set(reftype, find)

const kept = records(() => ({
  /** The oldest first. */
  rows: [] as PrivateRow[],
}))

type Said = Omit<PrivateRow, 'id' | 'isread' | 'stime'> & { stime?: number }

/** Keeps what was said. It may come again when its answer was lost: then there is nothing new. */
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

/** Something in a sample talk, which both have read. */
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
 * Whoever leaves a talk has read it up to the last message that they had there. What came since is unread, also when
 * their phone has asked for it: the answer may have found nobody. Their own words may have another time here.
 */
function readUntil(userid: number, partner: Partner, { stime, msg }: Body) {
  const talk = kept.rows.filter(between(userid, partner))
  const words = JSON.stringify(msg)
  const last = talk.findLast((row) => row.stime === stime && row.msg === words)
  for (const row of talk) {
    if (row.toid === userid) row.isread = last ? row.id <= last.id : row.stime <= number(stime)
  }
}

/** Somebody has to hear of what only a report brings. */
let deliver: (row: PrivateRow) => void = () => {}
export const onSaid = (work: typeof deliver) => void (deliver = work)

/** People send texts and pictures; links come from the service alone. */
function contentOf(sent: unknown): PrivateContent | undefined {
  const { ostype, text: words, src } = (sent ?? {}) as Body
  if (ostype === 1 && wordsOf(words)) return { ostype, text: text(words) }
  if (ostype === 2 && isOwnFile(text(src))) return { ostype, src: text(src) }
  return undefined
}

/** Takes a message from a phone and hands it on. Gives whether it is one. */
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

/** Takes the messages that a phone reports: those that did not come through are delivered now. */
function takeReport(me: UserRecord, sent: unknown) {
  for (const message of rowsOf(sent)) {
    // What was said in rooms has its own way.
    if (number(message.reftype) === 0)
      takeMessage(me.id, number(message.refid), message, message.msg)
  }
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
    if (body.lstmsg) readUntil(me.id, partnerIn(body), body.lstmsg as Body)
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
