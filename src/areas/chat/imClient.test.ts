import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setToken } from '@/libs/core'
import { onEvent } from '@/platform/events'
import type { SocketEvents } from '@/platform/socket'
import { fakeService, later, type Sent } from '@/testing'
import { showText } from '@/platform/notice'
import { imClient, type ImMessage, type ImPacket } from './imClient'

vi.mock('@/platform/pages', () => ({ replacePage: vi.fn(), openPage: vi.fn() }))
vi.mock('@/platform/notice', () => ({ showText: vi.fn(), hideText: vi.fn() }))

/** The chat server's side of a connection. `lines` has the oldest one first. */
class Line {
  sent: (ImPacket & { msg: string })[] = []
  closed = false
  constructor(readonly events: SocketEvents) {}
  /** Returns kind and body of each packet that was sent since the last call. */
  read = () => this.sent.splice(0).map(({ apcode, msg }) => [apcode, JSON.parse(msg)])
  answer = (packet: object) => this.events.message(JSON.stringify(packet))
  /** Opens the connection and accepts the sign-in. */
  accept() {
    this.events.open()
    this.answer({ apcode: 1, code: 0 })
  }
}
const lines: Line[] = []
vi.mock('@/platform/socket', () => ({
  openSocket(_: string, events: SocketEvents) {
    const line = new Line(events)
    lines.push(line)
    return {
      send: (text: string) => line.sent.push(JSON.parse(text)),
      close: () => (line.closed = true),
    }
  },
}))

let wsinc: Record<string, unknown>
let calls: Sent[]
const status = vi.fn()

/** Signs a user in, and returns the connection that the app then opens. */
async function connect(userid: number): Promise<Line> {
  wsinc = { ...wsinc, userid }
  const before = lines.length
  setToken(`token of ${userid}`)
  await vi.waitFor(() => expect(lines.length).toBe(before + 1))
  return lines.at(-1)!
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] })
  lines.length = 0
  wsinc = { uri: 'ws://chat', vkey: 'key', exp: 0, chnid: 0, user: { userid: 1 } }
  calls = fakeService({
    '/config/websocks': () => ({ code: 0, wsinc }),
    '/skill/webim/setmsgs': { code: 0 },
  })
  imClient.sethooks('status', status)
  imClient.reset(2, 70)
})

