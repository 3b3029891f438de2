import { expect, test } from 'vitest'
import type { SearchHits } from '@/state/searchHits'
import { searchKinds } from './searchKinds'

test.each([
  [{ value: 21, amount: 300, unit: '元' }, [21, '/300元']],
  [{ value: 21, amount: 300 }, [21, '/300']],
  [{ value: 21, amount: 0, unit: '元' }, [21, '元']],
])('the progress of a project %o is %o', (hit, expected) => {
  const { price } = searchKinds.idols.tile(hit as SearchHits['idols'], [])
  expect([price?.amount, price?.unit]).toEqual(expected)
})
