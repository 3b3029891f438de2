import { expect, test } from 'vitest'
import { DAY, HOUR } from '@/libs/core'
import { offersUpdate } from './appUpdate'

const STARTED = 100 * DAY * 1000
const closed = (vercode: string, ago: number) => ({ vercode, time: STARTED - ago * 1000 })

// The version of the app is 372.
test.each([
  ['a newer version', { version: 373, vercode: '3.8' }, {}, true],
  ['a version without a number', { vercode: '3.8' }, {}, true],
  ['the current version', { version: 372, vercode: '3.7.2' }, {}, false],
  ['an old forced version', { version: 371, isupdate: 1 }, {}, false],
  ['one closed an hour ago', { version: 373, vercode: '3.8' }, closed('3.8', HOUR), false],
  ['one closed a day ago', { version: 373, vercode: '3.8' }, closed('3.8', DAY), true],
  ['one closed in this run', { version: 373, vercode: '3.8' }, closed('3.8', -5 * DAY), false],
  ['the version after a closed one', { version: 374, vercode: '3.9' }, closed('3.8', 0), true],
  ['a forced version', { version: 373, vercode: '3.8', isupdate: 1 }, closed('3.8', 0), true],
])('whether to offer %s', (_, item, before, offered) => {
  expect(offersUpdate(item, STARTED, before)).toBe(offered)
})
