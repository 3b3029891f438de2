import { APIPATH } from '@/libs/config'
import { defineModule, type PagingArgs } from './defineModule'

/** A conversation with one person about one thing. */
export interface Conversation {
  touserid: number
  reftype: number
  refid: number
  unreads: number
  [field: string]: unknown
}

/** The line over the chat pages that tells of a broken connection. */
export interface ConnectionStatus {
  isShow: boolean
  msg: string
}

/** Conversations and the state of the chat connection. */
export const useImSrv = defineModule(
  'imSrv',
  () => ({
    users: [] as Conversation[],
    status: { isShow: false, msg: '' } as ConnectionStatus,
  }),
  {
    loadUser(args: PagingArgs) {
      return this.loadRows('users', APIPATH.webim_users, args)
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
  { ofUser: ['users'] },
)
