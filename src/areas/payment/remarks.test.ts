import { expect, test } from 'vitest'
import { remarksFor } from './remarks'

test('answers stay with their questions, even if two questions have the same name', () => {
  const ask = (...names: string[]) => names.map((name) => ({ name, isempty: 0 }))
  const typed = remarksFor(ask('昵称', '昵称', '尺码')).map((field, index) => ({
    ...field,
    value: '甲乙M'[index]!,
  }))
  const now = remarksFor(ask('颜色', '昵称', '昵称'), typed)
  expect(now.map(({ value }) => value)).toEqual(['', '甲', '乙'])
})
