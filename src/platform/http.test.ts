// @vitest-environment node
import { createServer, type RequestListener, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterEach, expect, test, vi } from 'vitest'
import { now } from './clock'
import { request } from './http'

const servers: Server[] = []
afterEach(() => {
  vi.useRealTimers()
  servers.forEach((server) => server.close())
})

async function serve(answer: RequestListener) {
  const server = createServer(answer)
  servers.push(server)
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready))
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
}

test('a redirect does not send headers to another host', async () => {
  const heard: unknown[] = []
  const other = await serve(({ headers }, response) => {
    heard.push(headers.signature)
    response.end('here')
  })
  const url = await serve((_, response) => response.writeHead(307, { Location: other }).end())
  const headers = { SIGNATURE: 'a token' }
  await expect(request({ url, method: 'POST', headers, body: '{}' })).rejects.toThrow()
  expect(heard).toEqual([])
  expect(await request({ url })).toMatchObject({ text: 'here' })
})

test('only the service sets the clock, and not files that may be old copies', async () => {
  // The clock must not advance between its two readings.
  vi.useFakeTimers({ toFake: ['Date'] })
  const DAY = 24 * 3600_000
  const daysBehind = () => Math.round((now() - Date.now()) / DAY)
  const url = await serve((_, response) =>
    response.setHeader('Date', new Date(Date.now() + DAY).toUTCString()).end(),
  )
  await request({ url })
  expect(daysBehind()).toBe(0)
  await request({ url, method: 'POST' })
  expect(daysBehind()).toBe(1)
})
