import { expect, test } from 'vitest'
import { routes } from './routes'

const files = import.meta.glob<string>(['./**/*.{ts,vue}', '../service/**/*.ts', '!**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

test('every page path in the app and in the data of the service belongs to an existing page', () => {
  const named = Object.values(files).flatMap((code) =>
    [...code.matchAll(/['"`]\/(pages\/[\w/-]*\w)(?=['"`?])/g)].map(([, path]) => path!),
  )
  expect(named.length).toBeGreaterThan(200)
  expect(named.filter((path) => !Object.hasOwn(routes, path))).toEqual([])
})
