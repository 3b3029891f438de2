import { computed, watch, type Ref } from 'vue'
import { timeStamp } from '@/libs/core'
import { useTimers } from '@/platform/clock'
import { useEvent } from '@/platform/events'
import { composing } from '@/platform/fields'
import { onShow, usePage } from '@/platform/pages'
import { imClient, ACK_TIMEOUT, type ImMessage } from './imClient'
import type { Said, Talk } from './talk'

/** After a call that failed, or has no answer for long, the talk is asked for again. */
const AGAIN = 3000
/** Messages that arrive together are numbered together, and come back together. */
const TOGETHER = 300

/**
 * Keeps a talk whole for as long as it is followed: whatever the line does, what was said meanwhile comes. It
 * ends with the component.
 */
export function useTalk<Row extends Said>(
  followed: () => Talk<Row> | undefined,
  /** The chat server has got a message of this phone. */
  arrived: () => void = () => {},
) {
  const { after, every } = useTimers()
  const { inFront } = usePage()
  /** The last call, until it is answered. */
  let call: { since: number } | undefined
  async function refresh(how?: { isBroken: boolean }) {
    const own = (call = { since: timeStamp() })
    await followed()?.refresh(how)
    if (call === own) call = undefined
  }
  watch(followed, () => refresh(), { immediate: true })
  // The app may have slept. What has just opened loads already.
  onShow(() => followed()?.paging.loaded && refresh())
  // Nobody told this phone what was said while it had no connection.
  useEvent('onNetWorkOpen', () => refresh())
  every(AGAIN, () => {
    // Under another page, maybe the sign-in, nobody waits for it.
    if (!inFront()) return
    const isLate = call && call.since + ACK_TIMEOUT < timeStamp()
    if (isLate || followed()?.paging.failed) void refresh()
  })

  let numbering = false
  useEvent('onChatSent', (message) => {
    if (!followed()?.settle(message)) return
    arrived()
    if (numbering) return
    numbering = true
    after(TOGETHER, () => {
      numbering = false
      void refresh({ isBroken: false })
    })
  })
}

/**
 * What the chat server refuses comes back into the field, before what has been typed since: its owner may say it
 * later, or elsewhere. It waits while a character is composed, and for who has left the page.
 */
export function useRefused(isOurs: (message: ImMessage) => boolean, text: Ref<string>) {
  const { inFront } = usePage()
  const { after } = useTimers()
  const refused = computed(() =>
    inFront() && !composing.value ? [...imClient.refused].filter(isOurs) : [],
  )
  function giveBack() {
    const words = refused.value.map(({ msg }) => msg.text)
    refused.value.forEach((message) => imClient.refused.delete(message))
    text.value = [...words, text.value].filter(Boolean).join('\n')
  }
  watch(refused, ({ length }) => void (length && after(TOGETHER, giveBack)), { immediate: true })
}
