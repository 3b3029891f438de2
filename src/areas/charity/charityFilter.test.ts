import { expect, test } from 'vitest'
import { pageUrl, parsePageUrl } from '@/platform/pages'
import { allProjects, filterOfQuery, queryOfFilter } from './charityFilter'

const opened = (query: object) =>
  filterOfQuery(parsePageUrl(pageUrl('/pages/benefit/list', { ...query }))!.query)

test('the query of a list page has only the selected fields', () => {
  const chosen = { minprice: '10', maxprice: '100', region: [3, 5] }
  const query = queryOfFilter({ ...allProjects(), ...chosen })
  expect(query).toEqual({ minprice: '10', maxprice: '100', region: '[3,5]' })
  expect(opened(query)).toEqual({ ...allProjects(), ...chosen })
})

test.each(['[3,', '{"length":9}', '["x",null]', ''])('the invalid list %o is empty', (region) => {
  expect(opened({ region })).toEqual(allProjects())
})
