import { computed, ref } from 'vue'
import { useUserSrv } from '@/state/userSrv'
import { useAnonySrv, type Identity, type Speaker } from './anonySrv'

/** Who speaks when the user says something: they themselves, or the persona that they have chosen. */
export function useSpeaker() {
  const anonySrv = useAnonySrv()
  const userSrv = useUserSrv()
  const identity = ref<Identity>(anonySrv.identity())

  /** Nobody as long as there is no persona: what is meant to be hidden never goes out under the own name. */
  const speaker = computed((): Speaker | undefined => {
    const { id: userid = 0, nickname: nick = '', avatar = '' } = userSrv.mine
    if (!userid) return undefined
    if (identity.value === 0) return { nick, avatar, userid }
    const persona = anonySrv.users[anonySrv.uidx]
    return persona && { nick: persona.nick, avatar: persona.avatar, userid }
  })

  /** The same for somebody who may not have needed a persona before. */
  async function speak(): Promise<Speaker | undefined> {
    identity.value = anonySrv.identity()
    if (!speaker.value) await anonySrv.loadAnonymous()
    return speaker.value
  }

  return { identity, speaker, speak }
}
