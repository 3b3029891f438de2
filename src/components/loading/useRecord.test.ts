import { createApp, effectScope, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { call, NO_ACCESS } from '@/libs/core'
import { showText } from '@/platform/notice'
import { Page, PAGE, type Query } from '@/platform/pages'
import { fakeService, later } from '@/testing'
import { useRecord, type PageRecord } from './useRecord'

vi.mock('@/platform/notice', () => ({ showText: vi.fn() }))

interface Goods {
  name: string
  stock: number
}

function onPage<Item extends object>(query: Query, use: () => PageRecord<Item>) {
  const page = new Page(1, 'pages/resource/detail', query, 1, false)
  const app = createApp({}).provide(PAGE, page)
  return { page, ...effectScope().run(() => app.runWithContext(use))! }
}

test('the latest response counts, and the record stays visible during a reload', async () => {
  const answers = [later<Goods>(), later<Goods>(), later<Goods>()]
  const asked: number[] = []
  const { page, record, state, change } = onPage({ id: '7' }, () =>
    useRecord((id) => answers[asked.push(id) - 1]!.reply()),
  )
  expect(state.value).toBe('loading')
  void page.emit('show')
  void page.emit('show')
  answers[1]!.answer({ name: 'bear', stock: 2 })
  await vi.waitFor(() => expect(record.value?.stock).toBe(2))
  answers[0]!.answer({ name: 'bear', stock: 3 })

  void page.emit('show')
  await nextTick()
  expect([state.value, record.value?.stock]).toEqual(['ready', 2])
  change({ stock: 1 })
  answers[2]!.answer({ name: 'bear', stock: 2 })
  await nextTick()
  expect(record.value).toEqual({ name: 'bear', stock: 1 })
  expect(asked).toEqual([7, 7, 7])
})

test('a failure is only shown if there is no record, and loading can be retried', async () => {
  const answers: (Goods | false)[] = [false, { name: 'bear', stock: 2 }, false]
  const find = async () => answers.shift()!
  const { record, state, load } = onPage({ s: 'a7' }, () => useRecord<Goods>(find, { by: 's' }))
  const states = []
  for (const _ of [...answers]) {
    await load()
    states.push(state.value)
  }
  expect(states).toEqual(['failed', 'ready', 'ready'])
  expect(record.value?.name).toBe('bear')
})

test('a refused reload keeps the record and shows the reason, unless the user may no longer see it', async () => {
  const answers = [
    { code: 0, name: 'bear' },
    { code: 1, msg: '服务器忙' },
    { code: NO_ACCESS, msg: '您暂无权限' },
  ]
  fakeService({ '/goods': () => answers.shift()! })
  const { record, refusal, load } = onPage({ id: '7' }, () =>
    useRecord((id) => call<Goods>('/goods', { id })),
  )
  await load()
  await load()
  expect(record.value?.name).toBe('bear')
  expect(showText).toHaveBeenLastCalledWith('服务器忙', expect.anything())
  await load()
  expect([record.value, refusal.value]).toEqual([undefined, '您暂无权限'])
})
