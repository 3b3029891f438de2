import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useImSrv } from './imSrv'

vi.mock('@/platform/pages', () => ({ replacePage: vi.fn() }))

beforeEach(() => setActivePinia(createPinia()))

test('who comes into a room stands first among the last three', () => {
  const imSrv = useImSrv()
  const come = (userid?: number) =>
    imSrv.pushStats({ nsize: 9, user: userid ? { userid, avatar: '' } : undefined })
  ;[1, 2, 3, 2, 4, undefined].forEach(come)
  expect(imSrv.stats!.user.map(({ userid }) => userid)).toEqual([4, 2, 3])
})
