import { computed, ref } from 'vue'
import type { ChatHandoff } from '@/areas/user/chatService'
import { reloadRows } from '@/components/lists/reloadRows'
import { useRows } from '@/components/lists/useRows'
import { APIPATH } from '@/libs/config'
import { parseAttachments, timeStamp } from '@/libs/core'
import { useEvent } from '@/platform/events'
import { onHide, onShow, onUnload, usePage } from '@/platform/pages'
import { useUserSrv } from '@/state/userSrv'
import { imClient } from './imClient'
import { useImSrv, type PrivateContent } from './imSrv'
import { readNow } from './unread'

/** Something said between two people. */
export interface PrivateMessage {
  /** Of one that this phone has just sent: the number that it gave it. */
  id: number | string
  /** The number that the phone of its writer gave it. */
  seqno?: string
  userid: number
  stime: number
  msg: PrivateContent
  /** On its way: the chat server has not got it yet. */
  waiting?: boolean
}

type SentMessage = Omit<PrivateMessage, 'msg'> & { msg: unknown }

/** A private message that the chat server pushes. */
const PUSHED = 255

const readMessage = (row: PrivateMessage): PrivateMessage[] => {
  const msg = parseAttachments<PrivateContent>((row as SentMessage).msg as string)
  return 'ostype' in msg ? [{ ...row, msg: msg as PrivateContent }] : []
}

/** The talk with one person about one thing, for as long as its page is there. */
export function useConversation({ userid: touserid, reftype, refid }: ChatHandoff) {
  const imSrv = useImSrv()
  const userSrv = useUserSrv()
  const partner = { touserid, reftype, refid }
  const filter = { touserid, oreftype: reftype, orefid: refid }

  const history = useRows<PrivateMessage, typeof filter>(APIPATH.webim_immsgs, {
    place: 'minid',
    shape: readMessage,
    told: true,
  })
  /** What was said since the page is open, by either. */
  const live = ref<PrivateMessage[]>([])
  const messages = computed(() => {
    // Loaded anew, the history has some of it, too.
    const told = new Set(history.rows.flatMap(({ id, seqno }) => [id, seqno]))
    return [...history.rows, ...live.value.filter(({ id }) => !told.has(id))]
  })

  /** While the phone had no connection nobody told it what was said. */
  const { inFront } = usePage()
  const refresh = () => void (touserid && reloadRows(history, filter))
  useEvent('onNetWorkOpen', () => inFront() && refresh())

  /** Tells how the conversation stands; what the service can't be told of goes out later. */
  async function report({ isOver = false } = {}) {
    const last = messages.value.at(-1)
    if (!last) return
    const { stime, msg } = last
    const waiting = isOver ? imClient.clean() : []
    const isTold = await imSrv.notifyChat({ ...partner, lstmsg: { stime, msg }, qmsgs: waiting })
    if (!isTold) imClient.keep(waiting)
  }

  // Another page may have set what messages are about.
  onShow(() => {
    refresh()
    imClient.reset(reftype, refid)
    readNow(partner)
    imClient.sethooks('cbchat', (_, message) => {
      message.cbChat = 1
      const { seqno } = message
      live.value = live.value.map((row) => (row.id === seqno ? { ...row, waiting: false } : row))
      // The other party's list learns of a conversation that has just begun.
      if (messages.value.length === 1) void report()
    })
  })
  onHide(() => readNow())
  onUnload(() => {
    imClient.timerFunc()
    void report({ isOver: true })
  })

  useEvent('onWebImChat', ({ msg: packet }) => {
    if (packet?.apcode !== PUSHED) return
    const { fromid, oreftype, orefid, ...said } = parseAttachments<{
      id?: number
      fromid: number
      oreftype: number
      orefid: number
      stime?: number
      msg: string
    }>(packet.msg)
    const isOurs = fromid === touserid && Number(oreftype) === reftype && Number(orefid) === refid
    if (!isOurs) return
    const unknown = { id: `in/${live.value.length}`, stime: timeStamp() }
    const row = { ...unknown, ...said, userid: touserid } as unknown
    live.value.push(...readMessage(row as PrivateMessage))
  })

  return {
    messages,
    history,
    loadOlder: () => (history.paging.ended ? undefined : history.load({ ...filter, ismore: true })),

    /** Sends something, and gives whether it is on its way. */
    async send(msg: PrivateContent): Promise<boolean> {
      const client = await imClient.ready()
      // A picture takes its time: another talk may lie over this one by now.
      imClient.reset(reftype, refid)
      const content = JSON.stringify(msg)
      const sent = client?.dochat(userSrv.mine.id!, content, touserid)
      if (!sent) return false
      const { seqno: id, userid, stime } = sent
      live.value.push({ id, userid, stime, msg, waiting: true })
      return true
    },
  }
}
