import { computed, watch } from 'vue'
import { useTimers } from '@/platform/clock'
import { useEvent } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { imClient, type ImPacket } from './imClient'
import { CHAT_ROOM, useImSrv } from './imSrv'

/** Who only passes by doesn't count as being in the room. */
const UNTIL_ENTERED = 3000

/**
 * Follows the chat room of a star for as long as the page is in front: the last messages, then live. Room 0
 * is the square, in which one hears all rooms; without a number there is none.
 */
export function useChatRoom(starid: () => number | undefined, limit: number) {
  const imSrv = useImSrv()
  const { after } = useTimers()
  const { inFront } = usePage()
  /** The room to follow now. */
  const room = computed(() => (inFront() ? starid() : undefined))
  const receive = (packet: ImPacket) => imSrv.receive(packet)

  const enter = () => room.value && imClient.websocket?.doenter(room.value)

  watch(
    room,
    async (star, _, whenOver) => {
      let here = star !== undefined
      whenOver(() => {
        here = false
        if (imClient.hooks.onmessage === receive) imClient.sethooks('onmessage', () => {})
      })
      if (star === undefined) return
      // Somebody may write before anything has loaded.
      imClient.reset(CHAT_ROOM, star)
      await imSrv.loadStats({ chlid: star })
      if (!here) return
      // What is said while the last messages are on their way is not among them.
      let hasMissed = false
      imClient.sethooks('onmessage', () => (hasMissed = true))
      await imSrv.loadChannel({ orefid: star, limit })
      if (!here) return
      imClient.sethooks('onmessage', receive)
      if (hasMissed) void imSrv.loadMissed(star)
      after(UNTIL_ENTERED, enter)
    },
    { immediate: true },
  )
  // A new connection is in no room, and nobody told this phone what was said before it.
  useEvent('onNetWorkOpen', () => {
    enter()
    if (room.value !== undefined) void imSrv.loadMissed(room.value)
  })
  useEvent('onWebImStat', ({ msg }) => room.value !== undefined && imSrv.pushStats(msg))

  return {
    /** What was said, oldest first. */
    rows: computed(() => imSrv.channels[starid() ?? NaN] ?? []),
    stats: computed(() => (starid() === undefined ? null : imSrv.stats)),
  }
}
