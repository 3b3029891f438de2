import { expect, test } from 'vitest'
import { routes } from './routes'

const files = import.meta.glob<string>(['./**/*.{ts,vue}', '../service/**/*.ts', '!**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

test('whatever leads to a page, in the app or in what the service sends, names one that is there', () => {
  const named = Object.values(files).flatMap((code) =>
    [...code.matchAll(/['"`]\/(pages\/[\w/-]*\w)(?=['"`?])/g)].map(([, path]) => path!),
  )
  expect(named.length).toBeGreaterThan(200)
  expect(named.filter((path) => !Object.hasOwn(routes, path))).toEqual([])
})
