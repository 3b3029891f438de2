import { ref } from 'vue'
import type { ExistsReply } from '@/libs/accountService'
import { showToast, succeeded } from '@/libs/core'

/**
 * Whether somebody has a nickname or a number already: asked when its field is left. An answer about
 * an earlier text is dropped.
 */
export function useTaken(
  value: () => string,
  ask: (value: string) => Promise<ExistsReply | undefined>,
  text: string,
) {
  const taken = ref(false)

  async function check() {
    taken.value = false
    const asked = value()
    if (!asked) return
    const reply = await ask(asked)
    if (asked !== value()) return
    taken.value = succeeded(reply) && !!reply.exists
    if (taken.value) showToast(text)
    else if (reply?.msg) showToast(reply.msg)
  }

  return { taken, check }
}
