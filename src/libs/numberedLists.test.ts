import { expect, test } from 'vitest'
import { choicesOf, withLists } from './numberedLists'

test.each([
  [
    ['全部', '周边'],
    ['全部', '周边'],
  ],
  [{ 0: '全部', 2: '服饰' }, ['全部', '', '服饰']],
  [{ 1: '摄影' }, ['', '摄影']],
  [undefined, undefined],
])('names indexed by id: %j', (sent, names) => {
  const record = withLists({ names: sent as string[] | undefined, size: 3 }, 'names')
  expect(record).toEqual({ names, size: 3 })
})

test('an id without a name is not an option', () => {
  expect(choicesOf(['全部', '', '服饰'])).toEqual([
    { id: 0, name: '全部' },
    { id: 2, name: '服饰' },
  ])
})
