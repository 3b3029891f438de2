import { computed } from 'vue'
import { showToast } from '@/libs/core'
import { onEvent } from '@/platform/events'
import { useUserSrv } from '@/state/userSrv'
import { useAnonySrv, type Speaker } from './anonySrv'

/* A persona may have got another name on another phone, and is refused under the old one. */
onEvent('onRefused', () => {
  const anonySrv = useAnonySrv()
  if (anonySrv.users.length) void anonySrv.loadAnonymous()
})

/** Who speaks when the user says something: they themselves, or the persona that they have chosen. */
export function useSpeaker() {
  const anonySrv = useAnonySrv()
  const userSrv = useUserSrv()

  /** Nobody as long as there is no persona: what is meant to be hidden never goes out under the own name. */
  const speaker = computed((): Speaker | undefined => {
    const { id: userid = 0, nickname: nick = '', avatar = '' } = userSrv.mine
    if (!userid) return undefined
    if (anonySrv.isanonymous === 0) return { nick, avatar, userid }
    const persona = anonySrv.users[anonySrv.uidx]
    return persona && { nick: persona.nick, avatar: persona.avatar, userid }
  })

  /** Who speaks now, also when they are not known yet or have not needed a persona before. */
  async function speak(): Promise<Speaker | undefined> {
    await userSrv.needUser()
    if (speaker.value) return speaker.value
    const personas = await anonySrv.loadAnonymous()
    if (personas && !personas.length) showToast('暂时没有可用的身份，可以选择“本人说”')
    return speaker.value
  }

  return { speaker, speak }
}
