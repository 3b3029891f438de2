import { beforeEach, expect, test, vi } from 'vitest'
import type { PageNavigation } from './pages'
import { pageValues, setPageValue } from './storage'

type Pages = typeof import('./pages')
let pages: Pages
const listening = vi.spyOn(globalThis, 'addEventListener')

/** Starts or restarts the app. Only the browser's history survives a restart. */
async function start() {
  for (const [event, listener] of listening.mock.calls) removeEventListener(event, listener)
  listening.mockClear()
  vi.resetModules()
  pages = await import('./pages')
  pages.startPages()
}

/** Returns the address of the page in front, after the browser's history has reached it. */
async function front() {
  await vi.waitFor(() => {
    expect(location.hash).toBe(`#${pages.topPage.value!.url}`)
    expect(history.state).toHaveLength(pages.topPage.value!.depth + 1)
  })
  return pages.topPage.value!.url
}

const HOME = '/pages/index/index'

beforeEach(async () => {
  history.replaceState(null, '', `#${HOME}`)
  await start()
})

test('going back still works after a reload', async () => {
  pages.openPage('/pages/idols/list')
  pages.openPage('/pages/idols/detail', { id: 7 })
  await front()
  await start()
  expect(await front()).toBe('/pages/idols/detail?id=7')
  pages.goBack()
  pages.openPage('/pages/idols/join')
  expect(await front()).toBe('/pages/idols/join')
  history.back()
  await vi.waitFor(() => expect(pages.topPage.value!.path).toBe('pages/idols/list'))
  pages.goBack()
  expect(await front()).toBe(HOME)
  expect(pages.goBack()).toBe(false)
})

test('the values of a page survive a reload, and end with the page', async () => {
  pages.openPage('/pages/idols/list')
  pages.openPage('/pages/idols/detail', { id: 7 })
  setPageValue(1, 'chat', 'first')
  setPageValue(2, 'chat', 'second')
  await front()
  await start()
  expect([1, 2].map(pageValues)).toEqual([{ chat: 'first' }, { chat: 'second' }])

  // The page below closes without having been shown since the reload.
  pages.switchTab(HOME)
  pages.openPage('/pages/idols/list')
  expect(pageValues(1)).toEqual({})

  // A link that is opened in the same window starts the app anew.
  setPageValue(0, 'chat', 'third')
  await front()
  history.replaceState(null, '', `#${HOME}`)
  await start()
  expect(pageValues(0)).toEqual({})
})

test('a link to a tab switches to it, and an unknown address is ignored', async () => {
  pages.openPage('/pages/idols/list')
  await front()
  location.hash = '#/no/such/page'
  await vi.waitFor(() => expect(location.hash).toBe('#/pages/idols/list'))
  location.hash = '#/pages/mall/index'
  await vi.waitFor(() => expect(pages.topPage.value!.path).toBe('pages/mall/index'))
  await front()
  expect(history.state).toHaveLength(1)
})

test.each([
  ['/pages/market/detail?idstr=k7%2Bx。快来看', '/pages/market/detail?idstr=k7%2Bx'],
  ['/pages/market/detail?idstr=k7 快来看', '/pages/market/detail?idstr=k7'],
  ['/pages/star/detail?id=7&starid=1)', '/pages/star/detail?id=7&starid=1'],
  ['/pages/idols/paycertify?s=7;35;0;！', '/pages/idols/paycertify?s=7%3B35%3B0%3B'],
  ['/pages/resource/list，', '/pages/resource/list'],
  ['%2Fpages%2Fmarket%2Fdetail%3Fidstr%3Dk7%252Bx。', '/pages/market/detail?idstr=k7%2Bx'],
  ['/pages/market/list?s=EXO！', `/pages/market/list?s=EXO${encodeURIComponent('！')}`],
  ['%E0%A4%A%2F', '/pages/start'],
])('the link %s, as another app passes it on, opens %s', async (link, page) => {
  history.replaceState(null, '', `#${link}`)
  await start()
  expect(await front()).toBe(page)
})

test.each<[string, (page: PageNavigation) => unknown, string]>([
  ['closes', (page) => page.leave(0), '/pages/idols/list'],
  ['is replaced', (page) => page.replace('/pages/mine/order'), '/pages/mine/order'],
])('a page that ends under another one %s when the user returns', async (_, end, next) => {
  pages.openPage('/pages/idols/list')
  pages.openPage('/pages/star/anony/add')
  const form = pages.currentPageNavigation()
  pages.openPage('/pages/idols/join')
  end(form)
  expect(await front()).toBe('/pages/idols/join')
  history.back()
  await vi.waitFor(() => expect(pages.topPage.value!.url).toBe(next))
  expect(await front()).toBe(next)
})

test('an error in one listener of a page does not stop the others', async () => {
  const page = pages.topPage.value!
  const heard = vi.fn()
  page.on('show', () => {
    throw new Error('broken')
  })
  page.on('show', heard)
  await expect(page.emit('show')).rejects.toThrow('broken')
  expect(heard).toHaveBeenCalledOnce()
})
