import { expect, test } from 'vitest'
import {
  answer,
  goBack,
  goOn,
  OVER,
  QUESTION,
  START,
  type Step,
  type InterviewProgress,
} from './script'

const step = (id: number, more: Partial<Step> = {}): Step => ({
  id,
  ostype: 2,
  subject: `第${id}句`,
  options: [],
  comments: 0,
  ...more,
})
const script = [
  step(11),
  step(12, { nextid: 14 }),
  step(13),
  step(14, {
    ostype: QUESTION,
    options: [
      { text: '一', srcid: 15 },
      { text: '二', srcid: 16 },
      { text: '三', srcid: 17 },
      { text: '坏', srcid: 11 },
      { text: '空' },
    ],
  }),
  step(15),
  step(16),
  step(17, { isend: 1 }),
]

/** Taps the given number of times. */
function tap(times: number, from: InterviewProgress = START): InterviewProgress {
  let walk = from
  for (let count = 0; count < times; count++) walk = goOn(script, walk) as InterviewProgress
  return walk
}
const ids = ({ steps }: InterviewProgress) => steps.map(({ index }) => script[index]!.id)

test('steps follow in order, and jumps skip some', () => {
  expect(ids(tap(3))).toEqual([11, 12, 14])
  expect(goOn(script, tap(3))).toBe('请选择答案')
})

test.each([
  [0, [11, 12, 14, 15]],
  [2, [11, 12, 14, 17]],
  [3, '配置有误，请联系管理员'],
  [4, '配置有误，请联系管理员'],
])('answer %i leads to %j', (option, outcome) => {
  const next = goOn(script, answer(tap(3), 2, option))
  expect(typeof next === 'string' ? next : ids(next)).toEqual(outcome)
})

test('after a changed answer, the next step replaces the later ones', () => {
  const far = tap(2, answer(tap(3), 2, 0))
  expect(ids(far)).toEqual([11, 12, 14, 15, 16])
  const changed = answer(far, 2, 2)
  expect(ids(changed)).toHaveLength(5)
  expect(ids(tap(1, changed))).toEqual([11, 12, 14, 17])
  expect(goOn(script, tap(1, changed))).toBe(OVER)
})

test('after going back, the interview continues from that step', () => {
  const far = tap(2, answer(tap(3), 2, 0))
  expect(ids(tap(1, goBack(far, 0)))).toEqual([11, 12])
})

test('branches meet again at a step that an answer has skipped', () => {
  const options = [{ text: '一', srcid: 5 }]
  const meeting = [
    step(1, { ostype: QUESTION, options }),
    step(2),
    step(3, { nextid: 5 }),
    step(4),
    step(5, { nextid: 3 }),
    step(6),
  ]
  let walk = answer(goOn(meeting, START) as InterviewProgress, 0, 0)
  for (let taps = 0; taps < 4; taps++) walk = goOn(meeting, walk) as InterviewProgress
  // The last two steps refer to each other. The interview still ends.
  expect(walk.steps.map(({ index }) => meeting[index]!.id)).toEqual([1, 5, 3, 5, 6])
})

test('a script without an end mark stops at its last step', () => {
  const open = [step(1), step(2)]
  const last = goOn(open, goOn(open, START) as InterviewProgress) as InterviewProgress
  expect(goOn(open, last)).toBe(last)
})
