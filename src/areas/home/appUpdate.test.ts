import { expect, test } from 'vitest'
import { DAY, HOUR } from '@/libs/core'
import { offersUpdate } from './appUpdate'

const STARTED = 100 * DAY * 1000
const closed = (vercode: string, ago: number) => ({ vercode, time: STARTED - ago * 1000 })

// The version of the app is 372.
test.each([
  ['a newer version', { version: 373, vercode: '3.8' }, {}, true],
  ['one without a number', { vercode: '3.8' }, {}, true],
  ['the version of the app', { version: 372, vercode: '3.7.2' }, {}, false],
  ['an old version that was forced', { version: 371, isupdate: 1 }, {}, false],
  ['one closed an hour ago', { version: 373, vercode: '3.8' }, closed('3.8', HOUR), false],
  ['one closed a day ago', { version: 373, vercode: '3.8' }, closed('3.8', DAY), true],
  ['one closed in this run', { version: 373, vercode: '3.8' }, closed('3.8', -5 * DAY), false],
  ['the one after the closed one', { version: 374, vercode: '3.9' }, closed('3.8', 0), true],
  ['a forced one', { version: 373, vercode: '3.8', isupdate: 1 }, closed('3.8', 0), true],
])('%s', (_, item, before, offered) => {
  expect(offersUpdate(item, STARTED, before)).toBe(offered)
})
