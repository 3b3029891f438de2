import type { ChatHandoff } from '@/areas/user/chatService'
import { APIPATH } from '@/libs/config'
import { parseAttachments, timeStamp } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onHide, onShow, onUnload } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { imClient } from './imClient'
import { useImSrv, type PrivateContent, type ReportedMessage } from './imSrv'
import { Talk, type ChatEntry } from './talk'
import { setOpenChat } from './unread'
import { useTalk } from './useTalk'

/** A message between two users. */
export interface PrivateMessage extends ChatEntry {
  userid: number
  stime: number
  msg: PrivateContent
}

type SentMessage = Omit<PrivateMessage, 'msg'> & { msg: string }

/** Values of `reftype` for a private message, and of `apcode` for a pushed one. */
const PRIVATE = 0
const PUSHED = 255

function readMessage(sent: SentMessage): PrivateMessage[] {
  const msg = parseAttachments<PrivateContent>(sent.msg)
  return 'ostype' in msg ? [{ ...sent, msg: msg as PrivateContent }] : []
}

const toReport = ({ stime, msg }: PrivateMessage): ReportedMessage => ({ stime, msg })

/** The conversation with one user about one subject. Ends with its page. */
export function useConversation({ userid: touserid, reftype, refid }: ChatHandoff) {
  const imSrv = useImSrv()
  const userSrv = useUserSrv()
  const partner = { touserid, reftype, refid }

  const talk = new Talk<PrivateMessage>({
    path: APIPATH.webim_immsgs,
    about: { touserid, oreftype: reftype, orefid: refid },
    read: readMessage,
    own: ({ userid, stime, msg, ...to }) =>
      to.reftype === PRIVATE &&
      to.refid === touserid &&
      to.oreftype === reftype &&
      to.orefid === refid
        ? { userid, stime, msg: msg as unknown as PrivateContent }
        : undefined,
    contentOf: ({ userid, msg }) => `${userid} ${msg.ostype === 2 ? msg.src : msg.text}`,
    isCounted: true,
  })

  /** Private messages of this user that the chat server has not acknowledged. */
  const waiting = () => imClient.waiting().filter((message) => message.reftype === PRIVATE)

  /**
   * Reports the conversation to the service. When the user leaves, the report includes the waiting messages, because the
   * phone may stop the app.
   */
  async function report({ isOver = false } = {}) {
    const rows = talk.rows.value
    const last = rows.at(-1)
    if (!last || !imClient.isServing()) return
    // The phone may have missed other messages before its own waiting ones. They stay unread.
    const read = last.waiting ? rows.findLast((row) => !row.waiting) : undefined
    const qmsgs = isOver ? waiting() : []
    const isTold = await imSrv.notifyChat({
      ...partner,
      lstmsg: toReport(last),
      readmsg: read && toReport(read),
      qmsgs,
    })
    if (isTold) qmsgs.forEach(imClient.settle)
  }

  // Report the first message at once, so that the conversation appears in the other user's list.
  const followed = touserid ? talk : undefined
  useTalk(
    () => followed,
    () => talk.rows.value.length === 1 && void report(),
  )
  useEvent('onWebImChat', ({ msg: packet }) => {
    if (packet?.apcode !== PUSHED) return
    const { fromid, toid, oreftype, orefid, ...said } = parseAttachments<{
      id?: number
      fromid: number
      /** Only set for messages that this user wrote, perhaps on another phone. */
      toid?: number
      oreftype: number
      orefid: number
      stime?: number
      msg: string
    }>(packet.msg)
    const isOurs = (toid ?? fromid) === touserid && oreftype === reftype && orefid === refid
    if (isOurs) talk.receive({ stime: timeStamp(), ...said, userid: fromid })
  })

  onShow(() => {
    setOpenChat(partner)
    imClient.reset(reftype, refid)
  })
  onHide(() => {
    setOpenChat()
    // The phone may stop or close the app now, and the connection may be dead.
    if (waiting().length) void report({ isOver: true })
  })
  onUnload(async () => {
    setOpenChat()
    imClient.timerFunc()
    await report({ isOver: true })
    // Messages that were read here no longer count as unread. Update the number everywhere.
    if (userSrv.config.webims) void userSrv.loadUser({ handlesFailure: true })
  })

  return {
    talk,

    /** Sends a message. Returns false if it can't be sent. */
    send(msg: PrivateContent): boolean {
      // Another page may have changed the subject of new messages.
      imClient.reset(reftype, refid)
      return !!imClient.say(userSrv.mine.id!, JSON.stringify(msg), touserid)
    },
  }
}
