import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { APIPATH } from '@/libs/config'
import { setToken } from '@/libs/core'
import { fakeService, type Sent } from '@/testing'
import { useUserSrv } from '@/state/userSrv'
import type { PictureComment } from './commentSrv'
import { useComment } from './useComments'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))

beforeEach(() => {
  setActivePinia(createPinia())
  setToken('somebody')
  Object.assign(useUserSrv().mine, { id: 7, nickname: '小满', avatar: 'me.png' })
})

const published = (sent: Sent[]) =>
  sent.filter(({ path }) => path === APIPATH.starv2_commentpub).map(({ body }) => body)
const picture = { userid: 2, user: { userid: 2, avatar: 'two.png' } }

test('a refused reply keeps its text and the comment that it answers', async () => {
  // Some services don't send the id of a new comment.
  const answers = [{ code: 1, msg: '服务器忙,请稍后再试.' }, { code: 0 }]
  const sent = fakeService({ [APIPATH.starv2_commentpub]: () => answers.shift()! })
  const place = { starid: 1, refid: 6001, lineid: 0 }
  const { draft, send } = effectScope().run(() => useComment(place))!
  Object.assign(draft, { text: '好看', line: { id: 5 } as PictureComment })
  expect(await send(picture)).toBeUndefined()
  expect(draft.text).toBe('好看')
  expect(await send(picture)).toMatchObject({ text: '好看' })
  expect(published(sent).at(-1)).toMatchObject({ pid: 5, lineid: 5, text: '好看' })
  expect(draft).toEqual({ text: '' })
})

test('a comment names its author and the user whom it answers', async () => {
  const sent = fakeService({ [APIPATH.starv2_commentpub]: { code: 0, id: 9 } })
  const user = { userid: 7, nick: '小满', avatar: 'me.png' }
  const [first, second] = [3, 4].map((userid) => ({
    id: userid * 10,
    userid,
    user: { userid, nick: `${userid}`, avatar: '' },
  })) as [PictureComment, PictureComment]
  const say = async (lineid: number, head: typeof picture | PictureComment, to = {}) => {
    const { draft, send } = effectScope().run(() => useComment({ starid: 1, refid: 6001, lineid }))!
    await send(Object.assign(draft, { text: '好看', ...to }) && head)
    return published(sent).at(-1)
  }
  const about = { starid: 1, refid: 6001, reftype: 1, text: '好看', user }
  const author = { userid: 2, nick: '', avatar: 'two.png' }
  expect(await say(0, picture)).toMatchObject({ ...about, lineid: 0, pid: 0, touser: author })
  expect(await say(0, picture, { line: first, reply: second })).toMatchObject({
    ...about,
    lineid: 30,
    pid: 40,
    touser: second.user,
  })
  expect(await say(30, first)).toMatchObject({ ...about, lineid: 30, pid: 0, touser: first.user })
})
