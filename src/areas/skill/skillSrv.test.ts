import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { fakeService, type Sent } from '@/testing'
import { useSkillSrv } from './skillSrv'

test.each([{}, { total: 0 }])('further pages and reloads with %o keep the total', async (rest) => {
  setActivePinia(createPinia())
  let first: object = { total: 18 }
  const page = (offset: number) => [1, 2, 3].map((row) => ({ idstr: `task-${offset + row}` }))
  fakeService({
    '/skill/getTasks': ({ body }: Sent) => ({
      code: 0,
      list: page(Number(body.offset)),
      ...(body.offset ? rest : first),
    }),
  })
  const skillSrv = useSkillSrv()
  await skillSrv.loadUrgent()
  expect(skillSrv.urgent).toHaveLength(6)
  expect(skillSrv.total).toBe(18)
  first = rest
  await skillSrv.loadUrgent()
  expect(skillSrv.total).toBe(18)
})
