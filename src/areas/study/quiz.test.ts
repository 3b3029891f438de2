import { expect, test } from 'vitest'
import {
  CHOICE,
  emptyAnswer,
  FILL_IN,
  fillFrom,
  hintOf,
  isRight,
  segmentsOf,
  type Question,
} from './quiz'

const more = { id: 1, remark: '', stats: 0 }
const fillIn: Question = {
  ...more,
  type: FILL_IN,
  subject: ['成立于', '[*4*]', '年，在', '[*02*]', '。'],
  answer: ['1949', '北京'],
}
const choice: Question = {
  ...more,
  type: CHOICE,
  subject: '哪些是对的？',
  options: ['A.诚信', 'B.虚荣', 'C.友善'],
  answer: [2, 0],
}

test('a subject is split into text and blanks; invalid blanks stay text', () => {
  expect(segmentsOf(['在[*2*]', '[**]', '[*02*]'])).toEqual([
    { words: '在[*2*]' },
    { words: '[**]' },
    { blank: 0, boxes: 2 },
  ])
  expect(emptyAnswer(fillIn).blanks.map((boxes) => boxes.length)).toEqual([4, 2])
})

test.each([
  [0, '1949', ['1', '9', '4', '9']],
  [1, ' 94 ', ['', '9', '4', '']],
  [2, '4950', ['', '', '4', '9']],
  [0, '', ['', '', '', '']],
])('typing into box %i: "%s" results in %j', (from, typed, boxes) => {
  expect(fillFrom(['', '', '', ''], from, typed)).toEqual(boxes)
})

test.each<[string, Question, string[][], number[], boolean]>([
  [
    'both blanks filled correctly',
    fillIn,
    [
      ['1', '9', '4', '9'],
      ['北', '京'],
    ],
    [],
    true,
  ],
  [
    'an incomplete blank',
    fillIn,
    [
      ['1', '9', '4', '9'],
      ['北', ''],
    ],
    [],
    false,
  ],
  ['the correct options in another order', choice, [], [0, 2], true],
  ['a missing option', choice, [], [0], false],
  ['an extra option', choice, [], [0, 1, 2], false],
])('%s', (_, question, blanks, chosen, right) => {
  expect(isRight(question, { blanks, chosen })).toBe(right)
})

test('a hint highlights text, but nothing inside tags', () => {
  const remark = '<p title="诚信">待人以诚信，与人友善。</p>'
  expect(hintOf({ ...choice, remark })).toMatch(
    /^<p title="诚信">待人以 <span[^>]*>诚信<\/span> ，与人 <span[^>]*>友善<\/span> 。<\/p>$/,
  )
  const hint = hintOf({ ...fillIn, remark: '1949年，新中国成立于北京' })
  expect(hint).toContain('<span style="color:#26262b">成立于</span>')
})
