import type { Directive } from 'vue'

/** Stands for the next own line of a talk. */
export const NEXT_MESSAGE = 0

/** What the user has written last, until its row stands there. */
let written: number | undefined

/**
 * People write while they read further up or down, and would see nothing but an empty field. Whatever sends
 * their words says so with `showOwnMessage(id)`, and each row tells its id: then their own comes into sight.
 *
 *     <CommentLine v-own-message="row.id" />
 *
 * In a talk, whose lines are `<TalkLine>`, `showOwnMessage()` is enough.
 */
export const showOwnMessage = (id = NEXT_MESSAGE) => void (written = id)

export const vOwnMessage: Directive<HTMLElement, number | undefined> = {
  mounted(row, { value }) {
    // A page under another one stays where it was.
    if (value === undefined || value !== written || row.closest('[inert]')) return
    written = undefined
    // Some browsers lay out a row that is far away only when they are asked where it is.
    row.getBoundingClientRect()
    row.scrollIntoView({ block: 'nearest' })
  },
}
