import { clone } from '@/libs/core'

/** A form of what several people edit has the mark of the last change that it has seen. */
export type Edited = { edits?: number }

/** Fields make texts of numbers. */
const textOf = (value: unknown) =>
  JSON.stringify(value, (_, part: unknown) => (typeof part === 'number' ? `${part}` : part))
const isSame = (one: unknown, other: unknown) => textOf(one) === textOf(other)

/**
 * Takes into a form what others have changed since it was opened; what was typed here stays. Where both have changed
 * the same field nothing is taken, and the form stays refused: its owner has to read theirs first. Gives whether
 * there is something new in it.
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
