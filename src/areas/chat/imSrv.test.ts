import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService, later } from '@/testing'
import { useImSrv } from './imSrv'

beforeEach(() => setActivePinia(createPinia()))

test('the newest visitor of a room is first among the last three', () => {
  const imSrv = useImSrv()
  const come = (userid?: number) =>
    imSrv.pushStats({ nsize: 9, user: userid ? { userid, avatar: '' } : undefined })
  ;[1, 2, 3, 2, 4, undefined].forEach(come)
  expect(imSrv.stats!.user.map(({ userid }) => userid)).toEqual([4, 2, 3])
})

test('conversations load even if the report of a closed one gets no response', async () => {
  vi.useFakeTimers()
  fakeService({
    '/skill/webim/setim': later().reply,
    '/skill/webim/users': { code: 0, list: [{ touserid: 5 }] },
  })
  const imSrv = useImSrv()
  void imSrv.notifyChat({
    touserid: 5,
    reftype: 3,
    refid: 7,
    lstmsg: { stime: 1, msg: '' },
    qmsgs: [],
  })
  void imSrv.loadUser({})
  await vi.advanceTimersByTimeAsync(5000)
  expect(imSrv.users).toHaveLength(1)
  vi.useRealTimers()
})
