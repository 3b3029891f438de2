/*
 * Tests the chat server over real websocket connections to a local HTTP server. A helper opens a
 * socket, gets a one-time key from the service's handler and signs in with it; the tests then
 * exchange packets and compare responses and pushed messages. Some steps call handlers directly,
 * where only their effect on the chat matters. The records are shared by the tests and reset
 * before each one, while the server runs for the whole file.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { handlers, type Call } from '../../core/area'
import {
  db,
  deleteAccount,
  newUser,
  openSession,
  resetRecords,
  type UserRecord,
} from '../../core/db'
import { personasOf } from '../anonymous/personas'
import { takeSeat } from '../station/councilSeats'
import { stationOfUser } from '../station/stations'
import { upgrade } from './chatServer'

const server = createServer().on('upgrade', upgrade)

beforeEach(resetRecords)
// Port 0 lets the system choose a free port, so `connect` can read the address only after this
// hook has finished.
beforeAll(() => once(server.listen(0), 'listening'))
afterAll(() => void server.close())

async function connect() {
  const socket = new WebSocket(`ws://localhost:${(server.address() as AddressInfo).port}/im`)
  await once(socket, 'open')
  return socket
}

// The second frame has 1,048,577 bytes, one more than the server's maximum payload. The codes are
// those of the websocket protocol for invalid data and for a message that is too big.
test.each([
  ['a byte that is not valid UTF-8', Buffer.from([0xff]), 1007],
  ['a frame above the size limit', Buffer.alloc(2 ** 20 + 1, ' '), 1009],
])('%s closes only its own connection', async (_, frame, code) => {
  const [broken, other] = [await connect(), await connect()]
  // Sends the bytes as a text frame, because only text frames are checked for valid UTF-8.
  broken.send(frame, { binary: false })
  expect((await once(broken, 'close'))[0]).toBe(code)

  // This connection hasn't signed in, so the packet is refused, but the response still repeats its
  // number. That is enough to show that the connection works.
  other.send(JSON.stringify({ apcode: 2, seqno: 7, msg: '{}' }))
  expect(JSON.parse(String((await once(other, 'message'))[0]))).toMatchObject({ seqno: 7 })
  other.close()
})

/** Signs a user in on the chat server. `send` returns the response to a packet, `hears` the next packet of a kind. */
async function signIn(me: UserRecord, claims: object = {}) {
  const socket = await connect()
  // Must be called before the packet can arrive, because earlier packets aren't kept. Packets of
  // other kinds are skipped, and after the first match the promise ignores later ones.
  const hears = (kind: number) =>
    new Promise<{ code: number; msg: string }>((heard) =>
      socket.on('message', (data) => {
        const packet = JSON.parse(String(data)) as { apcode: number; code: number; msg: string }
        if (packet.apcode === kind) heard(packet)
      }),
    )
  // The number is derived from the kind, so two packets of one kind carry the same `seqno`. The
  // same text sent twice in a room therefore counts as a repetition. Wait for each response before
  // sending the next packet of that kind, or both calls get the first response.
  const send = (apcode: number, body: object) => {
    socket.send(JSON.stringify({ apcode, seqno: String(apcode), msg: JSON.stringify(body) }))
    return hears(apcode)
  }
  // The handler stores a key for this session's token. The first packet must bring that key
  // together with the id of the same user.
  const call = { me, token: openSession(me), body: {}, origin: 'http://localhost' } as Call
  const { wsinc } = handlers['/config/websocks']!(call) as { wsinc: { vkey: string } }
  await send(1, { userid: me.id, vkey: wsinc.vkey, user: claims })
  return { send, hears, close: () => socket.close() }
}

test('messages of a persona don’t reveal the user, and are refused once the persona no longer exists', async () => {
  const [fan, friend] = db.users as [UserRecord, UserRecord]
  const [speaker, listener] = [await signIn(fan), await signIn(friend)]
  const say = (nick: string) =>
    speaker.send(4, { orefid: 1, oreftype: 4, msg: JSON.stringify({ text: '早', user: { nick } }) })

  // The name is neither the nickname nor a persona of the user, which is also the state after a
  // persona was renamed.
  expect(await say('改过名的人')).toMatchObject({ code: 1 })
  const { nick } = personasOf(fan)[0]!
  // Starts listening before the message is sent, since the server pushes it to others while it
  // still handles the sender's packet.
  const heard = listener.hears(254)
  expect(await say(nick)).toMatchObject({ code: 0 })
  const { msg } = await heard
  expect(msg).toContain(nick)
  // The server stores the real user id inside the content, so it has to be replaced there as well.
  expect(msg).not.toContain(String(fan.id))
  for (const { close } of [speaker, listener]) close()
})

