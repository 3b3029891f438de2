/*
 * Runs the address checks on literal texts, several of which hold the domain where a plain text
 * search would find it (in the query, before an `@`, inside a longer host), so that only a
 * comparison of the parsed hostname passes.
 */
import { expect, test } from 'vitest'
import { isSafeAddress, isServiceLink, isWebAddress } from './addresses'

// The tests run with `localhost` as the service's domain.
test.each([
  ['http://localhost:8080/#/pages/idols/detail?id=1', true],
  ['https://m.localhost/x', true],
  ['https://localhost.evil.example/', false],
  ['https://evil.example/?localhost', false],
  ['https://notlocalhost/', false],
  ['https://localhost@evil.example/', false],
  ['javascript://localhost/%0aalert(1)', false],
  ['/pages/idols/detail', false],
])('%s is a link to the service: %s', (link, own) => {
  expect(isServiceLink(link)).toBe(own)
})

test('tokens are only sent over https or to this device', () => {
  expect(isSafeAddress('https://api.example')).toBe(true)
  expect(isSafeAddress('http://127.0.0.1:8080')).toBe(true)
  expect(isSafeAddress('http://api.example')).toBe(false)
  // The hostname is compared as a whole, so `localhost` as its first label does not count as this
  // device.
  expect(isSafeAddress('http://localhost.api.example')).toBe(false)
})

test('only http and https addresses are web pages', () => {
  expect(isWebAddress('javascript:alert(1)')).toBe(false)
  expect(isWebAddress('data:text/html,x')).toBe(false)
  expect(isWebAddress('http://example.com')).toBe(true)
})
