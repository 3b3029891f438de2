import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { fakeService } from '@/testing'
import { useHcenterSrv } from './hcenterSrv'

const datas = { reason: '不想要了', stime: 1, reject: '' }

test.each([
  [JSON.stringify({ datas }), { datas }],
  ['[]', null],
  ['null', null],
  ['{broken', null],
  [[], null],
  [null, null],
])('a ticket with the refund record %j opens', async (refunds, request) => {
  setActivePinia(createPinia())
  fakeService({ '/hcenter/event/detail': { code: 0, event: { id: 1, data: '尺码不对', refunds } } })
  const ticket = await useHcenterSrv().loadDetail({ eventid: 1 })
  expect(ticket).toMatchObject({ data: '尺码不对', refunds: request })
})
