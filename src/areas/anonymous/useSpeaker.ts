import { computed } from 'vue'
import { useUserSrv } from '@/state/userSrv'
import { useAnonySrv, type Speaker } from './anonySrv'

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

  /** The same for somebody who may not have needed a persona before. */
  async function speak(): Promise<Speaker | undefined> {
    if (!speaker.value) await anonySrv.loadAnonymous()
    return speaker.value
  }

  return { speaker, speak }
}
