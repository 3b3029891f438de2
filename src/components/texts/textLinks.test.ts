import { expect, test } from 'vitest'
import { textLinks } from './textLinks'

const link = (address: string, host = 'a.example') => ({
  text: `网页链接（${host}）`,
  link: address,
})

test.each([
  ['没有链接', [{ text: '没有链接' }]],
  [
    '看https://a.example/x?y=1,谢谢',
    [{ text: '看' }, link('https://a.example/x?y=1'), { text: ',谢谢' }],
  ],
  [
    'http://a.example/ 和 https://b.example/#c.',
    [
      link('http://a.example/'),
      { text: ' 和 ' },
      link('https://b.example/#c', 'b.example'),
      { text: '.' },
    ],
  ],
  ['https://taobao.com@b.example/', [link('https://taobao.com@b.example/', 'b.example')]],
  ['javascript:alert(1) file:///etc', [{ text: 'javascript:alert(1) file:///etc' }]],
])('only the web addresses in "%s" become links', (text, parts) => {
  expect(textLinks(text)).toEqual(parts)
})
