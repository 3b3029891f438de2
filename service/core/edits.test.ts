/*
 * Replays saves of one record from two phones and checks whether the last save passes. The phone's
 * name serves as the session token.
 */
import { expect, test } from 'vitest'
import { resetRecords } from './db'
import { edit, editsOf } from './edits'

/**
 * `seen` is the revision that the form was opened with. Without it, `edit` skips the comparison.
 */
type Save = [phone: string, seen?: number]

test.each<[string, Save[], boolean]>([
  [
    'after their own save without a response',
    [
      ['hers', 0],
      ['hers', 0],
    ],
    true,
  ],
  [
    'after an unseen save of somebody else',
    [
      ['his', 0],
      ['hers', 0],
    ],
    false,
  ],
  [
    'after a save of somebody else that they have seen',
    [
      ['his', 0],
      ['hers', 1],
    ],
    true,
  ],
  [
    'after unseen saves of somebody else and themselves',
    [
      ['hers', 0],
      ['his', 1],
      ['hers', 0],
    ],
    false,
  ],
  ['from a phone that sends no revision', [['his', 0], ['hers']], true],
])('a user saves %s', (_, saves, passes) => {
  resetRecords()
  const last = saves.pop()!
  const save = ([token, edits]: Save) => edit('entry', 1, { token, body: { edits } }, () => token)
  saves.forEach(save)
  const before = editsOf('entry', 1)
  if (passes) expect(save(last)).toBe('hers')
  else expect(() => save(last)).toThrow('刚刚修改过')
  // An accepted save adds exactly one revision, a refused one adds none.
  expect(editsOf('entry', 1)).toBe(before + Number(passes))
  // Revisions are counted per id, so entry 2 stays at 0.
  expect(editsOf('entry', 2)).toBe(0)
})
