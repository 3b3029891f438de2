import { expect, test } from 'vitest'
import { encrypt } from '@/libs/scrambler'
import { contract } from '../contract'
import { handlers } from './area'
import { db, openSession } from './db'
import { service } from './server'

const send = async (path: string, body: string) => {
  const headers = { SIGNATURE: openSession(db.users[0]!) }
  const response = await service.request(path, { method: 'POST', headers, body })
  return [response.status, await response.text()] as const
}

test.each([
  ['/config', 'no body of ours', 400, 'not whole'],
  ['/config', encrypt('{"cut":'), 400, 'JSON'],
  ['/config', encrypt('[]'), 400, 'not a record'],
  ['/config', encrypt('{}').replace('2$', '99999999$'), 400, 'too long'],
  ['/config', 'x'.repeat(2 ** 20 + 1), 413, '内容太大'],
  ['/resource/config', '{', 400, 'JSON'],
  ['/upfile/stream', '{', 400, 'JSON'],
])('%s responds to an unreadable body with the cause', async (path, body, status, cause) => {
  expect(await send(path, body)).toEqual([status, expect.stringContaining(cause)])
})

test.each([
  ['/shadowv2.js', 'http://localhost:9000', 'http://localhost:9000'],
  ['/shadowv2.js', 'https://evil.example', null],
  ['/shadowv2.js', 'null', null],
  ['/operator/phone', 'http://localhost:9000', null],
])('%s allows pages of %s to read it: %s', async (path, origin, allowed) => {
  const { headers } = await service.request(path, { headers: { Origin: origin } })
  expect(headers.get('Access-Control-Allow-Origin')).toBe(allowed)
})

test('each path and desk belongs to only one area', () => {
  const sources = import.meta.glob<string>(['../{areas,core}/**/*.ts', '!../**/*.test.ts'], {
    query: '?raw',
    import: 'default',
    eager: true,
  })
  // Handlers of corrected forms are registered under the same paths.
  const names = Object.values(sources).flatMap(
    (text) =>
      text
        .replace(/^onCorrectedForm\(\{$.*?^\}\)$/gms, '')
        .match(/^ {2}'\/[^']+'(?=:)|(?<=addDesk\()'\w+'/gm) ?? [],
  )
  expect(names.length).toBeGreaterThan(100)
  expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([])
})

test('each path of the contract has a handler', () => {
  // Uploads are multipart requests and have routes of their own.
  const paths = Object.keys(contract).filter((path) => !path.includes('upfile'))
  expect(paths.filter((path) => !handlers[path])).toEqual([])
})
