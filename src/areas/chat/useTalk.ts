import { watch, type Ref } from 'vue'
import { timeStamp } from '@/libs/core'
import { useTimers } from '@/platform/clock'
import { useEvent } from '@/platform/events'
import { onShow } from '@/platform/pages'
import { PATIENCE } from './imClient'
import type { Said, Talk } from './talk'

/** After a call that failed, or has no answer for long, the talk is asked for again. */
const AGAIN = 3000
/** Messages that arrive together are numbered together. */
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
    const isLate = call && call.since + PATIENCE < timeStamp()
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

/** What the chat server refuses comes back into the field: its owner may say it later, or elsewhere. */
export function useRefused<Row extends Said>(talk: () => Talk<Row> | undefined, text: Ref<string>) {
  useEvent('onChatRefused', (message) => {
    if (!talk()?.has(message)) return
    text.value = [text.value, message.msg.text].filter(Boolean).join('\n')
  })
}
