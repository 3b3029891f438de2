import { expect, test } from 'vitest'
import { richText } from './richText'

test.each([
  ['<p style="color:red">你好<br><b>粉丝</b></p>', '<p style="color:red">你好<br><b>粉丝</b></p>'],
  ['<img src="/upfile/a.png" onerror="alert(1)">', '<img src="/upfile/a.png" alt="图片">'],
  ['<script>alert(1)</script><iframe src="https://x"></iframe>x', 'x'],
  ['<a href="javascript:alert(1)">x</a>', '<a>x</a>'],
  ['<a href="//evil.example">x</a>', '<a>x</a>'],
  ['<a href="https://zelvo.example/a">x</a>', '<a href="https://zelvo.example/a">x</a>'],
  ['<svg><a xlink:href="javascript:alert(1)"><text>x</text></a></svg>', ''],
  [
    '<img src="//img.example/a.png" width="600">',
    '<img src="https://img.example/a.png" width="600" alt="图片">',
  ],
  [
    '<section><font color="#d42c25">一</font></section>',
    '<section><font color="#d42c25">一</font></section>',
  ],
  [
    '<table><tbody><tr><td colspan="2" align="center">x</td></tr></tbody></table>',
    '<table><tbody><tr><td colspan="2" align="center">x</td></tr></tbody></table>',
  ],
  [
    '<video src="/upfile/a.mp4" autoplay onplay="alert(1)"></video>',
    '<video src="/upfile/a.mp4" controls="" playsinline="" preload="metadata"></video>',
  ],
  [
    '<video src="javascript:alert(1)"></video>',
    '<video controls="" playsinline="" preload="metadata"></video>',
  ],
  ['<form action="/x"><input name="p"></form>', ''],
])('%s', (html, clean) => {
  expect(richText(html)).toBe(clean)
})

test('the path of a picture is replaced by its full address', async () => {
  const html = '<img src="/upfile/a.png"><img>'
  expect(richText(html, (path) => `https://img.example${path}`)).toBe(
    '<img src="https://img.example/upfile/a.png" alt="图片"><img alt="图片" class="after-block">',
  )
})
