import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { fakeService } from '@/testing'
import { useSignSrv } from './signSrv'

test('a project without check-ins has empty figures', async () => {
  setActivePinia(createPinia())
  const series = { paystats: null, signstats: null }
  fakeService({ '/idols/daysign/stats': { code: 0, stats: { categories: null, series } } })
  expect(await useSignSrv().loadStats({ id: 1 })).toEqual({
    categories: [],
    series: { paystats: [], signstats: [] },
  })
})