afterEach(() => {
  setToken(null)
  clearInterval(imClient.timer)
  imClient.timer = undefined
  imClient.queues.clear()
  localStorage.clear()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

const HELLO = JSON.stringify({ text: '你好', ostype: 1 })
const reports = () => calls.filter(({ path }) => path.endsWith('setmsgs')).map(({ body }) => body)

test('a message written offline is sent after the next sign-in, and reported once', async () => {
  const first = await connect(1)
  first.accept()
  expect(first.read()).toEqual([[1, { userid: 1, vkey: 'key', user: { userid: 1 } }]])
  imClient.drop()
  const message = imClient.websocket!.dochat(1, HELLO, 5)
  expect(first.read()).toEqual([])

  const second = await connect(1)
  second.accept()
  const { seqno } = second.sent[1]!
  const about = { orefid: 70, oreftype: 2 }
  expect(second.read()[1]).toEqual([3, { userid: 5, fromid: 1, ...about, msg: HELLO }])
  expect(message).toMatchObject({ seqno, orefid: 70, oreftype: 2 })

  const acknowledged = vi.fn()
  const forget = onEvent('onChatSent', acknowledged)
  vi.advanceTimersByTime(1500)
  expect(reports()).toEqual([])
  second.answer({ apcode: 3, seqno, code: 0 })
  second.answer({ apcode: 3, seqno, code: 0 })
  vi.advanceTimersByTime(4500)
  await vi.waitFor(() => expect(reports()).toHaveLength(1))
  expect(reports()[0]).toMatchObject({ reftype: 2, refid: 70, qmsgs: [{ seqno, refid: 5 }] })
  expect(acknowledged).toHaveBeenCalledOnce()
  forget()
})

test('late events of a replaced connection do not affect the new one', async () => {
  const older = await connect(1)
  older.accept()
  const newer = await connect(1)
  newer.accept()
  expect([older.closed, newer.closed]).toEqual([true, false])
  status.mockClear()
  older.events.close()
  older.events.error('late')
  expect(status).not.toHaveBeenCalled()
  expect(imClient.websocket!.doenter(7)).not.toBe(false)
  expect(newer.read().at(-1)).toEqual([2, { chlid: 7, userid: 1 }])
})

test('a failed connection attempt is shown like a lost connection', async () => {
  fakeService({
    '/config/websocks': () => {
      throw new Error('offline')
    },
  })
  status.mockClear()
  setToken('token of 3')
  await vi.waitFor(() =>
    expect(status).toHaveBeenCalledWith(expect.objectContaining({ isShow: true })),
  )
})

test('if a silent connection can’t be replaced at once, the app tries again', async () => {
  const silent = await connect(1)
  silent.accept()
  const answers = [() => Promise.reject(new Error('offline')), () => ({ code: 0, wsinc })]
  fakeService({ '/config/websocks': () => answers.shift()!() })
  await imClient.init()
  expect(status).toHaveBeenLastCalledWith(expect.objectContaining({ isShow: true }))
  vi.advanceTimersByTime(18_000)
  await vi.waitFor(() => expect(lines).toHaveLength(2))
})

test('a refused attempt is repeated until the service is no longer busy, and the reason shown once', async () => {
  const answers = fakeService({ '/config/websocks': { code: 1, msg: '服务器忙' } })
  vi.mocked(showText).mockClear()
  setToken('token of 1')
  const attempts = async (count: number) => {
    await vi.waitFor(() => expect(answers).toHaveLength(count))
    await imClient.connecting?.done
  }
  await attempts(1)
  vi.advanceTimersByTime(33_000)
  await attempts(2)
  expect(showText).toHaveBeenCalledTimes(1)
  fakeService({ '/config/websocks': () => ({ code: 0, wsinc }) })
  vi.advanceTimersByTime(33_000)
  await vi.waitFor(() => expect(lines).toHaveLength(1))
})

test('a silent connection stays in use if only the request for a new one is broken', async () => {
  const silent = await connect(1)
  silent.accept()
  const attempts = fakeService({ '/config/websocks': () => new Response('', { status: 502 }) })
  vi.advanceTimersByTime(60_000)
  await imClient.init()
  expect(status).toHaveBeenLastCalledWith(expect.objectContaining({ isShow: true }))
  silent.read()
  imClient.say(1, HELLO, 5)
  expect(silent.sent).toHaveLength(1)
  silent.answer({ apcode: 3, seqno: silent.sent[0]!.seqno, code: 0 })
  expect(status).toHaveBeenLastCalledWith(expect.objectContaining({ isShow: false }))
  vi.advanceTimersByTime(60_000)
  expect(silent.closed).toBe(false)
  expect(attempts.filter(({ path }) => path === '/config/websocks')).toHaveLength(1)
})

test.each([
  ['a closed connection', (line: Line) => line.events.close()],
  ['a dead connection', () => imClient.say(1, HELLO, 5)],
])('%s is replaced even if the phone’s clock has been put back', async (_, lose) => {
  const line = await connect(1)
  line.accept()
  lose(line)
  vi.setSystemTime(Date.now() - 24 * 3600_000)
  vi.advanceTimersByTime(12_000)
  await vi.waitFor(() => expect(lines).toHaveLength(2))
})

test('a message that is too long for the chat server does not hold back others', () => {
  expect(imClient.say(1, JSON.stringify({ text: '长'.repeat(400_000) }), 5)).toBe(false)
  expect(imClient.queues.size).toBe(0)
})

test('a muted user sends nothing until the time is over', async () => {
  wsinc.exp = Math.floor(Date.now() / 1000) + 60
  const line = await connect(1)
  line.accept()
  line.read()
  expect(imClient.websocket!.dochat(1, HELLO, 5)).toBe(false)
  vi.advanceTimersByTime(60_000)
  expect(imClient.websocket!.dochat(1, HELLO, 5)).toBeTruthy()
  expect(line.read()).toHaveLength(1)
})

test('an unacknowledged message is sent again on a new connection, a refused one is not', async () => {
  const dead = await connect(1)
  dead.accept()
  const { seqno } = imClient.websocket!.dochat(1, HELLO, 5) as ImMessage
  const answers = [later().reply, () => ({ code: 0, wsinc })]
  fakeService({ '/config/websocks': () => answers.shift()!() })
  vi.advanceTimersByTime(12_000)
  expect(answers).toHaveLength(2)
  vi.advanceTimersByTime(6000)
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  vi.advanceTimersByTime(18_000)
  await vi.waitFor(() => expect(lines).toHaveLength(2))
  const line = lines[1]!
  line.accept()
  expect(line.sent.at(-1)).toMatchObject({ apcode: 3, seqno })
  line.answer({ apcode: 3, seqno, code: 1, msg: '您已被禁言' })
  expect(imClient.queues.size).toBe(0)
  expect(vi.mocked(showText).mock.lastCall![0]).toBe('您已被禁言')
})

test('a message written before the app has connected is sent afterwards', async () => {
  setToken(null)
  const connecting = connect(1)
  const { seqno } = imClient.say(1, HELLO, 5) as ImMessage
  const line = await connecting
  line.accept()
  expect(line.sent.at(-1)).toMatchObject({ apcode: 3, seqno })
})

test('the next user of the phone neither sends nor reports messages of the previous one, who sends them later', async () => {
  const first = await connect(1)
  first.accept()
  const { seqno } = imClient.websocket!.dochat(1, HELLO, 5) as ImMessage
  first.answer({ apcode: 3, seqno, code: 0 })
  imClient.websocket!.dochat(1, HELLO, 5)
  setToken(null)
  const next = connect(2)
  // The connection of the next user is still being opened.
  vi.advanceTimersByTime(1500)
  const line = await next
  line.accept()
  vi.advanceTimersByTime(1500)
  expect(line.read()).toHaveLength(1)
  expect(reports()).toEqual([])
  setToken(null)
  const again = await connect(1)
  again.accept()
  expect(again.read().map(([kind]) => kind)).toEqual([1, 3])
})

test('unsent messages of all windows are there after a restart', async () => {
  const otherWindow = async () => {
    vi.resetModules()
    return (await import('./imClient')).imClient
  }
  const line = await connect(1)
  line.accept()
  const sent = imClient.say(1, HELLO, 5) as ImMessage
  const unsent = (await otherWindow()).say(1, HELLO, 5) as ImMessage
  line.answer({ apcode: 3, seqno: sent.seqno, code: 0 })
  expect([...(await otherWindow()).queues.values()]).toEqual([unsent])
})

test('a closed connection is replaced at a random moment, or at once for a user with an unsent message', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.9)
  const line = await connect(1)
  line.accept()
  vi.advanceTimersByTime(60_000)
  line.events.close()
  vi.advanceTimersByTime(8000)
  expect(imClient.connecting).toBeNull()
  vi.advanceTimersByTime(3000)
  await vi.waitFor(() => expect(lines).toHaveLength(2))
  lines[1]!.accept()
  vi.advanceTimersByTime(60_000)
  lines[1]!.events.close()
  imClient.say(1, HELLO, 5)
  vi.advanceTimersByTime(1500)
  await vi.waitFor(() => expect(lines).toHaveLength(3))
})
