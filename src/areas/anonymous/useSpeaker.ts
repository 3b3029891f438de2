import { computed } from 'vue'
import { showToast } from '@/libs/core'
import { onEvent } from '@/platform/events'
import { useUserSrv } from '@/state/userSrv'
import { useAnonySrv, type Speaker } from './anonySrv'

/*
 * The user may have renamed a persona on another phone. The service then refuses the old name, so reload the personas.
 */
onEvent('onRefused', () => {
  const anonySrv = useAnonySrv()
  if (anonySrv.users.length) void anonySrv.loadAnonymous()
})

/** Provides the author of the user's next post or reply: the user, or their selected persona. */
export function useSpeaker() {
  const anonySrv = useAnonySrv()
  const userSrv = useUserSrv()

  /** Undefined while no persona is loaded: an anonymous text must never be sent under the user's own name. */
  const speaker = computed((): Speaker | undefined => {
    const { id: userid = 0, nickname: nick = '', avatar = '' } = userSrv.mine
    if (!userid) return undefined
    if (anonySrv.isanonymous === 0) return { nick, avatar, userid }
    const persona = anonySrv.users[anonySrv.uidx]
    return persona && { nick: persona.nick, avatar: persona.avatar, userid }
  })

  /** Returns the current author. Loads the user and the personas first if they are missing. */
  async function loadSpeaker(): Promise<Speaker | undefined> {
    await userSrv.needUser()
    if (speaker.value) return speaker.value
    const personas = await anonySrv.loadAnonymous()
    if (personas && !personas.length) showToast('暂时没有可用的身份，可以选择“本人说”')
    return speaker.value
  }

  return { speaker, loadSpeaker }
}
