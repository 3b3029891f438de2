// @vitest-environment node
import { expect, test } from 'vitest'
import { operator } from './operator'
import { Hono } from 'hono'

/**
 * The access check matches the full path, such as `/operator/phone`, so the prefix is needed here.
 */
const service = new Hono().route('/operator', operator)

// The address check comes before the action lookup and the body, so the sign-in gets 403 although
// it sends no body.
test.each([
  ['127.0.0.1', '/desks', 200],
  ['::ffff:127.0.0.1', '/desks', 200],
  ['192.168.1.5', '/desks', 403],
  ['192.168.1.5', '/sessions/登录', 403],
  ['192.168.1.5', '/phone', 200],
])('%s gets %s with %i', async (remoteAddress, path, status) => {
  // Imitates the Node request that carries the remote address. The tests below leave it out, and
  // such requests count as local.
  const env = { incoming: { socket: { remoteAddress } } }
  const method = path.includes('登录') ? 'POST' : 'GET'
  expect(await service.request(`/operator${path}`, { method }, env)).toHaveProperty(
    'status',
    status,
  )
})

test.each([
  ['the operator page', 'http://localhost', 200],
  ['a script', undefined, 200],
  ['another page', 'https://evil.example', 403],
  ['a page on another port', 'http://localhost:9000', 403],
])('an action requested by %s (%s) gets %i', async (_, origin, status) => {
  const headers = origin ? { Origin: origin } : undefined
  // Moving by 0 hours is accepted but leaves the clock where it is, which the phone test below
  // relies on.
  const body = JSON.stringify({ hours: 0 })
  const path = `/operator/clock/${encodeURIComponent('快进')}`
  const answer = await service.request(path, { method: 'POST', headers, body })
  expect(answer.status).toBe(status)
})

// The word becomes `NaN` and the number exceeds the limit of 1e6, so both fail the same
// comparison.
test.each(['两', '13800000001'])('the clock refuses to move by %s hours', async (hours) => {
  const path = `/operator/clock/${encodeURIComponent('快进')}`
  const answer = await service.request(path, { method: 'POST', body: JSON.stringify({ hours }) })
  expect(answer.status).toBe(409)
})

test('a phone gets the current clock when it connects again', async () => {
  const connect = async () => {
    const { body } = await service.request('/operator/phone/events')
    const line = body!.getReader()
    const hears = async () =>
      /data: (\d+)/.exec(String(Buffer.from((await line.read()).value!)))?.[1]
    return { line, hears }
  }
  const [broken, phone] = [await connect(), await connect()]
  // A new connection is told the current offset at once, before anything moves the clock.
  expect(await phone.hears()).toBe('0')
  await broken.line.cancel()
  const body = JSON.stringify({ hours: 1 })
  await service.request(`/operator/clock/${encodeURIComponent('快进')}`, { method: 'POST', body })
  // One hour is 3600 seconds, sent as 3600 * 1000 ms. The cancelled connection must not keep the
  // other phone from hearing it.
  expect(await phone.hears()).toBe('3600000')
})
