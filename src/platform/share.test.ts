import { expect, test, vi } from 'vitest'

// As in production.
vi.stubEnv('VITE_SIMULATOR', '')
const { shareWithSystem } = await import('./share')
const { sheet } = await import('./simulator')

const failing = (name: string) => () => Promise.reject(new DOMException('', name))

test.each([
  ['there is none', undefined, false],
  ['the browser refuses it', failing('NotAllowedError'), false],
  ['the user closes it', failing('AbortError'), true],
  ['the first of two taps has opened it', failing('InvalidStateError'), true],
  ['the user shares the link', async () => {}, true],
])('the share sheet without the simulator: %s', async (_, share, isOffered) => {
  vi.stubGlobal('navigator', share ? { share } : {})
  expect(await shareWithSystem('Zelvo', 'https://zelvo.example')).toBe(isOffered)
  expect(sheet.value).toBeUndefined()
})
