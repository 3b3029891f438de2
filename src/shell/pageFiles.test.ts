import { expect, test } from 'vitest'
import { routes } from '@/routes'

test('every route has a page, and every page has a route', () => {
  const pages = Object.keys(import.meta.glob('../pages/**/*.vue'))
  expect(pages.map((file) => file.slice('../'.length, -'.vue'.length)).sort()).toEqual(
    Object.keys(routes).sort(),
  )
})
