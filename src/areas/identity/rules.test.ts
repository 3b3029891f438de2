import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cardRefusal, isAlike, isLocked } from './rules'

const NOW = new Date(2026, 4, 20, 12).getTime()
beforeEach(() => vi.useFakeTimers({ now: NOW }))
afterEach(() => vi.useRealTimers())

const passed = { status: 1, isverify: 1 }
const MINE = '990101199903071005'
const UNDER_AGE = '证件识别您未满18周岁,无法通过实名认证.'
const SAME = '证件号与当前已认证的证件号一致，无需重新认证.'

test.each([
  ['another card', '990101199505221022', passed, undefined],
  ['the card of the existing record', MINE, passed, SAME],
  ['the same card after a refusal', MINE, { status: 2, isverify: 1 }, undefined],
  ['the same card during the review', MINE, { status: 0, isverify: 1 }, undefined],
  ['a user who turns 18 today', '990101200805201006', null, undefined],
  ['a user who turns 18 tomorrow', '990101200805211006', null, UNDER_AGE],
  ['a card without a number', '', null, '身份证识别出现未知错误.'],
])('%s: %s', (_, idno, card, refusal) => {
  expect(cardRefusal(idno, card, MINE)).toBe(refusal)
})

test.each([
  [7199, passed, true],
  [7200, passed, false],
  [60, { status: 2, isverify: 1 }, false],
  [60, { status: 0, isverify: 0 }, false],
])('%i seconds after the verification, record %o is locked: %s', (ago, state, fresh) => {
  expect(isLocked({ ...state, stime: NOW / 1000 - ago })).toBe(fresh)
})

test.each([
  ['50', true],
  ['49.99', false],
  ['', false],
  [undefined, false],
])('a face with a similarity of %s is accepted: %s', (similarity, taken) => {
  expect(isAlike(similarity)).toBe(taken)
})
