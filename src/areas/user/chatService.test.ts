import { expect, test, vi } from 'vitest'
import { getStorage } from '@/platform/storage'
import { go2Chat } from './chatService'

const open = vi.fn()
vi.mock('@/platform/pages', async (original) => ({
  ...(await original<typeof import('@/platform/pages')>()),
  currentPageNavigation: () => ({ open }),
}))

const item = { userid: 9, id: 4, idstr: 'x/1', title: '海报', ads: '/a.png', price: 80, amount: 0 }
test.each([
  [1, item, '预付款¥80', '/pages/skill/detail_task?idstr=x%2F1', false],
  [1, { ...item, amount: '12.5' }, '预付款¥12.50', '/pages/skill/detail_task?idstr=x%2F1', false],
  [2, { userid: 9, id: 4, title: '海报', ads: '/a.png' }, '', '', true],
  [3, item, '价格¥0', '/pages/market/detail?idstr=x%2F1', true],
])('a chat of type %i hands over its item', (reftype, about, price, link, isSeller) => {
  go2Chat(reftype, about)
  expect(getStorage('dzChat')).toEqual({
    userid: 9,
    touser: null,
    reftype,
    refid: 4,
    goods: { title: '海报', ads: '/a.png', price, link, reftype },
    isSeller,
  })
  expect(open).toHaveBeenCalledWith('/pages/chat/detail')
})

test('a chat without a subject has no item', () => {
  go2Chat(0, item, { nick: '栗子' })
  expect(getStorage('dzChat')).toEqual({
    userid: 9,
    touser: { nick: '栗子' },
    reftype: 0,
    refid: 4,
    isSeller: true,
  })
})
