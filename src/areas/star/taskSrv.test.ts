import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { reloadRows } from '@/components/lists/reloadRows'
import { APIPATH } from '@/libs/config'
import { fakeService } from '@/testing'
import { sidesOf } from './caseSides'
import { PROFILE } from './reviewCase'
import { useTaskSrv } from './taskSrv'

test('a suggestion without its current data is shown with the others', async () => {
  const datas = { gender: true, star: '林夏' }
  fakeService({
    [APIPATH.starv2_taskoptasks]: {
      code: 0,
      list: [{ id: 1, reftype: PROFILE, title: '修改', odatas: null, datas }],
    },
  })
  setActivePinia(createPinia())
  const taskSrv = useTaskSrv()
  await taskSrv.loadOpTask({ starids: [1] })
  const { now, wanted } = sidesOf(taskSrv.optasks[0]!, {})!
  expect(now.lines.map(({ text }) => text)).toEqual(['', ''])
  expect(wanted.lines.map(({ text }) => text)).toEqual(['林夏', '男'])
})

test('a reload of the suggestions keeps the number of loaded rows', async () => {
  const all = Array.from({ length: 50 }, (_, index) => ({ id: index + 1 }))
  fakeService({
    [APIPATH.starv2_taskmytasks]: ({ body: { offset, limit } }) => ({
      code: 0,
      list: all.slice(Number(offset), Number(offset) + Number(limit)),
    }),
  })
  setActivePinia(createPinia())
  const taskSrv = useTaskSrv()
  const own = taskSrv.listOf('mytasks', taskSrv.loadMyTask)
  await own.load({ starids: [1] })
  await own.load({ starids: [1], ismore: true })
  expect(own.rows).toHaveLength(32)
  await reloadRows(own, { starids: [1] })
  expect(own.rows).toHaveLength(32)
})
