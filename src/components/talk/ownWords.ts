import type { Directive } from 'vue'

/** Stands for the next own line of a talk. */
export const SPOKEN = 0

/** What the user has written last, until its row stands there. */
let written: number | undefined

/**
 * People write while they read further up or down, and would see nothing but an empty field. Whatever sends
 * their words says so with `wrote(id)`, and each row tells its id: then their own comes into sight.
 *
 *     <CommentLine v-own-words="row.id" />
 *
 * In a talk, whose lines are `<TalkLine>`, `wrote()` is enough.
 */
export const wrote = (id = SPOKEN) => void (written = id)

export const vOwnWords: Directive<HTMLElement, number | undefined> = {
  mounted(row, { value }) {
    // A page under another one stays where it was.
    if (value === undefined || value !== written || row.closest('[inert]')) return
    written = undefined
    // Some browsers lay out a row that is far away only when they are asked where it is.
    row.getBoundingClientRect()
    row.scrollIntoView({ block: 'nearest' })
  },
}
