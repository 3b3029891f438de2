import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeService, later } from '@/testing'
import { emit } from '@/platform/events'
import { setStorage } from '@/platform/storage'
import {
  ask,
  BUSY,
  call,
  getToken,
  isInterrupted,
  loadQuietly,
  httpRequest,
  type Quietly,
  setToken,
  shadowSAPI,
  showObstacle,
  showToast,
  watchChanges,
  write,
  type ApiReply,
} from '.'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
const { showText } = await import('@/platform/notice')
vi.mock('@/platform/pages', () => ({ topPage: {}, livePages: [], openPage: vi.fn() }))
const { openPage, topPage } = await import('@/platform/pages')

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  setToken(null)
})
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

test('a scrambled request has the common fields, and the token only if there is one', async () => {
  const sent = fakeService({ '/config': { code: 0 } })
  await httpRequest('/config', { scramble: true })
  setToken('a token')
  await httpRequest('/config', { body: { _version_: 'mine' } })
  expect(sent[0]!.body).toEqual({
    requestTime: expect.any(Number),
    _version_: 372,
    pf: 'app',
    __os: 'web',
  })
  expect(sent[0]!.headers).not.toHaveProperty('SIGNATURE')
  expect(sent[1]!.body).toEqual({ _version_: 372, pf: 'app', __os: 'web' })
  expect(sent[1]!.headers.SIGNATURE).toBe('a token')
})

test('only the service receives the token', async () => {
  const sent = fakeService({ 'https://cloud.example/list.js': { code: 0 } })
  setToken('a token')
  await httpRequest('https://cloud.example/list.js', { scramble: true })
  expect(sent[0]!.headers).not.toHaveProperty('SIGNATURE')
})

test.each([
  ['null rows', { list: [null, { id: 1, parts: [null] }] }, { list: [{ id: 1, parts: [] }] }],
  ['null in a list of lists', { list: [null, [{ id: 1 }, null]] }, { list: [[], [{ id: 1 }]] }],
  ['a region without cities', { citems: [null, { 1: '北京' }] }, { citems: [[], { 1: '北京' }] }],
  ['null lists', { list: [{ list: null, star: null }] }, { list: [{ list: [], star: undefined }] }],
  [
    'a deleted user in a row',
    { list: [{ user: null }], datas: { user: null } },
    { list: [{ user: { nick: '已注销用户' } }], datas: { user: undefined } },
  ],
  ['null in a list of numbers', { days: [5, null, 7] }, { days: [5, undefined, 7] }],
  [
    'missing texts, numbers and records',
    { city: null, step: null, shop: null },
    { city: undefined, step: null, shop: undefined },
  ],
  [
    'records that do not exist',
    {
      station: [],
      idcard: {},
      touser: { id: '0' },
      shop: { id: 0, name: '小店' },
      list: [{ user: [] }],
    },
    { shop: { id: 0, name: '小店' }, list: [{ user: { nick: '已注销用户' } }] },
  ],
  ['flags', { isdefault: true, gender: false }, { isdefault: 1, gender: 0 }],
  [
    'ids, flags, states and kinds as text',
    { user: { starid: '5', isfocus: '0', role: '-1', shipstatus: '2' }, ioscheck: '0', type: '1' },
    { user: { starid: 5, isfocus: 0, role: -1, shipstatus: 2 }, ioscheck: 0, type: 1 },
  ],
  [
    'amounts and counts as text',
    { price: '30.50', paiedAmount: '-0.5', nsize: '12', webims: '0', stats: '7' },
    { price: 30.5, paiedAmount: -0.5, nsize: 12, webims: 0, stats: 7 },
  ],
  [
    'lists of numbers as text, and numbers by id',
    { ostypes: ['2', '3'], stats: { 12: '7' }, skus: [{ attrs: { 1: ['11'], 2: ['21', '22'] } }] },
    { ostypes: [2, 3], stats: { 12: 7 }, skus: [{ attrs: { 1: [11], 2: [21, 22] } }] },
  ],
  [
    'texts of digits, and ids that are not safe as numbers',
    { phone: '13800000001', title: '520', ssid: '7', eventid: '007', openid: '9007199254740993' },
    { phone: '13800000001', title: '520', ssid: '7', eventid: '007', openid: '9007199254740993' },
  ],
  [
    'prices in HTML and short dates',
    { sprice: '4800', shtaddtime: '12.20', start: '12.20', stime: '1766700000' },
    { sprice: '4800', shtaddtime: '12.20', start: '12.20', stime: 1766700000 },
  ],
  [
    'its own code as text, but no other code',
    { code: '0', couriers: [{ code: '3' }] },
    { couriers: [{ code: '3' }] },
  ],
  [
    'answers of digits',
    { answer: ['1949'], remarks: [{ value: '42', isempty: '1' }] },
    { answer: ['1949'], remarks: [{ value: '42', isempty: 1 }] },
  ],
])('a response is normalised: %s', async (_, sent, read) => {
  fakeService({ '/rows': { code: 0, ...sent } })
  expect(await httpRequest('/rows', { scramble: true })).toEqual({ code: 0, list: [], ...read })
})

