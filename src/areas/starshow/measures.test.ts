import { expect, test } from 'vitest'
import { gradeOf } from './measures'

test.each([
  [1, 0],
  [3, 0],
  [4, 1],
  [7, 2],
  [15, 4],
  [0, 0],
  [16, 0],
  [NaN, 0],
])('level %d belongs to grade %d', (level, grade) => expect(gradeOf(level)).toBe(grade))
