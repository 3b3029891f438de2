/*
 * Passes sample records through `printable`, with the word SECRET as each confidential value, so
 * that one text search finds whatever was left unmasked.
 */
import { expect, test } from 'vitest'
import { printable } from './messages'

test.each<[string, object]>([
  ['a sign-in', { account: 'SECRET', loginpw: 'SECRET' }],
  ['a password change', { smsid: 1, scode: 'SECRET', ologinpw: 'SECRET', loginpw: 'SECRET' }],
  ['an external account', { openid: 'SECRET', access_token: 'SECRET' }],
  ['a one-time code', { code: 'SECRET' }],
  ['a private project', { id: 7, cryptcode: 'SECRET' }],
  ['an ID card', { name: 'SECRET', idno: 'SECRET', front: 'SECRET', ocrText: { sex: 'SECRET' } }],
  ['the user’s own record', { code: 0, user: { id: 7, idcard: { realname: 'SECRET' } } }],
])('%s is logged without its secrets', (_, body) => {
  // `name` is not masked by its own key; it disappears because `idno` beside it makes the whole
  // record count as an identity.
  expect(printable(body)).not.toContain('SECRET')
})

test('all other fields are logged', () => {
  expect(printable({ code: 7, msg: '库存不足' })).toBe('{"code":7,"msg":"库存不足"}')
})
