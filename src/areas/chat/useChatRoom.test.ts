import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { setToken } from '@/libs/core'
import { emit } from '@/platform/events'
import { fakeService, later } from '@/testing'
import { imClient, type ImMessage } from './imClient'
import { useChatRoom } from './useChatRoom'
import { useRefusedText } from './useTalk'

vi.mock('@/platform/pages', async (original) => ({
  ...(await original<object>()),
  onShow: vi.fn(),
  usePage: () => ({ inFront: () => true }),
}))

const isVisible = ref(true)
vi.mock('@/platform/app', () => ({ useVisible: () => isVisible }))

beforeEach(() => {
  setActivePinia(createPinia())
  isVisible.value = true
})

const said = (id: number, orefid = 7) => ({
  id,
  stime: id,
  oreftype: 4,
  orefid,
  msg: JSON.stringify({ text: `${id}`, user: { userid: 5, nick: '木木', avatar: '' } }),
})

test('messages that arrive while a room loads appear once, in order, and only in a visible room', async () => {
  const first = later()
  fakeService({
    '/skill/webim/stats': { code: 0, stats: { size: 1, user: [] } },
    '/skill/webim/chmsgs': first.reply,
  })
  const scope = effectScope()
  const isSeen = ref(true)
  const follow = (star: number) => useChatRoom(() => star, { isSeen: () => isSeen.value }).talk
  const [room, square] = scope.run(() => [follow(7), follow(0)])!
  const texts = ({ value: talk }: typeof room) => talk!.rows.value.map(({ msg }) => msg.text)
  emit('pushcsgs', said(4))
  emit('pushcsgs', said(5, 8))
  emit('pushcsgs', { ...said(6), oreftype: 1 })
  emit('pushcsgs', { ...said(6), msg: 'no record' })
  first.answer({ code: 0, list: [said(4), said(3), { ...said(2), msg: '{"text' }, said(1)] })
  await vi.waitFor(() => expect(texts(room)).toEqual(['1', '3', '4']))
  expect(texts(square)).toEqual(['1', '3', '4', '5'])
  isSeen.value = false
  emit('pushcsgs', said(9))
  expect(texts(room)).not.toContain('9')
  scope.stop()
})

test('malformed messages are skipped, and malformed quotes are left out', async () => {
  const user = { nick: '木木' }
  const quote = { msg: { text: '在吗', user } }
  const sent = [
    null,
    5,
    { user },
    { text: 5, user },
    { text: '无名' },
    { text: '无名', user: null },
    { text: '无名', user: '木木' },
    { text: '一', user, quotes: null },
    { text: '二', user, quotes: { msg: { text: 5, user } } },
    { text: '三', user, quotes: { msg: { text: '在吗', user: null } } },
    { text: '四', user, quotes: quote },
  ]
  const list = sent.map((msg, index) => ({ ...said(index + 1), msg: JSON.stringify(msg) }))
  fakeService({
    '/skill/webim/stats': { code: 0, stats: { size: 1, user: [] } },
    '/skill/webim/chmsgs': { code: 0, list: list.reverse() },
  })
  const scope = effectScope()
  const { talk } = scope.run(() => useChatRoom(() => 7))!
  await vi.waitFor(() => expect(talk.value!.paging.loaded).toBe(true))
  const shown = talk.value!.rows.value.map(({ msg }) => [msg.text, msg.quotes])
  const plain = ['一', '二', '三'].map((text) => [text, undefined])
  expect(shown).toEqual([...plain, ['四', quote]])
  scope.stop()
})

test('a request without a response is repeated', async () => {
  vi.useFakeTimers()
  const answers = [later().reply, () => ({ code: 0, list: [said(1)] })]
  fakeService({
    '/skill/webim/stats': { code: 0, stats: { size: 1, user: [] } },
    '/skill/webim/chmsgs': () => (answers.shift() ?? later().reply)(),
  })
  const scope = effectScope()
  const { talk } = scope.run(() => useChatRoom(() => 7))!
  await vi.advanceTimersByTimeAsync(20_000)
  expect(talk.value!.rows.value).toMatchObject([{ id: 1 }])
  scope.stop()
  vi.useRealTimers()
})

test('a quiet chat looks for missed messages, but more and more rarely, and not while it is hidden', async () => {
  vi.useFakeTimers()
  const calls = fakeService({
    '/skill/webim/stats': { code: 0, stats: { size: 1, user: [] } },
    '/skill/webim/chmsgs': { code: 0, list: [said(1)] },
  })
  const loads = () => calls.splice(0).filter(({ path }) => path.endsWith('chmsgs')).length
  imClient.socks = { send() {}, close() {} }
  const scope = effectScope()
  scope.run(() => useChatRoom(() => 7))
  const after = async (minutes: number) => {
    await vi.advanceTimersByTimeAsync(minutes * 60_000)
    return loads()
  }
  expect(await after(0.4)).toBe(1)
  expect(await after(0.2)).toBe(1)
  expect(await after(2)).toBe(2)
  expect(await after(60)).toBeLessThan(15)
  isVisible.value = false
  expect(await after(60)).toBe(0)
  scope.stop()
  imClient.socks = null
  vi.useRealTimers()
})

test('a user who follows a busy chat gets new messages even if no connection can be opened', async () => {
  vi.useFakeTimers()
  const list = [said(1)]
  fakeService({
    '/skill/webim/stats': { code: 0, stats: { size: 1, user: [] } },
    '/skill/webim/chmsgs': () => ({ code: 0, list }),
    '/config/websocks': () => new Response('', { status: 502 }),
  })
  setToken('token')
  const scope = effectScope()
  const { talk } = scope.run(() => useChatRoom(() => 7))!
  for (let id = 2; id < 20; id++) {
    list.unshift(said(id))
    await vi.advanceTimersByTimeAsync(60_000)
    expect(talk.value!.rows.value.at(-1)).toMatchObject({ id })
  }
  scope.stop()
  setToken(null)
  vi.useRealTimers()
})

test('refused text returns to the field before newer text, after character composition has ended', async () => {
  vi.useFakeTimers()
  const refuse = (text: string, refid = 7) =>
    imClient.refused.add({ refid, msg: { text } } as unknown as ImMessage)
  const text = ref('还')
  const scope = effectScope()
  refuse('一')
  scope.run(() => useRefusedText(({ refid }) => refid === 7, text))
  refuse('二')
  refuse('三', 8)
  dispatchEvent(new Event('compositionstart'))
  vi.advanceTimersByTime(1000)
  expect(text.value).toBe('还')
  text.value = '还有'
  dispatchEvent(new Event('compositionend'))
  await vi.advanceTimersByTimeAsync(1000)
  expect(text.value).toBe('一\n二\n还有')
  scope.stop()
  vi.useRealTimers()
})
