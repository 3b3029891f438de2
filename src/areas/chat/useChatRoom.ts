import { computed, watch } from 'vue'
import { useTimers } from '@/platform/clock'
import { useEvent } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { imClient, type ImPacket } from './imClient'
import { CHAT_ROOM, useImSrv } from './imSrv'

/** Who only passes by doesn't count as being in the room. */
const UNTIL_ENTERED = 3000

/** Follows the chat room of a star for as long as the page is in front: the last messages, then live. */
export function useChatRoom(starid: () => number, limit: number) {
  const imSrv = useImSrv()
  const { after } = useTimers()
  const { inFront } = usePage()
  /** The room to follow now; 0 for none. */
  const room = computed(() => (inFront() ? starid() : 0))
  const receive = (packet: ImPacket) => imSrv.receive(packet)

  const enter = () => room.value && imClient.websocket?.doenter(room.value)

  watch(
    room,
    async (star, _, whenOver) => {
      let here = star > 0
      whenOver(() => {
        here = false
        if (imClient.hooks.onmessage === receive) imClient.sethooks('onmessage', () => {})
      })
      if (!here) return
      await imSrv.loadStats({ chlid: star })
      await imSrv.loadChannel({ orefid: star, limit })
      if (!here) return
      imClient.reset(CHAT_ROOM, star)
      imClient.sethooks('onmessage', receive)
      after(UNTIL_ENTERED, enter)
    },
    { immediate: true },
  )
  // A new connection is in no room.
  useEvent('onNetWorkOpen', enter)
  useEvent('onWebImStat', ({ msg }) => room.value && imSrv.pushStats(msg))

  return {
    /** What was said, oldest first. */
    rows: computed(() => (starid() > 0 && imSrv.channels[starid()]) || []),
    stats: computed(() => (starid() > 0 ? imSrv.stats : null)),
  }
}
