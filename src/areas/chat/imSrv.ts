import { DELETED_USER, type ChatItem, type ChatUser as Partner } from '@/areas/user/chatService'
import { APIPATH } from '@/libs/config'
import { sleep, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { HeadCount, ImMessage, ImStatus } from './imClient'

declare module '@/platform/storage' {
  interface Stored {
    /** The star whose chat room opens from a project's page. */
    _IDOLCHAT_: { starid: unknown; star: unknown }
  }
}

/** A conversation with one user about one subject. */
export interface Conversation {
  touserid: number
  reftype: number
  refid: number
  unreads: number
  touser: Partner | null
  /** The subject, and the id of its owner. */
  target: (ChatItem & { suserid: number }) | null
  lstmsg: { stime: number; text?: string; msg: Partial<PrivateContent> } | null
}

/** Content of a private message: a text, a picture, or a link from the service. */
export type PrivateContent =
  | { ostype: 1; text: string }
  | { ostype: 2; src: string }
  | { ostype: 3; title: string; text: string; link?: string }

/** Author of a chat room message: the user, or one of their personas. */
export interface ChatUser {
  userid: number
  nick: string
  avatar: string
}

export interface ChannelMessage {
  text: string
  user: ChatUser
  /** The message that this one replies to. */
  quotes?: { msg?: { text: string; user: Pick<ChatUser, 'nick'> } }
  /** The star in whose chat room the message was written. */
  star?: { starid: number; star: string }
  /** Only in a notice that a user was muted: the number of days, and the user's id. */
  nday?: number
  nuserid?: number
}

/** Visitors of a chat room. */
export interface RoomStats {
  size: number
  /** The last three visitors, the newest first. */
  user: NonNullable<HeadCount['user']>[]
}

export interface ReportedMessage {
  stime: number
  msg: unknown
}

/** The last report of a closed chat. After it, the service counts the messages of this chat as read. */
let told: Promise<unknown> | undefined
/** Maximum time that the list waits for this report, in seconds. On a bad connection the response may never arrive. */
const REPORT_TIMEOUT = 3

/** Conversations, visitors of a chat room, and the state of the chat connection. */
export const useImSrv = defineModule(
  'imSrv',
  () => ({
    users: [] as Conversation[],
    /** Visitors of the room that was requested last. */
    stats: null as RoomStats | null,
    status: { isShow: false, msg: '' } as ImStatus,
  }),
  {
    async loadUser(args: PagingArgs) {
      // Without this report, the list would still count the messages as unread.
      await Promise.race([told, sleep(REPORT_TIMEOUT)])
      return this.loadRows('users', APIPATH.webim_users, args, {
        shape: (row) => ({ ...row, touser: row.touser ?? DELETED_USER }),
      })
    },

    /**
     * Reports a conversation to the service: its last message, and the messages that the chat server has not
     * acknowledged.
     */
    notifyChat(report: {
      touserid: number
      reftype: number
      refid: number
      lstmsg: ReportedMessage
      /** The last message up to which the user has read everything, if that is an earlier one. */
      readmsg?: ReportedMessage
      qmsgs: ImMessage[]
    }) {
      const sent = write(APIPATH.webim_setim, report, { fail: false })
      told = sent
      return sent
    },

    /** Loads the visitors of a room. */
    loadStats(args: { chlid: number }) {
      return this.loadRecord('stats', APIPATH.webim_stats, args)
    },

    /** Updates the visitors when a user enters the room. */
    pushStats({ nsize, user }: HeadCount) {
      const before = this.stats?.user ?? []
      const others = before.filter(({ userid }) => userid !== user?.userid)
      this.stats = { size: nsize, user: user?.userid ? [user, ...others].slice(0, 3) : before }
    },

    setState({ isShow, msg }: ImStatus) {
      this.status = { isShow, msg }
    },

    /** Adds unread messages to a conversation; 0 marks it as read. */
    setUserUnread({ idx, stats }: { idx: number; stats: number }) {
      this.users = this.users.map((user, index) =>
        index === idx ? { ...user, unreads: stats > 0 ? user.unreads + stats : 0 } : user,
      )
    },
  },
)
