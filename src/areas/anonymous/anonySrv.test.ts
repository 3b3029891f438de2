import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { setToken } from '@/libs/core'
import { fakeService } from '@/testing'
import { updateThread, useAnonySrv, type ForumPost } from './anonySrv'

beforeEach(() => setActivePinia(createPinia()))

test('the selected persona is kept while the service still offers it', async () => {
  const persona = { nick: '月亮背面的人', avatar: '' }
  let users = [persona, persona, persona]
  const sent = fakeService({ '/starv2/anonymous/rnduser': () => ({ code: 0, users }) })
  const anonySrv = useAnonySrv()
  expect(await anonySrv.loadAnonymous()).toBe(false)
  expect(sent).toHaveLength(0)

  setToken('a token')
  anonySrv.setPersona(2)
  await anonySrv.loadAnonymous()
  expect(anonySrv.uidx).toBe(2)
  users = [persona]
  await anonySrv.loadAnonymous()
  expect(anonySrv.uidx).toBe(0)
})

const author = { nick: '月亮背面的人', avatar: '', userid: 2 }
const me = { nick: '小满', avatar: '', userid: 7 }
const nobody = { nick: '', avatar: '', userid: 0 }
test.each([
  ['the post', undefined, { touserid: 2, touser: nobody }],
  ['a reply', { ...author, userid: 3 }, { touserid: 3, touser: { ...author, userid: 3 } }],
  ['the user', me, { touserid: 0, touser: nobody }],
  ['the user under another name', { ...me, nick: '猫' }, { touserid: 7 }],
])('a reply to %s names the right recipient', async (_, touser, expected) => {
  const sent = fakeService({ '/starv2/reply/docomment': { code: 0, id: 9 } })
  const post = { id: 5, userid: 2, user: author, comments: 0 } as ForumPost
  await useAnonySrv().doPostComment(post, { isanonymous: 0, user: me, touser, text: '好' })
  expect(sent[0]!.body).toMatchObject({ refid: 5, user: me, ...expected })
})

test.each([
  ['kept if a further page omits them', 1, {}, ['/cat.png']],
  ['replaced', 1, { likes: ['/dog.png'] }, ['/dog.png']],
  ['removed with the last like', 0, {}, []],
])('the avatars of users who like a post are %s', (_, likes, reply, users) => {
  const post = { likes, users: ['/cat.png'] } as ForumPost
  updateThread(post, reply)
  expect(post.users).toEqual(users)
})
