import { parseAttachments, timeStamp } from '@/libs/core'
import { emit, onEvent } from '@/platform/events'

/** The number of unread chat messages. */

/** The other user of a chat, and its subject. */
interface Partner {
  touserid: number
  reftype: number
  refid: number
}

interface ChatStore {
  imSrv: {
    users: (Partner & { unreads: number })[]
    setUserUnread(change: { idx: number; stats: number }): void
    status: { isShow: boolean }
  }
  userSrv: {
    config: { webims: number }
    resetWebIMmsgs(count: { webims: number }): void
    loadUser(options: { handlesFailure: boolean }): unknown
  }
}

/**
 * With `ostype` 1, the event contains a packet from the chat server. With 3, it requests a new count of all
 * conversations.
 */
export interface ChatEvent {
  ostype: number
  nums?: number
  msg?: { apcode: number; msg: string }
}

declare module '@/platform/events' {
  interface AppEvents {
    onWebImChat: ChatEvent
  }
}

/** The open chat. Its new messages count as read. */
let openChat: Partner | undefined
export const setOpenChat = (partner?: Partner) => void (openChat = partner)

/** A private message pushed to the user. */
const PRIVATE_MESSAGE = 255

/** Time in seconds after which the count that came with the user is outdated. */
const OUTDATED = 15

/** Keeps the number of unread chat messages up to date, from a few seconds after the launch. */
export function webImEvent({ imSrv, userSrv }: ChatStore) {
  function count({ ostype, msg }: ChatEvent) {
    if (ostype === 3) {
      // Until the conversations have loaded, keep the number that came with the user.
      if (!imSrv.users.length) return
      userSrv.resetWebIMmsgs({ webims: imSrv.users.reduce((sum, { unreads }) => sum + unreads, 0) })
    } else if (ostype === 1 && msg?.apcode === PRIVATE_MESSAGE) {
      const { fromid, toid, oreftype, orefid } = parseAttachments<Record<string, number>>(msg.msg)
      // Messages with a receiver were written by this user.
      if (!fromid || toid) return
      const isItsChat = ({ touserid, reftype, refid }: Partner) =>
        touserid === fromid && reftype === oreftype && refid === orefid
      if (openChat && isItsChat(openChat)) return
      const idx = imSrv.users.findIndex(isItsChat)
      if (idx >= 0) imSrv.setUserUnread({ idx, stats: 1 })
      userSrv.resetWebIMmsgs({ webims: userSrv.config.webims + 1 })
    }
  }
  // The phone may have missed messages before a new connection. The first one opens while the user is loading anyway,
  // unless the service was busy.
  let loadedAt = timeStamp()
  onEvent('onUserOnline', () => void (loadedAt = timeStamp()))
  let isFirst = true
  onEvent('onNetWorkOpen', () => {
    const isLate = timeStamp() - loadedAt > OUTDATED
    if (!isFirst || isLate || imSrv.status.isShow) void userSrv.loadUser({ handlesFailure: true })
    isFirst = false
  })
  setTimeout(() => {
    onEvent('onWebImChat', count)
    emit('onWebImChat', { ostype: 3 })
  }, 5000)
}
