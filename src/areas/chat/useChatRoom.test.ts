import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { fakeService, later } from '@/testing'
import { imClient } from './imClient'
import { useChatRoom } from './useChatRoom'

vi.mock('@/platform/pages', () => ({
  replacePage: vi.fn(),
  usePage: () => ({ inFront: () => true }),
}))

beforeEach(() => setActivePinia(createPinia()))

const said = (id: number) => ({
  ...{ id, stime: id, oreftype: 4, orefid: 7 },
  msg: JSON.stringify({ text: `${id}`, user: { userid: 5, nick: '木木', avatar: '' } }),
})
const hear = (id: number) =>
  imClient.hooks.onmessage({ apcode: 254, msg: JSON.stringify(said(id)) })

test('what is said while a room loads is heard, once and in its order', async () => {
  const first = later()
  const missed = later()
  const answers = [first, missed]
  const calls = fakeService({
    '/skill/webim/stats': { code: 0, stats: { size: 1, user: [] } },
    '/skill/webim/chmsgs': () => answers.shift()!.reply(),
  })
  const asked = (times: number) =>
    vi.waitFor(() =>
      expect(calls.filter(({ path }) => path.endsWith('chmsgs'))).toHaveLength(times),
    )
  const scope = effectScope()
  const { rows } = scope.run(() => useChatRoom(() => 7, 2))!
  await asked(1)
  hear(3)
  first.answer({ code: 0, list: [said(2), said(1)] })
  await asked(2)
  hear(4)
  missed.answer({ code: 0, list: [said(4), said(3), said(2), said(1), said(0)] })
  await vi.waitFor(() => expect(rows.value.map(({ id }) => id)).toEqual([1, 2, 3, 4]))
  scope.stop()
})
