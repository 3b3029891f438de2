/*
 * Checks where `openWebpage` sends a link, by replacing the page, notice and browser modules with
 * mocks and reading the calls they got. Calls are cleared before each test, since the assertions
 * look at the first call and at call counts.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openWebpage, setToken } from '.'

// Vitest moves these mocks above the imports, so the helpers loaded from `.` already get them.
vi.mock('@/platform/pages', () => ({ openPage: vi.fn(), replacePage: vi.fn() }))
vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))
vi.mock('@/platform/browser', () => ({ openBrowser: vi.fn() }))
const { openPage } = await import('@/platform/pages')
const { openBrowser } = await import('@/platform/browser')

beforeEach(() => {
  vi.clearAllMocks()
  // The expected web view address is built from link and title alone, so a token added to it would
  // fail the comparison.
  setToken('a+token')
})

const opened = () => vi.mocked(openPage).mock.calls[0]?.[0]
const webview = (link: string, title: string) =>
  `/pages/webview/webview?link=${encodeURIComponent(link)}&title=${encodeURIComponent(title)}`
const OWN = 'http://localhost:3000'

test.each([
  ['/pages/idols/detail?id=1', 1, '/pages/idols/detail?id=1'],
  ['/pages/idols/detail?id=1&_mver=372', 1, '/pages/idols/detail?id=1&_mver=372'],
  ['/pages/idols/detail?id=1&_mver=373', 1, undefined],
  ['/pages/idols/detail?_jweb', 1, '/pages/idols/detail?_jweb'],
  [`${OWN}/#/pages/idols/detail?id=1`, 1, '/pages/idols/detail?id=1'],
  [`${OWN}/#/pages/idols/detail`, 0, webview(`${OWN}/#/pages/idols/detail`, '活动')],
  [
    'https://other.example/#/pages/mine/wallet',
    1,
    webview('https://other.example/#/pages/mine/wallet', '活动'),
  ],
  ['javascript:alert(1)', 1, undefined],
  ['http', 1, undefined],
])('%s (follow %i) opens %s', (link, follow, page) => {
  // The rows with `_mver` fix the app's version code at 372: 372 still opens and 373 does not. A
  // new version code needs new numbers there.
  openWebpage(link, '活动', follow)
  expect(opened()).toBe(page)
  expect(openBrowser).not.toHaveBeenCalled()
})

test('a link with _jweb opens in the browser', () => {
  openWebpage('https://other.example/?_jweb')
  expect(openBrowser).toHaveBeenLastCalledWith('https://other.example/?_jweb')
  openWebpage('javascript:alert("_jweb")')
  // Still one call, the one from the first link: the scheme is checked before `_jweb` is looked
  // for.
  expect(openBrowser).toHaveBeenCalledOnce()
  expect(openPage).not.toHaveBeenCalled()
})
