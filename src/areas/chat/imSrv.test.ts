import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/testing'
import { useImSrv } from './imSrv'

vi.mock('@/platform/pages', () => ({ replacePage: vi.fn() }))

beforeEach(() => setActivePinia(createPinia()))

const user = { userid: 5, nick: '木木', avatar: '' }
const sent = (id: number, msg = JSON.stringify({ text: `${id}`, user })) => ({
  id,
  stime: id,
  oreftype: 4,
  orefid: 7,
  msg,
})

test('a room is read from its newest page back, and one unreadable message does not lose the page', async () => {
  const pages: Record<number, object[]> = { 0: [sent(9), sent(8, '{"text'), sent(7)], 7: [sent(6)] }
  fakeService({
    '/skill/webim/chmsgs': ({ body }) => ({ code: 0, list: pages[Number(body.minid)] ?? [] }),
  })
  const imSrv = useImSrv()
  const room = () => imSrv.channels[7]!.map(({ msg }) => msg.text)
  const load = (ismore = false) => imSrv.loadChannel({ orefid: 7, limit: 3, ismore })
  await load()
  await load(true)
  expect(room()).toEqual(['6', '7', '9'])

  imSrv.receive({ apcode: 254, msg: JSON.stringify(sent(10)) })
  imSrv.receive({ apcode: 254, msg: JSON.stringify({ ...sent(11), oreftype: 1 }) })
  imSrv.receive({ apcode: 255, msg: JSON.stringify(sent(12)) })
  imSrv.receive({ apcode: 254, msg: 'no record' })
  expect(room().at(-1)).toBe('10')
  expect(imSrv.channels[0]).toHaveLength(1)
  await load()
  expect(room()).toEqual(['7', '9'])
})

test('who comes into a room stands first among the last three', () => {
  const imSrv = useImSrv()
  const come = (userid?: number) =>
    imSrv.pushStats({ nsize: 9, user: userid ? { userid, avatar: '' } : undefined })
  ;[1, 2, 3, 2, 4, undefined].forEach(come)
  expect(imSrv.stats!.user.map(({ userid }) => userid)).toEqual([4, 2, 3])
})
