import { expect, test } from 'vitest'
import { readReply } from './readReply'
import type { Reply } from './ticketRecord'

const address = 'https://a.example/?b=1&amp;c=2'
const link = `<a href="${address}">网页链接（a.example）</a>`

test.each([
  ['typed text', '<p>满&lt;b&gt;减</p><p>S<M<L</p>', undefined],
  [
    'bold text and an address',
    `<p><b>已补寄</b>，见 ${address}。</p>`,
    `<p><b>已补寄</b>，见 ${link}。</p>`,
  ],
  [
    'an address in quotation marks',
    `<p><b>见</b>&ldquo;${address}&rdquo;</p>`,
    `<p><b>见</b>&ldquo;${link}&rdquo;</p>`,
  ],
  ['a link', `见 <a href="${address}">${address}</a>`, `见 <a href="${address}">${address}</a>`],
  ['a picture', `<img src="https://a.example/1.png">`, `<img src="https://a.example/1.png">`],
])('the HTML of a reply with %s', (_, sent, html) => {
  const reply = { userid: 0, data: sent } as Reply
  expect(readReply(reply).html).toBe(html)
  expect(readReply({ ...reply, userid: 7 }).html).toBeUndefined()
})
