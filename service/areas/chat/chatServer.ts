import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import type { ChannelMessage, ChatUser } from '@/areas/chat/imSrv'
import { CHAT_SUBJECT } from '@/areas/user/talkSubjects'
import { DAY } from '@/libs/core/dates'
import { area, number, page, Refusal, refuse, refuseAccess, text, typedText } from '../../core/area'
import { seconds } from '../../core/clock'
import {
  art,
  db,
  idOf,
  nextId,
  onAccountDeletion,
  records,
  userOf,
  type UserRecord,
} from '../../core/db'
import { addDesk } from '../../core/operator'
import { isStrict, pushed } from '../../core/strict'
import { maskOf, personasOf, unmask } from '../anonymous/personas'
import { findStar } from '../star/stars'
import { isOnCouncil } from '../station/councilSeats'
import { stationOfUser } from '../station/stations'
import { onSaid, takeMessage, type PrivateRow } from './conversations'

/** The chat server manages connections, channels and the delivery of packets. */

interface Client {
  socket: WebSocket
  /** The sign-in token. Empty before the client has signed in. */
  token: string
  channel: number
}

/** One-time keys for signing in on the chat server, with the sign-in tokens that they belong to. */
const keys = new Map<string, string>()
const clients = new Set<Client>()

const send = ({ socket }: Client, packet: object) => socket.send(JSON.stringify(packet))

/**
 * Returns the user of a connection. Closes the connection if its session has ended, because another user may have the
 * phone now.
 */
function ownerOf({ socket, token }: Client): UserRecord | undefined {
  const owner = userOf(token)
  if (token && !owner) socket.close()
  return owner
}

function sendToUser(userid: number, packet: object) {
  for (const client of clients) if (ownerOf(client)?.id === userid) send(client, packet)
}

function sendToChannel(channel: number, packet: object) {
  for (const client of clients) if (client.channel === channel) send(client, packet)
}

interface RoomRow {
  id: number
  stime: number
  fromid: number
  oreftype: number
  orefid: number
  /** The content as JSON text. */
  msg: string
  /** The phone's own number for the message. It identifies a message that is sent again. */
  seqno?: string
}

const row = (starid: number, fromid: number, msg: string, stime = seconds()): RoomRow => ({
  id: nextId('channel'),
  stime,
  fromid,
  oreftype: CHAT_SUBJECT.ROOM,
  orefid: starid,
  msg,
})

const guest = (userid: number, nick: string, emoji: string): ChatUser => ({
  userid,
  nick,
  avatar: art(emoji),
})
const xia = guest(20001, '阿夏', 'rabbit-face')
const mu = guest(20002, '木木', 'bear')
const man = guest(idOf('小满'), '小满', 'cat-face')

function sampleTalk(): RoomRow[] {
  const lines: [minutesAgo: number, user: ChatUser, text: string, quotes?: object][] = [
    [1500, mu, '灯箱明天上线，路过的记得拍照！'],
    [1498, xia, '收到[#OK;]'],
    [26, xia, '今晚的返场也太好听了吧[#色;]'],
    [25, mu, '最后一首我哭了[#流泪;]', { msg: { user: xia, text: '今晚的返场也太好听了吧' } }],
    [24, man, '安可那段我录下来了，晚点发'],
    [3, xia, '明天几点集合？'],
  ]
  return lines.map(([minutes, user, text, quotes]) =>
    row(1, user.userid, JSON.stringify({ text, user, quotes }), seconds() - minutes * 60),
  )
}

/** Messages in the rooms, the oldest first. */
const rooms = records(() => ({ rows: sampleTalk() }))

/** Returns a message as this user may see it. Only its author sees which user is behind a persona. */
function seenBy(viewer: number, said: RoomRow): RoomRow {
  const msg = JSON.parse(said.msg) as ChannelMessage
  const writer = db.users.find(({ id }) => id === said.fromid)
  if (!writer || viewer === writer.id || msg.user.nick === writer.nickname) return said
  const userid = maskOf(writer.id, msg.user.nick)
  return { ...said, fromid: userid, msg: JSON.stringify({ ...msg, user: { ...msg.user, userid } }) }
}

/** Sends a message to all signed-in clients. The phone sorts the messages by room. */
function say(said: RoomRow, speaker?: Client) {
  rooms.rows.push(said)
  for (const client of clients) {
    const viewer = ownerOf(client)
    // The sender's phone already shows the message.
    if (!viewer || client === speaker) continue
    send(client, pushed(254, seenBy(viewer.id, said)))
  }
}

