import { expect, test } from 'vitest'
import { unmetConditions } from './launchConditions'

const launcher = {
  phone: '138****0003',
  station: { status: 1 },
  idcard: { status: 1, isverify: 1 },
}

test.each([
  [{}, []],
  [{ station: { status: 0 } }, []],
  [{ station: { status: 2 } }, ['station']],
  [{ station: null, phone: '' }, ['phone', 'station']],
  [{ idcard: { status: 0, isverify: 0 } }, ['identity']],
  [{ idcard: { status: 2, isverify: 1 } }, ['identity']],
  [{ idcard: null }, ['identity']],
])('%o lacks %o', (fields, missing) => {
  expect([...unmetConditions({ ...launcher, ...fields })]).toEqual(missing)
})
