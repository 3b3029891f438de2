import { ref } from 'vue'
import { TALK } from '@/areas/user/talkSubjects'
import { APIPATH } from '@/libs/config'
import { ask, parseAttachments, showToast, succeeded, timeStamp, write } from '@/libs/core'
import { takeStar } from '@/libs/starChoice'
import { useTimers } from '@/platform/clock'
import { useEvent } from '@/platform/events'
import { onShow, usePage } from '@/platform/pages'
import { getStorage, removeStorage } from '@/platform/storage'
import { useUserSrv } from '@/state/userSrv'
import { imClient } from './imClient'
import type { ChannelMessage, ChatUser } from './imSrv'
import { useChatRoom } from './useChatRoom'

const SQUARE = { starid: 0, star: '广场频道' }
/** Messages to a room go to the project from whose page one came. */
const TO_ROOM = 1
/** After so long a room that was not found is looked for again. */
const AGAIN = 3000

/** The chat room whose page this is: which star's it is, what is said, and who may speak. */
export function useStarRoom() {
  const project = parseInt(usePage().query.s ?? '') || 0
  const userSrv = useUserSrv()
  const { after } = useTimers()
  const star = ref<typeof SQUARE>()
  const { talk, stats } = useChatRoom(() => star.value?.starid)

  /** Until then the user may not speak here. */
  const mutedUntil = ref(0)

  async function askMuted() {
    const starid = star.value?.starid
    const reply = await ask<{ expire: number }>(
      APIPATH.webim_isnospeak,
      { starid },
      { handlesFailure: true },
    )
    if (succeeded(reply) && starid === star.value?.starid) mutedUntil.value = Number(reply.expire)
  }

  /** Nobody's room while no answer comes: what is said there would be heard on the square. */
  async function find(): Promise<typeof SQUARE | undefined> {
    const { starid, star } = getStorage('_IDOLCHAT_') ?? {}
    if (Number(starid) && star) return { starid: Number(starid), star: String(star) }
    if (!project) return SQUARE
    const path = APIPATH.webim_idols
    const reply = await ask<{ datas: typeof SQUARE }>(
      path,
      { id: project },
      { handlesFailure: true },
    )
    if (succeeded(reply) && reply.datas?.starid) return reply.datas
    return reply ? SQUARE : undefined
  }

  async function arrive() {
    const picked = takeStar('chatRoom')
    if (picked) {
      removeStorage('_IDOLCHAT_')
      star.value = { starid: picked.id, star: picked.star }
      // Who may not speak in one room may do so in the next.
      mutedUntil.value = 0
    }
    star.value ??= await find()
    if (star.value) await askMuted()
    else after(AGAIN, () => (arrived = arrive()))
  }
  let arrived: Promise<void> | undefined
  onShow(() => (arrived = arrive()))
  // It may not have been found without a network, or somebody was silenced meanwhile.
  useEvent('onNetWorkOpen', () => (arrived = arrive()))

  // Anybody could write such a notice: only the service knows who is muted.
  useEvent('pushcsgs', async ({ msg }) => {
    if (!parseAttachments<ChannelMessage>(msg).nday) return
    const before = mutedUntil.value
    await askMuted()
    if (mutedUntil.value > before) showToast('您被禁言了')
  })

  return {
    /** Nobody's until it is found. */
    star,
    talk,
    stats,
    isMuted: () => mutedUntil.value > timeStamp(),

    /** Says something, and shows it at once. Gives whether it is on its way. */
    async say(msg: Omit<ChannelMessage, 'star'>): Promise<boolean> {
      if (!star.value) await arrived
      if (!star.value) return false
      const content = { ...msg, star: star.value }
      // The messages before it may still load.
      imClient.reset(TALK.ROOM, content.star.starid)
      const me = userSrv.mine.id!
      return !!imClient.say(me, JSON.stringify(content), project, TO_ROOM)
    },

    /** Keeps somebody from speaking here. */
    mute: ({ userid }: ChatUser, nday: number) =>
      write(APIPATH.webim_nospeak, { userid, starid: star.value!.starid, nday }),
  }
}
