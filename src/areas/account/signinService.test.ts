import { beforeEach, expect, test, vi } from 'vitest'
import { getToken, setToken } from '@/libs/core'
import { fakeService } from '@/testing'
import { appSignin, outsideSignin } from './signinService'

vi.mock('@/platform/notice', () => ({
  showText: vi.fn(),
  whileLoading: (_: string, work: () => unknown) => work(),
}))
vi.mock('@/platform/oauth')
vi.mock('@/platform/pages')
const { showText } = await import('@/platform/notice')
const { authorize, oauthProviders } = await import('@/platform/oauth')

beforeEach(() => {
  vi.clearAllMocks()
  setToken('old')
})

const FOREIGN = '该账号已存在,不允许重复绑定.'
const BROKEN = '登录系统异常,请稍后再试.'

test.each([
  // The account belongs to the signed-in user, or was free.
  { userid: 7, reply: { code: 0, userid: '7', token: 'new' }, token: 'new', text: undefined },
  // The account belongs to somebody else. The service sends no token, and the app must ignore one if it does.
  { userid: 7, reply: { code: 0, userid: 8 }, token: 'old', text: FOREIGN },
  { userid: 7, reply: { code: 0, userid: 8, token: 'new' }, token: 'old', text: FOREIGN },
  // Without a user to link to, the account's own user is signed in, but only if there is a token.
  { userid: undefined, reply: { code: 0, userid: 8, token: 'new' }, token: 'new', text: undefined },
  { userid: undefined, reply: { code: 0, userid: 8 }, token: 'old', text: BROKEN },
  { userid: undefined, reply: { code: 1, msg: '已停用' }, token: 'old', text: '已停用' },
  { userid: undefined, reply: new Response('', { status: 500 }), token: 'old', text: BROKEN },
])(
  'an outside account for user $userid with the response $reply',
  async ({ userid, reply, token, text }) => {
    fakeService({ '/signin/remote': reply })
    const done = await appSignin('qq', 'id', 'key', 'id', 0, userid)
    expect([done, getToken()]).toEqual([token === 'new', token])
    expect(vi.mocked(showText).mock.calls.map(([shown]) => shown)).toEqual(text ? [text] : [])
  },
)

test('the uid replaces missing ids of an outside platform', async () => {
  vi.mocked(oauthProviders).mockResolvedValue(['sinaweibo'])
  vi.mocked(authorize).mockResolvedValue({ uid: 'u1', access_token: 'key', expires_time: 9 })
  const sent = fakeService({ '/signin/remote': { code: 0, userid: 7, token: 'new' } })
  expect(await outsideSignin('sinaweibo')).toBe(true)
  expect(sent[0]!.body).toMatchObject({
    platform: 'sinaweibo',
    openid: 'u1',
    unionid: 'u1',
    token: 'key',
    expire: 9,
  })
})
