import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { startChat } from './chatServer'

const server = createServer()

beforeAll(async () => {
  startChat(server)
  await once(server.listen(0), 'listening')
})
afterAll(() => void server.close())

async function connect() {
  const socket = new WebSocket(`ws://localhost:${(server.address() as AddressInfo).port}/im`)
  await once(socket, 'open')
  return socket
}

test.each([
  ['a byte that is no text', Buffer.from([0xff]), 1007],
  ['more than fits', Buffer.alloc(65 * 1024, ' '), 1009],
])('%s ends its own connection only', async (_, frame, code) => {
  const [broken, other] = [await connect(), await connect()]
  broken.send(frame, { binary: false })
  expect((await once(broken, 'close'))[0]).toBe(code)

  other.send(JSON.stringify({ apcode: 2, seqno: 7, msg: '{}' }))
  expect(JSON.parse(String((await once(other, 'message'))[0]))).toMatchObject({ seqno: 7 })
  other.close()
})
