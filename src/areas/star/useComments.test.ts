import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { APIPATH } from '@/libs/config'
import { setToken } from '@/libs/core'
import { fakeService, type Sent } from '@/testing'
import type { PictureComment } from './commentSrv'
import { useComment } from './useComments'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))

beforeEach(() => {
  setActivePinia(createPinia())
  setToken('somebody')
})

test.each([
  ['are deleted meanwhile', { code: 1, msg: '该评论不存在或已删除' }, 0],
  ['are still there', { code: 0, datas: { id: 5 } }, 5],
])('words that can not be sent answer others only while theirs %s', async (_, detail, pid) => {
  const answers = [
    { code: 1, msg: '稍后再试' },
    { code: 0, id: 9 },
  ]
  const sent = fakeService({
    [APIPATH.starv2_commentpub]: () => answers.shift()!,
    [APIPATH.starv2_cmttdetail]: detail,
  })
  const place = { starid: 1, refid: 6001, lineid: 0 }
  const { draft, send } = effectScope().run(() => useComment(place))!
  Object.assign(draft, { text: '好看', line: { id: 5 } as PictureComment })
  expect(await send()).toBeUndefined()
  expect(draft.text).toBe('好看')
  await send()
  const said = ({ path }: Sent) => path === APIPATH.starv2_commentpub
  expect(sent.filter(said).at(-1)!.body).toMatchObject({ pid, lineid: pid, text: '好看' })
})