test('a late response does not end the new session', async () => {
  const slow = later<ApiReply>()
  fakeService({ '/slow': slow.reply, '/now': { code: '99999' } })
  setToken('the first')
  const late = httpRequest('/slow', { scramble: true })
  setToken('the second')
  slow.answer({ code: 99999, msg: '登录已失效' })
  expect(await late).toMatchObject({ msg: '登录已失效' })
  expect(getToken()).toBe('the second')

  await httpRequest('/now', { scramble: true })
  expect(getToken()).toBe('')
})

test('several reads with an expired token show one message, and differ from lost responses', async () => {
  const ended = { code: 99999, msg: '登录已失效,请重新登录' }
  fakeService({ '/wallet': ended, '/orders': ended })
  setToken('a token')
  const orders = loadQuietly(() => call('/orders'))
  expect(await Promise.all([ask('/wallet'), call('/wallet'), orders])).toEqual([
    null,
    undefined,
    { isSignedOut: true },
  ])
  expect(await ask('/no/such/path', {}, { handlesFailure: true })).toBeUndefined()
  vi.advanceTimersByTime(0)
  expect(showText).toHaveBeenCalledExactlyOnceWith(ended.msg, expect.anything())
})

test('a write with an expired token opens the sign-in page', async () => {
  const on = vi.fn()
  Object.assign(topPage, { value: { on } })
  fakeService({ '/save': { code: 99999, msg: '登录已失效' } })
  setToken('a token')
  expect(await write('/save')).toBe(false)
  vi.advanceTimersByTime(1500)
  expect(openPage).toHaveBeenCalledWith('/pages/signin/login')

  // The pages below wait for their user until the sign-in page closes.
  expect(isInterrupted()).toBe(true)
  const [event, listener] = on.mock.lastCall!
  listener()
  expect([event, isInterrupted()]).toEqual(['unload', false])
  Object.assign(topPage, { value: undefined })
})

test('many failed requests are reported once, and never if the screen reports them', async () => {
  let isBack = false
  fakeService({
    '/gone': () => {
      if (isBack) return { code: 0 }
      throw new TypeError('Failed to fetch')
    },
  })
  await expect(httpRequest('/no/such/path')).rejects.toMatchObject({ code: 404 })
  await ask('/gone', {}, { handlesFailure: true })
  vi.advanceTimersByTime(1000)
  expect(openPage).not.toHaveBeenCalled()

  expect(await Promise.all([ask('/gone'), ask('/no/such/path')])).toEqual([undefined, undefined])
  vi.advanceTimersByTime(1000)
  expect(openPage).toHaveBeenCalledExactlyOnceWith('/pages/request-failed')

  // A failed retry is not reported again. A failure after a success is.
  const timesTold = async () => {
    await ask('/gone')
    vi.advanceTimersByTime(1000)
    return vi.mocked(openPage).mock.calls.length
  }
  expect(await timesTold()).toBe(1)
  isBack = true
  expect(await timesTold()).toBe(1)
  isBack = false
  expect(await timesTold()).toBe(2)

  // While the user reads the failure page, further failures are not reported.
  Object.assign(topPage, { value: { path: 'pages/request-failed' } })
  await ask('/gone/too')
  Object.assign(topPage, { value: undefined })
  vi.advanceTimersByTime(1000)
  expect(openPage).toHaveBeenCalledTimes(2)
})

