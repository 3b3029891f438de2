import { expect, test } from 'vitest'
import { pageUrl, parsePageUrl } from '@/platform/pages'
import { allResources, filterOfQuery, queryOfFilter } from './listFilter'

const opened = (query: object) =>
  filterOfQuery(parsePageUrl(pageUrl('/pages/resource/list', { ...query }))!.query)

test.each([
  ['nothing', {}, {}],
  ['a region without cities', { region: 2 }, {}],
  ['types', { type: ['1', '9'] }, { type: ['1', '9'] }],
  ['cities', { region: 2, citys: ['440100'] }, { region: 2, citys: ['440100'] }],
])('the query of a list page keeps the selection: %s', (_, chosen, filter) => {
  const query = queryOfFilter({ ...allResources(), ...chosen })
  expect(opened(query)).toEqual({ ...allResources(), ...filter })
})

test.each([
  [{ s: '50% & 更多?#' }, { query: '50% & 更多?#' }],
  [{ type: 3 }, { type: ['3'] }],
  [{ types: '[1' }, {}],
  [{ citys: '{"length":9}', region: 'x' }, {}],
])('the query %o becomes the filter %o', (query, filter) => {
  expect(opened(query)).toEqual({ ...allResources(), ...filter })
})
