import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService, later } from '@/testing'
import { useUserSrv } from '@/state/userSrv'
import { imClient, type ImMessage } from './imClient'
import { Talk, type ChatEntry } from './talk'

const ME = 1

/** The messages on the service, oldest first. Those from a phone have its sequence number. */
let said: { id: number; seqno?: string; text?: string }[]
const until = (last: number, first = 1) =>
  Array.from({ length: last - first + 1 }, (_, index) => ({ id: first + index }))

const answer = ({ body }: { body: { minid?: unknown; limit?: unknown } }) => {
  const before = said.filter(({ id }) => !body.minid || id < Number(body.minid))
  return { code: 0, list: before.slice(-Number(body.limit)).reverse() }
}

const talkOf = () =>
  new Talk<ChatEntry & { text?: string }>({
    path: '/talk',
    about: {},
    size: 3,
    read: (sent: ChatEntry) => (Number(sent.id) === 13 ? [] : [sent]),
    own: ({ refid, msg }) => (refid === 5 ? { ...msg } : undefined),
    contentOf: ({ id, text = id }) => `${text}`,
  })
const shown = ({ rows }: Talk<ChatEntry>) => rows.value.map(({ id }) => id)
const write = (seqno: string, refid = 5) => {
  const message = { seqno, userid: ME, refid } as ImMessage
  imClient.queues.set(seqno, message)
  return message
}

beforeEach(() => {
  setActivePinia(createPinia())
  useUserSrv().mine = { id: ME } as never
  imClient.queues.clear()
  said = until(9)
})

/** Expects all messages from the first id on. Message 13 can't be parsed. */
function expectWhole(talk: Talk<ChatEntry>, first: number) {
  const readable = said.filter(({ id }) => id >= first && id !== 13)
  expect(shown(talk)).toEqual(readable.map(({ id }) => id))
}

test.each([
  ['nothing', 9, 7],
  ['less than a page', 11, 7],
  ['several pages', 240, 1],
  ['too much to load', 2000, 1498],
])('a user who missed %s sees the chat without a gap', async (_, last, first) => {
  fakeService({ '/talk': answer as never })
  const talk = talkOf()
  await talk.refresh()
  said = until(last)
  // A message that is pushed before the response arrives must not hide the gap before it.
  const asked = talk.refresh()
  talk.receive({ id: last })
  await asked
  expectWhole(talk, first)
  await talk.loadOlder()
  expectWhole(talk, Math.max(first - 3, 1))
})

test('a message is shown last until the service has given it an id, and only once', async () => {
  fakeService({ '/talk': answer as never })
  const talk = talkOf()
  await talk.refresh()
  const [first] = [write('aaaa'), write('bbbb'), write('cccc', 6)]
  talk.receive({ id: 10 })
  expect(talk.rows.value.slice(-3)).toMatchObject([
    { id: 10 },
    { id: 'aaaa', waiting: true },
    { id: 'bbbb', waiting: true },
  ])
  // The response with the ids is still pending.
  void talk.refresh({ isBroken: false })
  talk.settle(first)
  imClient.queues.delete('aaaa')
  talk.receive({ id: 12 })
  expect(shown(talk).slice(-4)).toEqual([10, 'aaaa', 12, 'bbbb'])

  // The acknowledgement of the second message was lost.
  said = [...until(10), { id: 11, seqno: 'aaaa' }, { id: 12 }, { id: 14, seqno: 'bbbb' }]
  await talk.refresh()
  expectWhole(talk, 7)
})

test('the next request loads what a failed one missed, even if messages arrive meanwhile', async () => {
  const late = later()
  const answers = [answer, () => Promise.reject(new Error('offline')), () => late.reply(), answer]
  fakeService({ '/talk': (sent) => answers.shift()!(sent as never) })
  const talk = talkOf()
  await talk.refresh()
  said = until(20)
  await talk.refresh()
  expect(talk.paging.failed).toBe(true)
  talk.receive({ id: 20 })
  const hanging = talk.refresh()
  answers.push(answer)
  await talk.refresh()
  expect(talk.paging.failed).toBe(false)
  expectWhole(talk, 1)
  late.answer({ code: 0, list: until(9, 7).reverse() })
  await hanging
  expectWhole(talk, 1)
})

test('a message with a late id gets its place, even after many newer messages', async () => {
  const answers = [answer, () => Promise.reject(new Error('offline')), answer]
  fakeService({ '/talk': (sent) => answers.shift()!(sent as never) })
  const talk = talkOf()
  await talk.refresh()
  talk.settle(write('aaaa'))
  imClient.queues.clear()
  await talk.refresh({ isBroken: false })
  // The first request for its id failed. The message is older than those that were pushed since.
  said = [...until(9), { id: 10, seqno: 'aaaa' }, ...until(30, 11)]
  said.slice(10).forEach((row) => talk.receive(row))
  answers.push(answer)
  await talk.refresh()
  expectWhole(talk, 1)
})

/**
 * The steps of a talk, and the last two messages after each step. The service doesn't return the phone's sequence
 * numbers.
 */
