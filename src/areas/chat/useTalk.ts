import { computed, watch, type Ref } from 'vue'
import { timeStamp } from '@/libs/core'
import { useTimers } from '@/platform/clock'
import { useEvent } from '@/platform/events'
import { composing } from '@/platform/fields'
import { onShow, usePage } from '@/platform/pages'
import { imClient, ACK_TIMEOUT, type ImMessage } from './imClient'
import type { ChatEntry, Talk } from './talk'

/** Interval in milliseconds for repeating a failed or overdue request. */
const AGAIN = 3000
/** Messages that are acknowledged or refused within this time (in milliseconds) are handled together. */
const TOGETHER = 300

/**
 * Keeps a chat complete while the user follows it. After connection problems, it loads the missed messages. Ends with
 * the component.
 */
export function useTalk<Row extends ChatEntry>(
  followed: () => Talk<Row> | undefined,
  /** Called when the chat server has received a message from this phone. */
  arrived: () => void = () => {},
) {
  const { after, every } = useTimers()
  const { inFront } = usePage()
  /** The last request, while it is pending. */
  let call: { since: number } | undefined
  async function refresh(how?: { isBroken: boolean }) {
    const own = (call = { since: timeStamp() })
    await followed()?.refresh(how)
    if (call === own) call = undefined
  }
  watch(followed, () => refresh(), { immediate: true })
  // The app may have been suspended. A chat that has just opened is loading already.
  onShow(() => followed()?.paging.loaded && refresh())
  // The phone has missed all messages that were written while it had no connection.
  useEvent('onNetWorkOpen', () => refresh())
  every(AGAIN, () => {
    // The user doesn't see the messages while another page is in front, for example the sign-in.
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
 * Returns refused messages to the input field, before the text that was typed since, so that the author can send them
 * later or elsewhere. Waits until the author is back on the page and has finished composing a character.
 */
export function useRefusedText(isOurs: (message: ImMessage) => boolean, text: Ref<string>) {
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
