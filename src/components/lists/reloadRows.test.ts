import { expect, test } from 'vitest'
import { MOST_ROWS } from '@/libs/constants'
import { fakeService, type Sent } from '@/testing'
import { reloadRows } from './reloadRows'
import { useRows } from './useRows'

test('a reload keeps the length of a list that needs several responses', async () => {
  const all = Array.from({ length: 250 }, (_, id) => ({ id }))
  fakeService({
    '/list': ({ body }: Sent) => {
      const offset = Number(body.offset)
      const length = Math.min(Number(body.limit), MOST_ROWS)
      return { code: 0, list: all.slice(offset, offset + length) }
    },
  })
  const list = useRows('/list')
  await list.load({ limit: 230 })
  await reloadRows(list, {})
  expect(list.rows).toEqual(all.slice(0, 230))
})
