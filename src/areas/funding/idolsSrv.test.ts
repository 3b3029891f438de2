import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/testing'
import { useIdolsSrv } from './idolsSrv'
import { PRIVATE } from './projectRecord'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
const { showText } = await import('@/platform/notice')

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
})

test('a filter of the list does not change the latest three projects of a station', async () => {
  let list = [1, 2, 3, 4].map((id) => ({ id }))
  fakeService({ '/idols/mine/main': () => ({ code: 0, list }) })
  const idolsSrv = useIdolsSrv()
  await idolsSrv.loadMines({ sid: 801, status: 0, query: '' })
  list = [{ id: 9 }]
  await idolsSrv.loadMines({ sid: 801, status: 2 })
  expect(idolsSrv.mines).toEqual(list)
  expect(idolsSrv.mines3.map(({ id }) => id)).toEqual([1, 2, 3])
})

test.each([
  [{ code: PRIVATE, msg: '请输入验证码' }, PRIVATE, undefined],
  [{ code: 1, msg: '活动不存在' }, false, '活动不存在'],
  [{ code: 0, datas: { id: 7, goods: null } }, { id: 7, goods: [] }, undefined],
])('loading a project with the response %o', async (reply, found, said) => {
  fakeService({ '/idols/detail': reply })
  const project = await useIdolsSrv().loadDetail({ id: 7 })
  if (typeof found === 'object') expect(project).toMatchObject(found)
  else expect(project).toBe(found)
  expect(vi.mocked(showText).mock.calls[0]?.[0]).toBe(said)
})

test('a ranking has no own row for a user who does not support the project', async () => {
  const mine = { userid: 0, nick: '', avatar: '', money: 0, rank: 0, yyaid: 7 }
  fakeService({ '/idols/join/rank': { code: 0, list: null, stime: 1767196800, juser: 0, mine } })
  const ranking = await useIdolsSrv().loadRanks({ id: 7, iscoopen: 0 })
  expect(ranking).toMatchObject({ list: [], mine: undefined })
})
