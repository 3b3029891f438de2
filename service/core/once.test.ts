/*
 * Sends repeated, corrected and reordered forms through `once` to a small `make` and checks which
 * rows are left. The tests share `made` and `token`, which are renewed before each test. `/edited`
 * and `/fixed` have a registered correction, while `/talk` has none, so its earlier keys are
 * ignored.
 */
import { beforeEach, expect, test } from 'vitest'
import { db, openSession, resetRecords } from './db'
import { unchangeable, byId, once, onCorrectedForm, sameRows } from './once'

/** The records of a small service that creates a row, or updates the one with the given id. */
let made: { id: number; price: number }[] = []
const make = async ({ id, price }: Record<string, unknown>) => {
  // Price 0 plays a refused form: no row is created, and the code other than 0 makes `once` forget
  // the attempt.
  if (price === 0) return { code: 1 }
  const known = made.find((row) => row.id === id)
  // A known row is changed in place, so a correction keeps its id and position.
  const row = Object.assign(known ?? { id: made.length + 1 }, { price: price as number })
  if (!known) made.push(row)
  return { code: 0, id: row.id }
}

// Registered changes are not part of the records, so they survive `resetRecords` and one call is
// enough.
onCorrectedForm({ '/edited': byId, '/fixed': unchangeable })

let token = ''
// The session is opened after the reset, because the reset replaces the session map and the users.
beforeEach(() => {
  resetRecords()
  made = []
  token = openSession(db.users[0]!)
})

/** Sends an attempt with its key and the keys of earlier attempts. */
const send = (path: string, price: number, _once_: string, ..._earlier_: string[]) =>
  once({ path, token, body: { price, _once_, _earlier_ } }, make)

test.each([
  [
    'unchanged',
    '/edited',
    [
      [12, 'a'],
      [12, 'a'],
    ],
    [12],
  ],
  [
    'corrected',
    '/edited',
    [
      [12, 'a'],
      [120, 'b', 'a'],
    ],
    [120],
  ],
  [
    'corrected twice',
    '/edited',
    [
      [12, 'a'],
      [120, 'b', 'a'],
      [13, 'c', 'a', 'b'],
    ],
    [13],
  ],
  [
    'corrected twice, when the second request was lost',
    '/edited',
    [
      [12, 'a'],
      [13, 'c', 'a', 'b'],
    ],
    [13],
  ],
  [
    'corrected after a refusal',
    '/edited',
    [
      [0, 'a'],
      [120, 'b', 'a'],
    ],
    [120],
  ],
  [
    'corrected before the first request arrives',
    '/edited',
    [
      [120, 'b', 'a'],
      [12, 'a'],
    ],
    [120],
  ],
  [
    'corrected although the record can’t be changed',
    '/fixed',
    [
      [12, 'a'],
      [120, 'b', 'a'],
    ],
    [12],
  ],
  [
    'as another record of a kind without corrections',
    '/talk',
    [
      [12, 'a'],
      [120, 'b', 'a'],
    ],
    [12, 120],
  ],
] as [string, string, [number, string, ...string[]][], number[]][])(
  'a form without a response is sent again: %s',
  async (_, path, tries, left) => {
    // Each answer is awaited, so the list order is the order of arrival. The first key belongs to
    // the attempt itself, the others to earlier ones.
    for (const [price, ...keys] of tries) await send(path, price, ...(keys as [string]))
    expect(made.map(({ price }) => price)).toEqual(left)
  },
)

// Only the last 100 of the 5000 names are kept, so 102 answers are stored in total and `a` is
// still known. Without that limit, `a` would be dropped as the oldest and the last line would
// create a second row with price 12.
test('a form that names thousands of earlier attempts does not push out the writes of others', async () => {
  await send('/fixed', 12, 'a')
  await send('/edited', 5, 'x', ...Array.from({ length: 5000 }, (_, index) => `x${index}`))
  await send('/fixed', 12, 'a')
  expect(made.map(({ price }) => price)).toEqual([12, 5])
})

test('the response says when the record of an earlier attempt stays unchanged', async () => {
  await send('/fixed', 12, 'a')
  expect(await send('/fixed', 120, 'b', 'a')).toEqual({ code: 0, id: 1, ismade: 1 })
})

test('a repeated response is marked', async () => {
  const [made, again] = [await send('/talk', 12, 'a'), await send('/talk', 12, 'a')]
  expect([made, again]).toEqual([
    { code: 0, id: 1 },
    { code: 0, id: 1, isrepeat: 1 },
  ])
})

test('a repeated write is recognised although it has ended the session', async () => {
  const leave = () =>
    once({ path: '/leave', token, body: { _once_: 'a' } }, async () => {
      // A second execution would throw here, because the token is already gone. The repeat is
      // still matched, as `writers` keeps the user id of the token.
      if (!db.sessions.delete(token)) throw new Error('signed out')
      return { code: 0 }
    })
  await leave()
  expect(await leave()).toMatchObject({ code: 0 })
})

test('new rows get the ids of the rows that the first attempt created', () => {
  const rows = (...ids: number[]) => ids.map((id) => ({ id }))
  // Id 7 is already in the form, so the first new row gets 8. Nothing is left for the second,
  // which keeps 0.
  expect(sameRows(rows(7, 0, 0), [7, 8])).toEqual({ rows: rows(7, 8, 0), rest: [] })
  expect(sameRows(rows(0), [8, 9])).toEqual({ rows: rows(8), rest: [9] })
})
