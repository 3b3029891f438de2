import { expect, test } from 'vitest'
import { parseAttachments } from '.'

test.each([
  ['{"ostype":1,"text":"在吗"}', { ostype: 1, text: '在吗' }],
  [{ ostype: 1 }, { ostype: 1 }],
  ['{"ostype', {}],
  ['5', {}],
  ['"在吗"', {}],
  ['null', {}],
  [undefined, {}],
])('the attachments %j are read as %j', (sent, expected) => {
  expect(parseAttachments(sent)).toEqual(expected)
})
