import { expect, test } from 'vitest'
import { splitEmoticons } from './emoticons'

const face = (name: string, position: number) => ({ name, src: `/emoji/emotion/${position}.gif` })

test.each([
  ['', []],
  ['[#微笑;]', [face('微笑', 0)]],
  ['太好听了[#色;][#OK;]!', ['太好听了', face('色', 2), face('OK', 89), '!']],
  ['[#糗大了;', ['[#糗大了;']],
  ['[#没这个;]', ['[#没这个;]']],
  ['[#四个字啊;]', ['[#四个字啊;]']],
  ['[#[#微笑;]', ['[#', face('微笑', 0)]],
  ['<b>[#<b;]</b>', ['<b>', '[#<b;]', '</b>']],
])('%s', (text, pieces) => {
  expect(splitEmoticons(text)).toEqual(pieces)
})
