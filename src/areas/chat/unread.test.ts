import { expect, test, vi } from 'vitest'
import { emit } from '@/platform/events'
import { webImEvent } from './unread'

test('the unread count starts with the conversations and grows with each message', () => {
  vi.useFakeTimers()
  const conversation = (touserid: number, unreads: number) => ({
    touserid,
    reftype: 1,
    refid: 7,
    unreads,
  })
  const userSrv = {
    config: { webims: 0 },
    loadUser: vi.fn(),
    resetWebIMmsgs: ({ webims }: { webims: number }) => void (userSrv.config.webims = webims),
  }
  const imSrv = {
    users: [conversation(1, 2), conversation(2, 0), conversation(3, 5)],
    setUserUnread: vi.fn(),
    status: { isShow: false },
  }
  webImEvent({ imSrv, userSrv })
  vi.advanceTimersByTime(5000)
  expect(userSrv.config.webims).toBe(7)

  const message = (fromid: number) => {
    const msg = JSON.stringify({ fromid, oreftype: 1, orefid: 7 })
    emit('onWebImChat', { ostype: 1, nums: 1, msg: { apcode: 255, msg } })
  }
  message(2)
  message(99)
  expect(userSrv.config.webims).toBe(9)
  expect(imSrv.setUserUnread.mock.calls).toEqual([[{ idx: 1, stats: 1 }]])

  // On a slow connection, the conversations arrive later than the user.
  imSrv.users = []
  emit('onWebImChat', { ostype: 3 })
  expect(userSrv.config.webims).toBe(9)

  // The first connection opens while the user is loading. A later one may replace a dead connection.
  emit('onNetWorkOpen')
  expect(userSrv.loadUser).not.toHaveBeenCalled()
  emit('onNetWorkOpen')
  expect(userSrv.loadUser).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('messages from before a late first connection are counted', () => {
  vi.useFakeTimers()
  const userSrv = { config: { webims: 0 }, loadUser: vi.fn(), resetWebIMmsgs: vi.fn() }
  const imSrv = { users: [], setUserUnread: vi.fn(), status: { isShow: false } }
  webImEvent({ imSrv, userSrv })
  // The service was busy at the launch, and the app has connected only now.
  vi.advanceTimersByTime(30_000)
  emit('onNetWorkOpen')
  expect(userSrv.loadUser).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
