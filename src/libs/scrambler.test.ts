import { expect, test } from 'vitest'
import { zlibSync } from 'fflate'
import { decrypt, encrypt } from './scrambler'

const key = new TextEncoder().encode(import.meta.env.VITE_SCRAMBLER_KEY)
const payload = (scrambled: string) => Buffer.from(scrambled.split('$')[1]!, 'base64')

test.each(['{"code":0}', '中', '😀'.repeat(20_000), ''])('decoding restores the text', (text) => {
  expect(decrypt(encrypt(text))).toBe(text)
})

test('the length counts bytes', () => {
  expect(encrypt('中')).toMatch(/^3\$/)
  expect(encrypt('abc')).toMatch(/^3\$/)
})

test('the key masks every second byte with its next character', () => {
  const text = JSON.stringify(Array.from({ length: 60 }, (_, i) => i * 7919))
  const plain = zlibSync(new TextEncoder().encode(text))
  const masked = payload(encrypt(text))
  expect(masked[0]! ^ plain[0]!).toBe(key[0])
  expect(masked[1]).toBe(plain[1])
  expect(masked[2]! ^ plain[2]!).toBe(key[1])
  expect(masked[38]! ^ plain[38]!).toBe(key[0])
})

test('a truncated body, or one with another key, is refused', () => {
  expect(() => decrypt('5$AAAAAAAA')).toThrow(/^zlib uncompress error:.*!$/)
  expect(() => decrypt('<html>')).toThrow('zlib uncompress error')
  expect(() => decrypt(encrypt('short').replace('5$', '50$'))).toThrow('not whole')
})
