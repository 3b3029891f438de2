import { clone } from '@/libs/core'

/** Record that several users can edit. `edits` identifies the last change that the form has seen. */
export type Edited = { edits?: number }

/** Writes numbers as text, because form fields turn them into text as well. */
const textOf = (value: unknown) =>
  JSON.stringify(value, (_, part: unknown) => (typeof part === 'number' ? `${part}` : part))
const isSame = (one: unknown, other: unknown) => textOf(one) === textOf(other)

/**
 * Merges other users' changes into an open form and keeps what was typed here. Returns whether the form has new
 * content.
 *
 * If a field was changed on both sides, nothing is merged. The service then keeps refusing the form, because the user
 * has to read the other change first.
 */
export function mergeOtherChanges<Form extends Edited>(
  form: Form,
  opened: Form,
  latest: Form,
): boolean {
  if (latest.edits === opened.edits) return false
  const differs = (name: keyof Form) =>
    !isSame(latest[name], opened[name]) && !isSame(latest[name], form[name])
  const theirs = (Object.keys(latest) as (keyof Form)[]).filter(differs)
  if (!theirs.every((name) => isSame(form[name], opened[name]))) return false
  Object.assign(opened, clone(latest))
  for (const name of theirs) form[name] = latest[name]
  return theirs.some((name) => name !== 'edits')
}
