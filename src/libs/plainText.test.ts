import { expect, test } from 'vitest'
import { plainText } from './plainText'

test.each([
  ['<p>九成新</p><p></p><p>可当面交易</p>', '九成新\n\n可当面交易'],
  ['<div class="desc"><span>九成新</span></div>', '九成新'],
  ['九成新<br>包邮<BR/>不议价', '九成新\n包邮\n不议价'],
  ['九成新<br />\r\n<br />\n可当面交易', '九成新\n\n可当面交易'],
  ['S&lt;M&#60;L &amp; &#x1F43C;&#128060; &quot;&apos;&#39;', "S<M<L & 🐼🐼 \"''"],
  ['两个&nbsp;&nbsp;空格', '两个  空格'],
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