test('a call returns its response or shows why it failed', async () => {
  const later_ = later<ApiReply>()
  fakeService({
    '/good': { code: 0, list: [1] },
    '/refused': { code: 7, msg: '库存不足' },
    '/silent': { code: 7 },
    '/private': later_.reply,
  })
  expect(await call('/good')).toMatchObject({ list: [1] })
  expect(await call('/refused')).toBeUndefined()
  expect(showText).toHaveBeenLastCalledWith('库存不足', expect.anything())
  await call('/silent', {}, { fail: '保存失败' })
  expect(showText).toHaveBeenLastCalledWith('保存失败', expect.anything())
  await call('/refused', {}, { fail: false })
  expect(showText).toHaveBeenCalledTimes(2)

  setToken('the first')
  const wallet = call('/private')
  setToken('the second')
  later_.answer({ code: 0 })
  expect(await wallet).toBeUndefined()
  expect(showText).toHaveBeenCalledTimes(2)
})

test.each([
  ['shows that nothing was done twice', {}, { isrepeat: 1 }, '刚才那次已经成功，没有重复提交'],
  ['is a normal success if the user wanted one state', { from: 0 }, { isrepeat: 1 }, '提交成功'],
  ['is a normal success if the service ignores keys', {}, {}, '提交成功'],
] as const)('a retry after a lost response %s', async (_, options, mark, said) => {
  let isLost = true
  fakeService({
    '/withdraw': () => {
      if (isLost) throw new TypeError('Failed to fetch')
      return { code: 0, ...mark }
    },
  })
  const withdraw = async () => {
    if (await write('/withdraw', { amount: 50 }, options)) showToast('提交成功')
    vi.advanceTimersByTime(0)
    return vi.mocked(showText).mock.lastCall![0]
  }
  expect(await withdraw()).toBe(BUSY)
  isLost = false
  expect(await withdraw()).toBe(said)
  // The response to the first request of a new write can also have the mark: the network may have sent it twice.
  expect(await withdraw()).toBe('提交成功')
})

test.each([
  ['a successful write', true, () => write('/saved')],
  ['a refused write', true, () => write('/refused')],
  ['a write without a response', true, () => write('/lost')],
  ['an obstacle that the app has found', true, () => showObstacle('余额不足')],
  ['a payment', true, () => emit('onOrderPaid')],
  ['a refused load', false, () => call('/refused')],
] as const)('after %s, loaded data may be outdated: %s', async (_, expected, act) => {
  fakeService({
    '/saved': { code: 0 },
    '/refused': { code: 7 },
    '/lost': () => {
      throw new TypeError('Failed to fetch')
    },
  })
  const isOutdated = watchChanges()
  await act()
  expect([isOutdated(), isOutdated()]).toEqual([expected, false])
})

test('a screen that shows load errors gets them without a toast or failure page', async () => {
  fakeService({ '/private': { code: 7, msg: '您暂无权限' } })
  expect(await loadQuietly(() => call('/private'))).toEqual({ refusal: '您暂无权限' })
  expect(await loadQuietly(() => call('/no/such/path'))).toEqual({})
  const inSteps = async (quietly: Quietly) => {
    await call('/no/such/path')
    return quietly(() => call('/private'))
  }
  expect(await loadQuietly(inSteps)).toEqual({ refusal: '您暂无权限' })
  vi.advanceTimersByTime(1000)
  expect(showText).not.toHaveBeenCalled()
  expect(openPage).not.toHaveBeenCalled()
})

test('a new server list is used and stored without its unsafe entries', async () => {
  const file = new URL('/shadowv2.js', location.origin).href
  const sent = fakeService({
    '/shadowv2.js': ['http://evil.example', 'https://b.example', 'ftp://c.example', 4],
    'https://b.example/config': { code: 0 },
  })
  setStorage('_SAPI_', ['http://evil.example'])
  await shadowSAPI()
  expect(JSON.parse(localStorage.getItem('_SAPI_')!)).toEqual(['https://b.example'])
  await httpRequest('/config', { scramble: true })
  expect(sent.map(({ path }) => path)).toEqual([new URL(file).pathname, 'https://b.example/config'])
})