test('a private message that is too long is refused, and the response contains the limit', async () => {
  const [fan, friend] = db.users as [UserRecord, UserRecord]
  const { send, close } = await signIn(fan)
  const say = (length: number) => {
    const msg = JSON.stringify({ ostype: 1, text: '字'.repeat(length) })
    return send(3, { userid: friend.id, msg })
  }
  expect(await say(1000)).toMatchObject({ code: 0 })
  // The text takes 90,000 bytes, far below the frame limit, so the refusal comes from the check of
  // the length and the connection stays open.
  expect(await say(30_000)).toMatchObject({ code: 1, msg: '内容不能超过1000字' })
  close()
})

test('a muted user can’t send new messages, but an earlier one that is sent again is confirmed', async () => {
  const [fan, , head] = db.users as [UserRecord, UserRecord, UserRecord]
  const speaker = await signIn(fan)
  const say = (text: string) => {
    const msg = JSON.stringify({ text, user: { nick: fan.nickname } })
    return speaker.send(4, { orefid: 1, oreftype: 4, msg })
  }
  expect(await say('早')).toMatchObject({ code: 0 })
  // Muting requires the head of a station who sits on its council, and the station must belong to
  // the star in the request.
  takeSeat(stationOfUser(head.id)!.id)
  const body = { starid: 1, userid: fan.id, nday: 1 }
  void handlers['/skill/webim/nospeak']!({ me: head, body } as unknown as Call)
  // Same number, author and content as the first message, so the server confirms it before it
  // looks at the mute. The next text differs and reaches that check.
  expect(await say('早')).toMatchObject({ code: 0 })
  expect(await say('晚')).toMatchObject({ msg: '您已被禁言，无法发送消息' })
  speaker.close()
})

test('a room gets the picture of a new user from their account, not from the phone', async () => {
  const [fan, friend] = db.users as [UserRecord, UserRecord]
  const [comer, listener] = [
    await signIn(fan, { avatar: 'https://x.example/spy.png' }),
    await signIn(friend),
  ]
  await listener.send(2, { chlid: 1 })
  // The listener's own entry also sends a packet of kind 5, but before the response awaited above.
  // Listening earlier would catch that one instead of the newcomer's.
  const heard = listener.hears(5)
  await comer.send(2, { chlid: 1 })
  expect(await heard).toMatchObject({ msg: { user: { userid: fan.id, avatar: fan.avatar } } })
  for (const { close } of [comer, listener]) close()
})

test('only existing messages can be quoted, and messages of deleted accounts disappear', async () => {
  const gone = newUser({ nickname: '路过的云', email: 'cloud@zelvo.example' })
  db.users.push(gone)
  const [author, speaker] = [await signIn(gone), await signIn(db.users[0]!)]
  const say = (words: string, quoted?: string) => {
    // A quote is found by its text and nickname together. Without a quote the field is undefined
    // and JSON.stringify leaves it out.
    const quotes = quoted && { msg: { text: quoted, user: { nick: gone.nickname } } }
    const msg = JSON.stringify({ text: words, user: { nick: db.users[0]!.nickname }, quotes })
    return speaker.send(4, { orefid: 1, oreftype: 4, msg })
  }
  const msg = JSON.stringify({ text: '早', user: { nick: gone.nickname } })
  await author.send(4, { orefid: 1, oreftype: 4, msg })
  expect(await say('你也早', '早')).toMatchObject({ code: 0 })
  expect(await say('真的吗', '我退坑了')).toMatchObject({
    code: 1,
    msg: '引用的消息已不存在，请重新发送',
  })

  deleteAccount(gone)
  // Without a room in the body, the handler returns the messages of all rooms.
  const left = JSON.stringify(handlers['/skill/webim/chmsgs']!({ body: {} } as Call))
  expect(left).toContain('你也早')
  // The reply no longer contains the quote.
  expect(left).not.toContain('路过的云')
  speaker.close()
})
