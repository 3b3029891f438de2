import { computed, watch } from 'vue'
import { CHAT_SUBJECT } from '@/areas/user/talkSubjects'
import { APIPATH } from '@/libs/config'
import { parseAttachments, timeStamp } from '@/libs/core'
import { useTimers } from '@/platform/clock'
import { useEvent } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { imClient } from './imClient'
import { useImSrv, type ChannelMessage } from './imSrv'
import { Talk, type ChatEntry } from './talk'
import { useTalk } from './useTalk'

/** A message in a chat room. */
export interface RoomMessage extends ChatEntry {
  stime: number
  msg: ChannelMessage
}

/** The room that shows the messages of all stars' rooms. */
const SQUARE = 0

/** Time in milliseconds after which the user counts as a visitor of the room. */
const UNTIL_ENTERED = 3000

type SentRow = Partial<Omit<RoomMessage, 'msg'> & { msg: string }>

const isReadable = (said?: { text?: string; user?: { nick: string } }) =>
  !!said?.text && typeof said.text === 'string' && typeof said.user?.nick === 'string'

/**
 * Returns an empty list for a malformed message. Its author's phone has written the content, and the service may forward
 * it unchecked, so it must not stop the page for everybody else.
 */
function readRow({ id = 0, seqno, stime, msg: sent }: SentRow): RoomMessage[] {
  const msg = parseAttachments<ChannelMessage>(sent)
  if (!isReadable(msg)) return []
  const quotes = isReadable(msg.quotes?.msg) ? msg.quotes : undefined
  return [{ id, seqno, stime: stime || timeStamp(), msg: { ...msg, quotes } as ChannelMessage }]
}

const roomOf = (star: number, size: number) =>
  new Talk<RoomMessage>({
    path: APIPATH.webim_chmsgs,
    about: { oreftype: CHAT_SUBJECT.ROOM, orefid: star },
    size,
    read: readRow,
    own: ({ oreftype, orefid, stime, msg }) =>
      oreftype === CHAT_SUBJECT.ROOM && (star === SQUARE || orefid === star)
        ? { stime, msg: msg as unknown as ChannelMessage }
        : undefined,
    contentOf: ({ msg: { user, text } }) => `${user.nick} ${text}`,
  })

/**
 * Follows a star's chat room while it is visible: loads the latest messages, then adds new ones as they arrive. Without
 * a star id there is no room.
 */
export function useChatRoom(
  starid: () => number | undefined,
  { size = 20, isSeen = () => true }: { size?: number; isSeen?: () => boolean } = {},
) {
  const imSrv = useImSrv()
  const { after } = useTimers()
  const { inFront } = usePage()

  const talk = computed(() => {
    const star = starid()
    return star === undefined ? undefined : roomOf(star, size)
  })
  const followed = computed(() => (isSeen() ? talk.value : undefined))
  useTalk(() => followed.value)
  useEvent('pushcsgs', (sent) => {
    const isHere = sent.oreftype === CHAT_SUBJECT.ROOM && [SQUARE, sent.orefid].includes(starid())
    if (isHere) followed.value?.receive(sent)
  })

  /** The room that the user is in. */
  const room = computed(() => (inFront() && isSeen() ? starid() : undefined))
  const enter = () => room.value && imClient.websocket?.doenter(room.value)
  watch(
    room,
    (star) => {
      if (star === undefined) return
      // The user may write before anything has loaded.
      imClient.reset(CHAT_SUBJECT.ROOM, star)
      void imSrv.loadStats({ chlid: star })
      after(UNTIL_ENTERED, enter)
    },
    { immediate: true },
  )
  // A new connection has to enter the room again.
  useEvent('onNetWorkOpen', enter)
  useEvent('onWebImStat', ({ msg }) => room.value !== undefined && imSrv.pushStats(msg))

  return {
    talk,
    stats: computed(() => (starid() === undefined ? null : imSrv.stats)),
  }
}
