import { expect, test, vi } from 'vitest'
import { installUpdate } from './installUpdate'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))

test.each([
  ['itms-apps://apps.example/app/id1', true],
  ['itms-services://?action=download-manifest&url=https://a.example/1.plist', true],
  ['market://details?id=zelvo', true],
  ['http://download.example/zelvo', true],
  ['http://download.example/zelvo.apk', false],
  ['javascript:alert(1)//', false],
  ['file:///sdcard/zelvo.html', false],
  ['', false],
])('whether the page of a new version opens: %s', async (url, opens) => {
  const open = vi.fn()
  vi.stubGlobal('open', open)
  await installUpdate({ url })
  expect(open).toHaveBeenCalledTimes(opens ? 1 : 0)
})
