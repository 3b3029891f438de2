import type { ChatHandoff } from '@/areas/user/chatService'
import { APIPATH } from '@/libs/config'
import { parseAttachments, timeStamp } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onHide, onShow, onUnload } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { imClient } from './imClient'
import { useImSrv, type PrivateContent } from './imSrv'
import { Talk, type Said } from './talk'
import { readNow } from './unread'
import { useTalk } from './useTalk'

/** Something said between two people. */
export interface PrivateMessage extends Said {
  userid: number
  stime: number
  msg: PrivateContent
}

type SentMessage = Omit<PrivateMessage, 'msg'> & { msg: string }

/** A private message, and a pushed one. */
const PRIVATE = 0
const PUSHED = 255

function readMessage(sent: SentMessage): PrivateMessage[] {
  const msg = parseAttachments<PrivateContent>(sent.msg)
  return 'ostype' in msg ? [{ ...sent, msg: msg as PrivateContent }] : []
}

/** The talk with one person about one thing, for as long as its page is there. */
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

  /** Tells how the conversation stands, and hands over what did not come through. */
  async function report({ isOver = false } = {}) {
    const last = talk.rows.value.at(-1)
    if (!last || !imClient.isServing()) return
    const { stime, msg } = last
    const qmsgs = isOver ? imClient.waiting(PRIVATE) : []
    const isTold = await imSrv.notifyChat({ ...partner, lstmsg: { stime, msg }, qmsgs })
    if (isTold) qmsgs.forEach(imClient.settle)
  }

  // The other party's list learns of a conversation that has just begun.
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
      /** Only of what this user has written, maybe on another phone. */
      toid?: number
      oreftype: number
      orefid: number
      stime?: number
      msg: string
    }>(packet.msg)
    const isOurs =
      (toid ?? fromid) === touserid && Number(oreftype) === reftype && Number(orefid) === refid
    if (isOurs) talk.receive({ stime: timeStamp(), ...said, userid: fromid })
  })

  onShow(() => {
    readNow(partner)
    // Who only reads needs a connection as well.
    imClient.reset(reftype, refid)
  })
  onHide(() => readNow())
  onUnload(async () => {
    readNow()
    imClient.timerFunc()
    await report({ isOver: true })
    // What was read here counts no longer, wherever that is shown.
    if (userSrv.config.webims) void userSrv.loadUser({ handlesFailure: true })
  })

  return {
    talk,

    /** Sends something, and gives whether it is on its way. */
    send(msg: PrivateContent): boolean {
      // Another page may have set what messages are about.
      imClient.reset(reftype, refid)
      return !!imClient.say(userSrv.mine.id!, JSON.stringify(msg), touserid)
    },
  }
}
