import { expect, test } from 'vitest'
import { operator } from './operator'
import { Hono } from 'hono'

const service = new Hono().route('/operator', operator)

test.each([
  ['127.0.0.1', '/desks', 200],
  ['::ffff:127.0.0.1', '/desks', 200],
  ['192.168.1.5', '/desks', 403],
  ['192.168.1.5', '/sessions/登录', 403],
  ['192.168.1.5', '/phone', 200],
])('%s gets %s with %i', async (remoteAddress, path, status) => {
  const env = { incoming: { socket: { remoteAddress } } }
  const method = path.includes('登录') ? 'POST' : 'GET'
  expect(await service.request(`/operator${path}`, { method }, env)).toHaveProperty(
    'status',
    status,
  )
})
