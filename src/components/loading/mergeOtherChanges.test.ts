import { expect, test } from 'vitest'
import { mergeOtherChanges } from './mergeOtherChanges'

const opened = { edits: 1, title: '灯箱', desc: '谢谢', goods: [{ price: 20 }] }

test.each<[string, object, object, object, boolean]>([
  ['nobody else has changed the record', { title: '花墙' }, {}, { title: '花墙' }, false],
  [
    'another user has changed another field',
    { title: '花墙', goods: [{ price: '20' }] },
    { edits: 2, goods: [{ price: 35 }] },
    { edits: 2, title: '花墙', goods: [{ price: 35 }] },
    true,
  ],
  [
    'another user has changed the same field and another one',
    { title: '花墙' },
    { edits: 2, title: '海报', desc: '多谢' },
    { title: '花墙' },
    false,
  ],
  [
    'another user has made the same change',
    { title: '花墙' },
    { edits: 2, title: '花墙' },
    { edits: 2, title: '花墙' },
    false,
  ],
])('a refused form when %s', (_, typed, saved, becomes, isNew) => {
  const form = { ...opened, ...typed }
  expect(mergeOtherChanges(form, { ...opened }, { ...opened, ...saved })).toBe(isNew)
  expect(form).toEqual({ ...opened, ...becomes })
})
