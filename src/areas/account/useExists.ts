import { ref } from 'vue'
import { showToast, succeeded } from '@/libs/core'
import type { ExistsReply } from './accountService'

/**
 * Asks, when a field is left, whether somebody has that nickname or number. `wrong` is the answer that
 * the form cannot use. One that comes after the field has changed again is dropped.
 */
export function useExists(
  value: () => string,
  ask: (value: string) => Promise<ExistsReply>,
  { wrong, text }: { wrong: boolean; text: string },
) {
  const isWrong = ref(false)

  async function check() {
    isWrong.value = false
    const asked = value()
    if (!asked) return
    const reply = await ask(asked)
    if (asked !== value()) return
    isWrong.value = succeeded(reply) && !!reply.exists === wrong
    if (isWrong.value) showToast(text)
    else if (reply?.msg && !succeeded(reply)) showToast(reply.msg)
  }

  /** Says once more what is wrong, if anything is; gives whether the form can go on. */
  function passes(): boolean {
    if (isWrong.value) showToast(text)
    return !isWrong.value
  }

  return { isWrong, check, passes }
}
