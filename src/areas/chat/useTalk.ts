import { computed, watch, type Ref } from 'vue'
import { getToken, timeStamp } from '@/libs/core'
import { useVisible } from '@/platform/app'
import { useTimers } from '@/platform/clock'
import { useEvent } from '@/platform/events'
import { composing } from '@/platform/fields'
import { onShow, usePage } from '@/platform/pages'
import { imClient, secondsSince, ACK_TIMEOUT, SILENCE, type ImMessage } from './imClient'
import type { ChatEntry, Talk } from './talk'

/** Interval in milliseconds for repeating a failed or overdue request. */
const AGAIN = 3000
/** Messages that are acknowledged or refused within this time (in milliseconds) are handled together. */
const TOGETHER = 300

/**
 * Returns a function that tells whether it is time to look for messages that the chat server could not push, because the
 * connection is dead or no new one can be opened. Most silent connections belong to quiet chats, so the interval grows
 * with each check until the chat server sends something.
 */
function silenceCheck() {
  let checkedAt = timeStamp()
  let interval = SILENCE
  return () => {
    const { heardAt, socks } = imClient
    if (heardAt > checkedAt) [checkedAt, interval] = [heardAt, SILENCE]
    // A signed-out user only sees previews of rooms, which need no updates.
    const isFollowing = socks || getToken()
    if (!isFollowing || secondsSince(checkedAt) < interval) return false
    ;[checkedAt, interval] = [timeStamp(), interval * 1.2]
    return true
  }
}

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
  const isVisible = useVisible()
  let isCheckDue = silenceCheck()
  /** The last request, while it is pending. */
  let call: { since: number } | undefined
  async function refresh(how?: { isBroken: boolean }) {
    const own = (call = { since: timeStamp() })
    const hasNews = await followed()?.refresh(how)
    if (call === own) call = undefined
    // The chat server should have pushed the new messages. Until it can, others may follow soon.
    if (hasNews && imClient.isSilent()) {
      isCheckDue = silenceCheck()
      imClient.replace()
    }
  }
  watch(followed, () => refresh(), { immediate: true })
  // The app may have been suspended. A chat that has just opened is loading already.
  onShow(() => followed()?.paging.loaded && refresh())
  // The phone has missed all messages that were written while it had no connection.
  useEvent('onNetWorkOpen', () => refresh())
  every(AGAIN, () => {
    // The user doesn't see the messages while another page is in front, for example the sign-in, or another app.
    if (!isVisible.value) return
    const isLate = call && secondsSince(call.since) > ACK_TIMEOUT
    if (isLate || followed()?.paging.failed || isCheckDue()) void refresh()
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
