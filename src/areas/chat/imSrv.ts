import type { ChatItem } from '@/areas/user/chatService'
import { APIPATH } from '@/libs/config'
import { sleep, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { HeadCount, ImMessage } from './imClient'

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

/** Who is in a chat room. */
export interface RoomStats {
  size: number
  /** The last three who came. */
  user: NonNullable<HeadCount['user']>[]
}

/** A closed chat tells the service what was read in it. */
let told: Promise<unknown> | undefined
/** How many seconds the list waits for that. On a bad line its answer may never come. */
const REPORT_TIMEOUT = 3

/** Conversations, chat rooms and the state of the chat connection. */
export const useImSrv = defineModule(
  'imSrv',
  () => ({
    users: [] as Conversation[],
    /** Of the room asked for last. */
    stats: null as RoomStats | null,
    status: { isShow: false, msg: '' } as ConnectionStatus,
  }),
  {
    async loadUser(args: PagingArgs) {
      // Asked for before that has arrived, the list would still count it.
      await Promise.race([told, sleep(REPORT_TIMEOUT)])
      return this.loadRows('users', APIPATH.webim_users, args)
    },

    /** Tells the service how a conversation stands: its last message, and what did not come through. */
    notifyChat(report: {
      touserid: number
      reftype: number
      refid: number
      lstmsg: { stime: number; msg: unknown }
      qmsgs: ImMessage[]
    }) {
      const sent = write(APIPATH.webim_setim, report, { fail: false })
      told = sent
      return sent
    },

    /** Loads who is in a room. */
    loadStats(args: { chlid: number }) {
      return this.loadRecord('stats', APIPATH.webim_stats, args)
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
