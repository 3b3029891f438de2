import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { fakeService, type Sent } from '@/testing'
import { formOf, sentShop } from './shopForm'
import { NO_SHOP, shopOf } from './skillRecord'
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

/** Loads the user's own shop from this response. */
function loadOwn(reply: object) {
  setActivePinia(createPinia())
  fakeService({ '/skill/getServiceDetail': reply })
  return useSkillSrv().loadServiceDetail()
}

test.each([
  ['without a shop', { code: 0 }, NO_SHOP],
  ['with an empty shop', { code: 0, datas: [] }, NO_SHOP],
  ['that there is none', { code: 30001, msg: '您还没有技能店铺' }, NO_SHOP],
  ['of a busy service', { code: 1, msg: '服务器忙' }, undefined],
])('the own shop after a response %s', async (_, reply, status) => {
  expect((await loadOwn(reply))?.status).toBe(status)
  expect(useSkillSrv().myService?.status).toBe(status)
})

test.each([
  ['a list', [1, '12']],
  ['an object', { 0: '1', 2: 12 }],
  ['a text', '1,12'],
])('the categories of a shop may arrive as %s', async (_, ostypes) => {
  expect(await loadOwn({ code: 0, datas: { id: 1, ostypes } })).toMatchObject({ ostypes: [1, 12] })
})

test('the form of a shop returns its description as it arrived', async () => {
  const desc = '<p>接<b>急单</b></p><p>周末也在</p>'
  const shop = shopOf(await loadOwn({ code: 0, datas: { id: 1, desc, services: null } }))
  expect(sentShop(formOf(shop), shop)).toMatchObject({ id: 1, desc })
})
