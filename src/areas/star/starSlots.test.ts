import { expect, test } from 'vitest'
import { idsIn, putStar, type Slots } from './starSlots'
import { unknownStar } from './starSrv'

const star = (id: number) => ({ ...unknownStar(), id })
const slotsWith = (...ids: number[]): Slots => ids.map((id) => (id ? star(id) : undefined))

test.each([
  ['the wanted slot', [0, 0, 0], 1, [9]],
  ['the first empty slot if the wanted one is taken', [1, 0, 3], 2, [1, 9, 3]],
  ['the slot that was cleared', [1, 2, 0], 2, [1, 2, 9]],
  ['no slot if all are taken', [1, 2, 3], 0, [1, 2, 3]],
])('a star goes into %s', (_, slots, wanted, ids) => {
  expect(idsIn(putStar(slotsWith(...slots), wanted, star(9)))).toEqual(ids)
})
