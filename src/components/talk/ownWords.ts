import type { Directive } from 'vue'

/** What the user has written last, until its row stands there. */
let written: number | undefined

/**
 * People write while they read further up or down, and would see nothing but an empty field. Whatever sends
 * their words says so with `wrote(id)`, and each row tells its id: then their own comes into sight.
 *
 *     <CommentLine v-own-words="row.id" />
 */
export const wrote = (id: number) => void (written = id)

export const vOwnWords: Directive<HTMLElement, number> = {
  mounted(row, { value }) {
    // A page under another one stays where it was.
    if (value !== written || row.closest('[inert]')) return
    written = undefined
    row.scrollIntoView({ block: 'nearest' })
  },
}
