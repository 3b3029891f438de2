import { computed, ref } from 'vue'
import { APIPATH } from '@/libs/config'
import { ask, showToast, succeeded, timeStamp, write } from '@/libs/core'
import { takeStar } from '@/libs/starChoice'
import { useEvent } from '@/platform/events'
import { onShow, usePage } from '@/platform/pages'
import { getStorage, removeStorage } from '@/platform/storage'
import { useUserSrv } from '@/state/userSrv'
import { imClient } from './imClient'
import { CHAT_ROOM, useImSrv, type ChannelMessage, type ChannelRow, type ChatUser } from './imSrv'
import { useChatRoom } from './useChatRoom'

const SQUARE = { starid: 0, star: '广场频道' }
const A_PAGE = 20
/** Messages to a room go to the project from whose page one came. */
const TO_ROOM = 1

/** The chat room whose page this is: which star's it is, what is said, and who may speak. */
export function useStarRoom() {
  const project = parseInt(usePage().query.s ?? '') || 0
  const imSrv = useImSrv()
  const userSrv = useUserSrv()
  const star = ref<typeof SQUARE>()
  const { rows, stats } = useChatRoom(() => star.value?.starid, A_PAGE)

  /** Until then the user may not speak here. */
  const mutedUntil = ref(0)

  async function askMuted() {
    if (!star.value) return
    const { starid } = star.value
    const reply = await ask<{ expire: number }>(APIPATH.webim_isnospeak, { starid }, { told: true })
    if (succeeded(reply) && starid === star.value.starid) mutedUntil.value = Number(reply.expire)
  }

  async function find(): Promise<typeof SQUARE> {
    const { starid, star } = getStorage('_IDOLCHAT_') ?? {}
    if (Number(starid) && star) return { starid: Number(starid), star: String(star) }
    const path = APIPATH.webim_idols
    const reply = await ask<{ datas: typeof SQUARE }>(path, { id: project }, { told: true })
    return succeeded(reply) && reply.datas?.starid ? reply.datas : SQUARE
  }

  async function arrive() {
    const picked = takeStar('chatRoom')
    if (picked) {
      removeStorage('_IDOLCHAT_')
      star.value = { starid: picked.id, star: picked.star }
    }
    star.value ??= await find()
    await askMuted()
  }
  let arrived: Promise<void> | undefined
  onShow(() => (arrived = arrive()))

  // Anybody could write such a notice: only the service knows who is muted.
  useEvent('pushcsgs', async ({ msg }) => {
    if (!msg.nday) return
    const before = mutedUntil.value
    await askMuted()
    if (mutedUntil.value > before) showToast('您被禁言了')
  })

  const paging = computed(() => star.value && imSrv.paging(['channels', star.value.starid]))

  return {
    /** Nobody's until it is found. */
    star,
    rows,
    stats,
    isMuted: () => mutedUntil.value > timeStamp(),
    paging,
    loadOlder: () =>
      star.value && imSrv.loadChannel({ orefid: star.value.starid, limit: A_PAGE, ismore: true }),

    /** Says something, and shows it at once. Gives whether it is on its way. */
    async say(msg: Omit<ChannelMessage, 'star'>): Promise<boolean> {
      await arrived
      const client = await imClient.ready()
      if (!star.value) return false
      const content = { ...msg, star: star.value }
      // The messages before it may still load.
      imClient.reset(CHAT_ROOM, content.star.starid)
      const me = userSrv.mine.id!
      const sent = client?.dochat(me, JSON.stringify(content), project, TO_ROOM)
      if (!sent) return false
      const { seqno, stime } = sent
      const row: ChannelRow = {
        ...{ seqno, stime, fromid: me, oreftype: CHAT_ROOM, orefid: content.star.starid },
        msg: content,
      }
      imSrv.pushCsgs(row)
      return true
    },

    /** Keeps somebody from speaking here. */
    mute: ({ userid }: ChatUser, nday: number) =>
      write(APIPATH.webim_nospeak, { userid, starid: star.value!.starid, nday }),
  }
}
