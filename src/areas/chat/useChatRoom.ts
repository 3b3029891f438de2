import { computed, watch } from 'vue'
import { TALK } from '@/areas/user/talkSubjects'
import { APIPATH } from '@/libs/config'
import { parseAttachments, timeStamp } from '@/libs/core'
import { useTimers } from '@/platform/clock'
import { useEvent } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { imClient } from './imClient'
import { useImSrv, type ChannelMessage } from './imSrv'
import { Talk, type Said } from './talk'
import { useTalk } from './useTalk'

/** Something said in a chat room. */
export interface RoomMessage extends Said {
  stime: number
  msg: ChannelMessage
}

/** The room in which one hears those of all stars. */
const SQUARE = 0

/** Who only passes by doesn't count as being in the room. */
const UNTIL_ENTERED = 3000

type SentRow = Partial<Omit<RoomMessage, 'msg'> & { msg: string }>

/** What cannot be read is left out. */
function readRow({ id = 0, seqno, stime, msg: sent }: SentRow): RoomMessage[] {
  const msg = parseAttachments<ChannelMessage>(sent)
  if (!msg.text || !msg.user) return []
  return [{ id, seqno, stime: stime || timeStamp(), msg: msg as ChannelMessage }]
}

const roomOf = (star: number, size: number) =>
  new Talk<RoomMessage>({
    path: APIPATH.webim_chmsgs,
    about: { oreftype: TALK.ROOM, orefid: star },
    size,
    read: readRow,
    own: ({ oreftype, orefid, stime, msg }) =>
      oreftype === TALK.ROOM && (star === SQUARE || orefid === star)
        ? { stime, msg: msg as unknown as ChannelMessage }
        : undefined,
    contentOf: ({ msg: { user, text } }) => `${user.nick} ${text}`,
  })

/**
 * Follows the chat room of a star for as long as somebody sees it: the last messages, then live. Without a
 * number there is none.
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
    const isHere = sent.oreftype === TALK.ROOM && [SQUARE, sent.orefid].includes(starid())
    if (isHere) followed.value?.receive(sent)
  })

  /** The room in which one is now. */
  const room = computed(() => (inFront() && isSeen() ? starid() : undefined))
  const enter = () => room.value && imClient.websocket?.doenter(room.value)
  watch(
    room,
    (star) => {
      if (star === undefined) return
      // Somebody may write before anything has loaded.
      imClient.reset(TALK.ROOM, star)
      void imSrv.loadStats({ chlid: star })
      after(UNTIL_ENTERED, enter)
    },
    { immediate: true },
  )
  // A new connection is in no room.
  useEvent('onNetWorkOpen', enter)
  useEvent('onWebImStat', ({ msg }) => room.value !== undefined && imSrv.pushStats(msg))

  return {
    talk,
    stats: computed(() => (starid() === undefined ? null : imSrv.stats)),
  }
}
