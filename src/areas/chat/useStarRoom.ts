import { ref } from 'vue'
import { CHAT_SUBJECT } from '@/areas/user/talkSubjects'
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
/** Value of `reftype` for a message to a room. The message is addressed to the project whose page opened the room. */
const TO_ROOM = 1
/** Delay in milliseconds before a room that was not found is requested again. */
const AGAIN = 3000

/** The chat room of this page: its star, its messages, and whether the user may write. */
export function useStarRoom() {
  const project = parseInt(usePage().query.s ?? '') || 0
  const userSrv = useUserSrv()
  const { after } = useTimers()
  const star = ref<typeof SQUARE>()
  const { talk, stats } = useChatRoom(() => star.value?.starid)

  /** The user is muted in this room until this time (in seconds). */
  const mutedUntil = ref(0)

  async function askMuted() {
    const starid = star.value?.starid
    const reply = await ask<{ expire: number }>(
      APIPATH.webim_isnospeak,
      { starid },
      { handlesFailure: true },
    )
    if (succeeded(reply) && starid === star.value?.starid) mutedUntil.value = reply.expire
  }

  /**
   * Finds the star of the room. Returns undefined without a response. If it returned the square instead, the user's
   * messages for the star's room would appear there.
   */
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
      // A user who is muted in one room may be allowed to write in the next one.
      mutedUntil.value = 0
    }
    star.value ??= await find()
    // Messages wait for the star, but not for this response. Later ones would overtake them.
    if (star.value) void askMuted()
    else after(AGAIN, () => (arrived = arrive()))
  }
  let arrived: Promise<void> | undefined
  onShow(() => (arrived = arrive()))
  // While offline, the app may not have found the room, and the user may have been muted.
  useEvent('onNetWorkOpen', () => (arrived = arrive()))

  // Any user could forge such a notice. Only the service knows who is muted.
  useEvent('pushcsgs', async ({ msg }) => {
    if (!parseAttachments<ChannelMessage>(msg).nday) return
    const before = mutedUntil.value
    await askMuted()
    if (mutedUntil.value > before) showToast('您被禁言了')
  })

  return {
    /** Undefined until the room has been found. */
    star,
    talk,
    stats,
    isMuted: () => mutedUntil.value > timeStamp(),

    /** Sends a message and shows it at once. Returns false if it can't be sent. */
    async say(msg: Omit<ChannelMessage, 'star'>): Promise<boolean> {
      if (!star.value) await arrived
      if (!star.value) return false
      const content = { ...msg, star: star.value }
      // Set the subject of the message even if the room is still loading.
      imClient.reset(CHAT_SUBJECT.ROOM, content.star.starid)
      const me = userSrv.mine.id!
      return !!imClient.say(me, JSON.stringify(content), project, TO_ROOM)
    },

    /** Mutes a user in this room for some days. */
    mute: ({ userid }: ChatUser, nday: number) =>
      write(APIPATH.webim_nospeak, { userid, starid: star.value!.starid, nday }),
  }
}