type Quote = NonNullable<NonNullable<ChannelMessage['quotes']>['msg']>

const isQuoteOf = ({ text: words, user }: Quote, rows: readonly RoomRow[]) =>
  rows.some(({ msg }) => {
    const said = JSON.parse(msg) as ChannelMessage
    return said.text === words && said.user.nick === user.nick
  })

/** Removes the user's messages, and their quotes in the replies of others. */
onAccountDeletion(({ id }) => {
  const removed = rooms.rows.filter(({ fromid }) => fromid === id)
  const others = rooms.rows.filter(({ fromid }) => fromid !== id)
  rooms.rows = others.map((said) => {
    const { quotes, ...reply } = JSON.parse(said.msg) as ChannelMessage
    return quotes?.msg && isQuoteOf(quotes.msg, removed)
      ? { ...said, msg: JSON.stringify(reply) }
      : said
  })
})

/** The end of each mute, in seconds, by user and star. */
const mutes = records(() => ({ until: new Map<string, number>() }))
const mutedUntil = (userid: number, starid: number) => mutes.until.get(`${userid}/${starid}`) ?? 0

/** Returns the room of a star, or the public square without a star. */
const roomOf = (star?: { id: number; star: string }) =>
  star ? { starid: star.id, star: star.star } : { starid: 0, star: '广场频道' }

/** Checks a quoted message. It must exist, so that nobody can invent quotes of other users. */
function quoted({ msg }: NonNullable<ChannelMessage['quotes']>): ChannelMessage['quotes'] {
  if (!msg) return undefined
  const quote = { text: text(msg.text), user: { nick: text(msg.user?.nick) } }
  return isQuoteOf(quote, rooms.rows) ? { msg: quote } : refuse('引用的消息已不存在，请重新发送')
}

/**
 * Returns the message with only the fields that the service accepts. Users write under their own name or one of their
 * personas. If a persona no longer exists, the message is refused, because sending it under the user's name would
 * reveal them.
 */
function spoken(me: UserRecord, content: string): ChannelMessage {
  const { text: words, user, quotes, star, nday, nuserid } = JSON.parse(content) as ChannelMessage
  const faces = [{ nick: me.nickname, avatar: me.avatar }, ...personasOf(me)]
  const speaker = faces.find(({ nick }) => nick === user?.nick)
  if (!speaker) refuse('该身份已失效，请重新选择')
  if (!typedText(words, 1000)) refuse('发送内容不允许为空哦!')
  const { nick, avatar } = speaker
  return {
    text: text(words),
    user: { nick, avatar, userid: me.id },
    quotes: quotes && quoted(quotes),
    star: roomOf(findStar(star?.starid)),
    nday: nday && number(nday),
    nuserid: nuserid && number(nuserid),
  }
}

/** Sends a private message to all phones of the recipient and of the sender. */
function deliver({ toid, id, fromid, orefid, oreftype, msg, stime, seqno }: PrivateRow) {
  const said = { id, fromid, orefid, oreftype, msg, stime }
  sendToUser(toid, pushed(255, said))
  // The contract has no messages for the sender's other phones.
  if (!isStrict()) sendToUser(fromid, pushed(255, { ...said, toid, seqno }))
}
onSaid(deliver)

function handle(
  client: Client,
  apcode: number,
  seqno: string,
  body: Record<string, unknown>,
): number {
  const { orefid = 0, oreftype = 0, msg } = body
  if (apcode === 1) {
    const token = keys.get(String(body.vkey)) ?? ''
    if (userOf(token)?.id !== number(body.userid)) return 1
    keys.delete(String(body.vkey))
    client.token = token
    return 0
  }
  const me = ownerOf(client)
  if (!me) return 1
  switch (apcode) {
    case 2: {
      client.channel = number(body.chlid)
      const nsize = 126 + [...clients].filter(({ channel }) => channel === client.channel).length
      // Other phones load this picture, so its address never comes from the client.
      const user = { userid: me.id, avatar: me.avatar }
      sendToChannel(client.channel, { apcode: 5, msg: { nsize, user } })
      return 0
    }
    case 3: {
      const toid = number(body.userid)
      const about = { oreftype, orefid, seqno }
      return takeMessage(me.id, toid, about, JSON.parse(text(msg))) ? 0 : 1
    }
    case 4: {
      const starid = number(orefid)
      const words = JSON.stringify(spoken(me, text(msg)))
      const isKnown = rooms.rows.some(
        (said) => said.seqno === seqno && said.fromid === me.id && said.msg === words,
      )
      // A repeated message is confirmed even if its author was muted after the first attempt.
      if (isKnown) return 0
      if (mutedUntil(me.id, starid) > seconds()) refuse('您已被禁言，无法发送消息')
      say({ ...row(starid, me.id, words), seqno }, client)
      return 0
    }
    default:
      return 1
  }
}

