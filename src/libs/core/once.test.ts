import { expect, test } from 'vitest'
import { beginWrite } from './once'

test('what met no answer has its key again, until something else is done to the same thing', () => {
  const follow = (touserid: number, isfocus: number) => beginWrite('/follow', { touserid, isfocus })
  const lost = follow(1, 1)
  follow(2, 1).answered()
  expect(follow(1, 1).key).toBe(lost.key)
  follow(1, 0).answered()
  const anew = follow(1, 1)
  expect(anew.key).not.toBe(lost.key)
  anew.answered()
  expect(follow(1, 1).key).not.toBe(anew.key)
})
