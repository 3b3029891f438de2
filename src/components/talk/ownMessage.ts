import type { Directive } from 'vue'

/** Marks the user's next message in a chat, whatever its id. */
export const NEXT_MESSAGE = 0

/** Id of the user's last message, until its row is rendered. */
let written: number | undefined

/**
 * Scrolls to a message that the user has just sent. They may have scrolled elsewhere while writing, and would otherwise
 * only see an empty field. Call this function after sending, and mark each row with its id:
 *
 *     <CommentLine v-own-message="row.id" />
 *
 * In a chat with `<TalkLine>`, no id is needed.
 */
export const showOwnMessage = (id = NEXT_MESSAGE) => void (written = id)

export const vOwnMessage: Directive<HTMLElement, number | undefined> = {
  mounted(row, { value }) {
    // Don't scroll a page that is covered by another one.
    if (value === undefined || value !== written || row.closest('[inert]')) return
    written = undefined
    // Some browsers only lay out a distant row when its position is read.
    row.getBoundingClientRect()
    row.scrollIntoView({ block: 'nearest' })
  },
}