test.each([
  [
    'acknowledged, then pushed',
    ['settle', 'push'],
    [
      [9, 'aaaa'],
      [9, 10],
    ],
  ],
  [
    'pushed, then acknowledged',
    ['push', 'settle'],
    [
      [9, 10],
      [9, 10],
    ],
  ],
  [
    'acknowledged, then loaded',
    ['settle', 'load'],
    [
      [9, 'aaaa'],
      [9, 10],
    ],
  ],
  [
    'loaded, then acknowledged',
    ['load', 'settle', 'load'],
    [
      [9, 10],
      [9, 10],
      [9, 10],
    ],
  ],
  [
    'pushed without an id, then acknowledged',
    ['pushBare', 'settle'],
    [
      [9, 10],
      [9, 10],
    ],
  ],
])('a message of this phone is shown once: %s', async (_, steps, shownAfter) => {
  fakeService({ '/talk': answer as never })
  const talk = talkOf()
  await talk.refresh()
  const message = { ...write('aaaa'), msg: { text: '到了' } } as unknown as ImMessage
  imClient.queues.set('aaaa', message)
  const own = { id: 10, text: '到了' }
  const play: Record<string, () => unknown> = {
    settle: () => {
      talk.settle(message)
      imClient.queues.clear()
    },
    push: () => talk.receive(own),
    pushBare: () => talk.receive({ text: '到了' }),
    load: () => talk.refresh({ isBroken: false }),
  }
  const seen = []
  for (const step of steps) {
    if (step !== 'settle') said = [...until(9), own]
    await play[step]!()
    await new Promise((resolve) => setTimeout(resolve))
    seen.push(shown(talk).slice(-2))
  }
  expect(seen).toEqual(shownAfter)
})

test('a user who writes the same text twice sees it twice, even if the service does not return the sequence numbers', async () => {
  fakeService({ '/talk': answer as never })
  const talk = talkOf()
  await talk.refresh()
  const own = (seqno: string) => {
    const message = { ...write(seqno), msg: { text: '好' } } as unknown as ImMessage
    imClient.queues.set(seqno, message)
    return message
  }
  const texts = () => talk.rows.value.slice(2).map(({ text, id }) => text ?? id)
  for (const [index, message] of [own('aaaa'), own('bbbb')].entries()) {
    talk.settle(message)
    imClient.queues.delete(message.seqno)
    said = [...said, { id: 10 + index, text: '好' }]
    await talk.refresh({ isBroken: false })
    expect(texts()).toEqual([9, '好', '好'])
  }
})

/** Sends a message that the chat server acknowledges at once. */
function deliver(talk: Talk<ChatEntry>, seqno: string, text: string) {
  talk.settle({ ...write(seqno), msg: { text } } as unknown as ImMessage)
  imClient.queues.delete(seqno)
}

test('a user who writes the same text again while the list is loading sees it twice', async () => {
  const slow = later()
  const answers = [answer, () => slow.reply(), answer]
  fakeService({ '/talk': (sent) => answers.shift()!(sent as never) })
  const talk = talkOf()
  await talk.refresh()
  deliver(talk, 'aaaa', '好')
  const loading = talk.refresh({ isBroken: false })
  deliver(talk, 'bbbb', '好')
  said = [...until(9), { id: 10, text: '好' }]
  slow.answer(answer({ body: { limit: 3 } }))
  await loading
  said.push({ id: 11, text: '好' })
  await talk.refresh({ isBroken: false })
  expect(shown(talk).slice(-3)).toEqual([9, 10, 11])
})

test('messages of this phone stay in order while their ids are loading', async () => {
  const slow = later()
  const answers = [answer, answer, answer, () => slow.reply()]
  fakeService({ '/talk': (sent) => answers.shift()!(sent as never) })
  const talk = talkOf()
  await talk.refresh()
  deliver(talk, 'aaaa', '到了')
  deliver(talk, 'bbbb', '你呢')
  said.push({ id: 10, text: '到了' })
  await talk.refresh({ isBroken: false })
  expect(shown(talk).slice(-2)).toEqual([10, 'bbbb'])
  said.push({ id: 11, text: '你呢' })
  await talk.refresh({ isBroken: false })
  // After a lost connection, the phone may have missed messages before the next one.
  const loading = talk.refresh()
  deliver(talk, 'cccc', '在吗')
  slow.answer(answer({ body: { limit: 3 } }))
  await loading
  deliver(talk, 'dddd', '快来')
  expect(shown(talk).slice(-3)).toEqual([11, 'cccc', 'dddd'])
})

test('a message that is pushed without an id after it was loaded is shown once, and an equal new one follows', async () => {
  const calls = fakeService({ '/talk': answer as never })
  const talk = talkOf()
  const texts = () => talk.rows.value.slice(-2).map(({ text, id }) => text ?? id)
  said = [...until(9), { id: 10, text: '好' }]
  await talk.refresh()
  talk.receive({ text: '好' })
  expect(texts()).toEqual([9, '好'])
  await vi.waitFor(() => expect(calls).toHaveLength(2))
  said.push({ id: 11, text: '好' })
  talk.receive({ text: '好' })
  await vi.waitFor(() => expect(texts()).toEqual(['好', '好']))
})

test('a message that is pushed without an id is shown at once, and gets its place from the list', async () => {
  const slow = later()
  const answers = [answer, () => slow.reply()]
  fakeService({ '/talk': (sent) => answers.shift()!(sent as never) })
  const talk = talkOf()
  await talk.refresh()
  talk.receive({ text: '在吗' })
  expect(talk.rows.value.at(-1)).toMatchObject({ text: '在吗' })
  said = [...until(10), { id: 11, text: '在吗' }]
  slow.answer(answer({ body: { limit: 3 } }))
  await vi.waitFor(() => expect(shown(talk).slice(-3)).toEqual([9, 10, 11]))
})
