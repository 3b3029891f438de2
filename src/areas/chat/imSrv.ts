import type { ChatItem } from '@/areas/user/chatService'
import { APIPATH } from '@/libs/config'
import { ask, parseAttachments, succeeded, timeStamp, write } from '@/libs/core'
import { emit } from '@/platform/events'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { HeadCount, ImMessage, ImPacket } from './imClient'

declare module '@/platform/storage' {
  interface Stored {
    /** The star whose room the chat of a project opens. */
    _IDOLCHAT_: { starid: unknown; star: unknown }
  }
}

/** A conversation with one person about one thing. */
export interface Conversation {
  touserid: number
  reftype: number
  refid: number
  unreads: number
  touser: { nick: string; avatar: string; ename: string } | null
  /** What they talk about, with its owner. */
  target: (ChatItem & { suserid: number }) | null
  lstmsg: { stime: number; text?: string; msg: Partial<PrivateContent> } | null
}

/** What a private message says: a text, a picture, or a link of the service. */
export type PrivateContent =
  | { ostype: 1; text: string }
  | { ostype: 2; src: string }
  | { ostype: 3; title: string; text: string; link?: string }

/** The line over the chat pages that tells of a broken connection. */
export interface ConnectionStatus {
  isShow: boolean
  msg: string
}

/** Under whose name somebody speaks in a room: their own, or a persona. */
export interface ChatUser {
  userid: number
  nick: string
  avatar: string
}

export interface ChannelMessage {
  text: string
  user: ChatUser
  /** What it answers. */
  quotes?: { msg?: { text: string; user: Pick<ChatUser, 'nick'> } }
  /** In whose room it was said. */
  star?: { starid: number; star: string }
  /** Tells that somebody was muted: for how many days, and whom. */
  nday?: number
  nuserid?: number
}

/** Something said in a chat room. */
export interface ChannelRow {
  id?: number
  /** The number that the phone of its writer gave it. */
  seqno?: string
  stime: number
  fromid?: number
  oreftype: number
  /** The star whose room it is; 0 is the square. */
  orefid: number
  msg: ChannelMessage
}

/** Who is in a chat room. */
export interface RoomStats {
  size: number
  /** The last three who came. */
  user: NonNullable<HeadCount['user']>[]
}

declare module '@/platform/events' {
  interface AppEvents {
    pushcsgs: ChannelRow
  }
}

/** Packets that carry something said in a room, and the subject kind of a star's room. */
const SAID = 254
export const CHAT_ROOM = 4

/** Who was away for longer hears the last of it. */
const MISSED = 100

/** What was said comes as JSON text. */
type SentRow = Partial<Omit<ChannelRow, 'msg'> & { msg: unknown }>

/** Reads what was said; a row that cannot be read is none. */
function readRow(sent: SentRow): ChannelRow[] {
  const msg = parseAttachments<ChannelMessage>(sent.msg as string)
  if (!msg.text || !msg.user) return []
  const { orefid = 0, oreftype = 0, stime } = sent
  return [{ ...sent, orefid, oreftype, stime: stime || timeStamp(), msg: msg as ChannelMessage }]
}

/** A closed chat tells the service what was read in it. */
let told: Promise<unknown> | undefined

/** Conversations, chat rooms and the state of the chat connection. */
export const useImSrv = defineModule(
  'imSrv',
  () => ({
    users: [] as Conversation[],
    /** Of the room asked for last. */
    stats: null as RoomStats | null,
    /** What was said in the rooms, by star, oldest first. Under 0 is the square, which hears all. */
    channels: { 0: [] } as Record<number, ChannelRow[]>,
    status: { isShow: false, msg: '' } as ConnectionStatus,
  }),
  {
    async loadUser(args: PagingArgs) {
      // Asked for before that has arrived, the list would still count it.
      await told
      return this.loadRows('users', APIPATH.webim_users, args, { told: true })
    },

    /** Tells the service how a conversation stands: its last message, and what did not come through. */
    notifyChat(report: {
      touserid: number
      reftype: number
      refid: number
      lstmsg: { stime: number; msg: unknown }
      qmsgs: ImMessage[]
    }) {
      const sent = write(APIPATH.webim_setim, report, { fail: false, told: true })
      told = sent
      return sent
    },

    /** Loads who is in a room. */
    loadStats(args: { chlid: number }) {
      return this.loadRecord('stats', APIPATH.webim_stats, args, { told: true })
    },

    /** Loads the newest messages of a room, or with `ismore` the page before those that are there. */
    loadChannel(args: { orefid: number } & PagingArgs) {
      const body = { oreftype: CHAT_ROOM, ...args }
      const options = { place: 'minid', shape: readRow, told: true } as const
      return this.loadRows(['channels', args.orefid], APIPATH.webim_chmsgs, body, options)
    },

    /** Adds what was said in a room while this phone did not listen. */
    async loadMissed(orefid: number) {
      if (!this.paging(['channels', orefid]).loaded) return
      const body = { oreftype: CHAT_ROOM, orefid, minid: 0, limit: MISSED }
      const reply = await ask<{ list: SentRow[] }>(APIPATH.webim_chmsgs, body, { told: true })
      if (!succeeded(reply)) return
      const here = this.channels[orefid] ?? []
      const first = here.find(({ id }) => id)?.id ?? 0
      // What was written here has no id yet.
      const isHere = ({ id, seqno }: SentRow) =>
        here.some((row) => row.id === id || (!!seqno && row.seqno === seqno))
      const missed = reply.list.filter((row) => (row.id ?? 0) > first && !isHere(row))
      // More may have been heard while they were on their way.
      const all = [...here, ...missed.reverse().flatMap(readRow)]
      this.channels[orefid] = all.sort((one, other) => one.stime - other.stime)
    },

    /** Takes what the chat connection hands on; only what was said in a room counts. */
    receive({ apcode, msg }: ImPacket) {
      if (apcode !== SAID) return
      const [row] = readRow(parseAttachments<SentRow>(msg))
      if (row?.oreftype === CHAT_ROOM) this.pushCsgs(row)
    },

    /** Adds what was just said to its room, and to the square. */
    pushCsgs(row: ChannelRow) {
      for (const room of new Set([row.orefid, 0])) {
        this.channels[room] = [...(this.channels[room] ?? []), row]
      }
      emit('pushcsgs', row)
    },

    /** Somebody came into the room. */
    pushStats({ nsize, user }: HeadCount) {
      const before = this.stats?.user ?? []
      const others = before.filter(({ userid }) => userid !== user?.userid)
      this.stats = { size: nsize, user: user?.userid ? [user, ...others].slice(0, 3) : before }
    },

    setState({ isShow, msg }: ConnectionStatus) {
      this.status = { isShow, msg }
    },

    /** Adds unread messages to a conversation; 0 marks it read. */
    setUserUnread({ idx, stats }: { idx: number; stats: number }) {
      this.users = this.users.map((user, index) =>
        index === idx ? { ...user, unreads: stats > 0 ? user.unreads + stats : 0 } : user,
      )
    },
  },
)
