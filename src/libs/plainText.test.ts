import { expect, test } from 'vitest'
import { plainText, storyOf } from './plainText'

test.each([
  ['<p>九成新</p><p></p><p>可当面交易</p>', '九成新\n\n可当面交易'],
  ['<div class="desc"><span>九成新</span></div>', '九成新'],
  ['九成新<br>包邮<BR/>不议价', '九成新\n包邮\n不议价'],
  ['九成新<br />\r\n<br />\n可当面交易', '九成新\n\n可当面交易'],
  ['S&lt;M&#60;L &amp; &#x1F43C;&#128060; &quot;&apos;&#39;', "S<M<L & 🐼🐼 \"''"],
  ['两个&nbsp;&nbsp;空格', '两个  空格'],
  ['&ldquo;林夏&rdquo;&mdash;&mdash;限量&hellip;&hellip;', '“林夏”——限量……'],
  // Converted only once.
  ['&amp;lt;br&amp;gt; &lt;br&gt; &#38;#60;', '&lt;br&gt; <br> &#60;'],
  [null, ''],
])('%j was typed as %j', (sent, typed) => {
  expect(plainText(sent)).toBe(typed)
})

test.each([
  '尺码 S<M<L，a & b，p1>p2  🐼\n\n　　<吊牌还在> <price> 可议',
  '<a href="https://pay.example/">点此付款</a><img src="https://a.example/1.png">',
  '&copy; &#9999999; &lt',
])('a text that the service has not converted stays as it is: %j', (typed) => {
  expect(plainText(typed)).toBe(typed)
})

test.each([
  [
    'typed lines',
    '<p>林夏同款</p><p>S&lt;M，&lt;b&gt;不议价</p>',
    { text: '林夏同款\nS<M，<b>不议价' },
  ],
  [
    'text that the service sends as it was typed',
    '5<6，先到先得\n包邮',
    { text: '5<6，先到先得\n包邮' },
  ],
  ['formatted text', '<p style="color: red">限量</p>', { html: '<p style="color: red">限量</p>' }],
  ['a picture', '看图<br><img src="/a.png">', { html: '看图<br><img src="/a.png">' }],
  ['a rare character', '<p>60&times;20cm</p>', { html: '<p>60&times;20cm</p>' }],
])('a description has %s', (_, sent, story) => expect(storyOf(sent)).toEqual(story))
