import { ref } from 'vue'
import { showToast, succeeded } from '@/libs/core'
import { hasUnansweredWrite } from '@/libs/core/once'
import { useUserSrv } from '@/state/userSrv'
import { accountExists, type ExistsReply } from './accountService'

/**
 * Checks whether somebody else has a phone number or an email address. The user may have bound it in an earlier attempt
 * without a response, so their own record is reloaded first.
 */
export async function othersHave(account: string): Promise<ExistsReply> {
  const reply = await accountExists(account)
  if (!reply?.exists) return reply
  const userSrv = useUserSrv()
  const isLoaded = await userSrv.loadUser({ handlesFailure: true })
  const { mobile, email } = userSrv.mine
  // The user may have typed their number with the country code.
  const isOwn = account === email || (!!mobile && account.endsWith(mobile))
  return { ...reply, exists: isLoaded && !isOwn }
}

/**
 * Checks whether a nickname or phone number exists when the user leaves its field. `wrong` is the result that the form
 * cannot accept. Ignores a response if the field has changed since.
 */
export function useExists(
  value: () => string,
  ask: (value: string) => Promise<ExistsReply>,
  { wrong, text }: { wrong: boolean; text: string },
) {
  const isWrong = ref(false)
  /** Value that was sent without a response. It may belong to this user by now, which only the service knows. */
  let unanswered: string | undefined

  /** Sends the form. If there is no response, the value isn't checked again before the retry. */
  async function submit(send: () => Promise<boolean>): Promise<boolean> {
    const sent = value()
    const isDone = await send()
    unanswered = !isDone && hasUnansweredWrite() ? sent : undefined
    return isDone
  }

  async function check() {
    isWrong.value = false
    const asked = value()
    if (!asked || asked === unanswered) return
    const reply = await ask(asked)
    if (asked !== value()) return
    isWrong.value = succeeded(reply) && !!reply.exists === wrong
    if (isWrong.value) showToast(text)
    else if (reply?.msg && !succeeded(reply)) showToast(reply.msg)
  }

  /** Returns whether the form can be submitted. If not, shows the message again. */
  function passes(): boolean {
    if (isWrong.value) showToast(text)
    return !isWrong.value
  }

  return { isWrong, check, passes, submit }
}