/** Returns the result of a packet, with the reason for a refusal. */
function answer(client: Client, apcode: string, seqno: string, body: Record<string, unknown>) {
  try {
    return { code: handle(client, Number(apcode), text(seqno), body) }
  } catch (error) {
    if (error instanceof Refusal) return { code: error.code, msg: error.msg }
    throw error
  }
}

const sockets = new WebSocketServer({ noServer: true, maxPayload: 1024 * 1024 })

/** Accepts websocket connections to `/im`, on the same address as the service. */
export function upgrade(request: IncomingMessage, stream: Duplex, head: Buffer) {
  if (request.url !== '/im') return
  sockets.handleUpgrade(request, stream, head, (socket) => {
    const client: Client = { socket, token: '', channel: -1 }
    clients.add(client)
    socket.on('close', () => clients.delete(client))
    // An invalid frame closes only this connection.
    socket.on('error', () => socket.terminate())
    socket.on('message', (data) => {
      try {
        const { apcode, seqno, msg } = JSON.parse(String(data)) as Record<string, string>
        const body = JSON.parse(msg!) as Record<string, unknown>
        send(client, { apcode: Number(apcode), seqno, ...answer(client, apcode!, seqno!, body) })
      } catch {
        socket.close()
      }
    })
  })
}

/** Returns the star whose room is used for a project. */
let starOfProject: (id: number) => { id: number; star: string } | undefined = () => undefined
export const onRoom = (find: typeof starOfProject) => void (starOfProject = find)

area({
  '/config/websocks': ({ me, token, body, origin }) => {
    const vkey = crypto.randomUUID()
    keys.set(vkey, token)
    return {
      wsinc: {
        uri: `${origin.replace(/^http/, 'ws')}/im`,
        vkey,
        exp: 0,
        userid: me.id,
        chnid: number(body.chnid),
        user: { userid: me.id, avatar: me.avatar },
      },
    }
  },

  '/skill/webim/stats': ({ body }) => {
    const here = [...clients].filter(({ channel }) => channel === number(body.chlid))
    return { stats: { size: 126 + here.length, user: [xia, mu] } }
  },

  /** Returns the room of a project's star. */
  '/skill/webim/idols': ({ body }) => {
    const star = starOfProject(number(body.id))
    return { datas: roomOf(star) }
  },

  '/skill/webim/isnospeak': ({ me, body }) => ({ expire: mutedUntil(me.id, number(body.starid)) }),

  '/skill/webim/nospeak': ({ me, body }) => {
    const [starid, days] = [number(body.starid), number(body.nday)]
    const station = stationOfUser(me.id)
    const mayMute =
      station?.userid === me.id && isOnCouncil(station.id) && station.starid === starid
    if (!mayMute) refuseAccess()
    if (![1, 5, 15, 30].includes(days)) refuse('请选择屏蔽天数')
    const userid = unmask(number(body.userid))
    if (userid === me.id) refuse('不能屏蔽自己')
    mutes.until.set(`${userid}/${starid}`, seconds() + days * DAY)
  },

  '/skill/webim/chmsgs': ({ body, user }) => {
    const before = number(body.minid) || Infinity
    const wanted = number(body.orefid)
    // The public square shows the messages of all rooms.
    const room = rooms.rows.filter(
      ({ id, orefid }) => (!wanted || orefid === wanted) && id < before,
    )
    const rows = page(room.toReversed(), { limit: body.limit })
    return { list: rows.map((said) => seenBy(user?.id ?? 0, said)) }
  },
})

addDesk('rooms', {
  title: '聊天室',
  form: { starid: '明星编号', text: '木木说' },
  rows: () =>
    rooms.rows.slice(-5).map(({ id, msg }) => {
      const { user, text: words } = JSON.parse(msg) as ChannelMessage
      return { id, text: `${user.nick}：${words}` }
    }),
  actions: {
    发言: ({ starid, text: words }) =>
      say(row(number(starid), mu.userid, JSON.stringify({ text: words, user: mu }))),
  },
})
