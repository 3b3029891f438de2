import { expect, test } from 'vitest'
import { createApp, h, nextTick, shallowRef } from 'vue'
import ListRows from './ListRows.vue'

test('in a chat, visible rows keep their element when older rows are added or removed', async () => {
  const all = Array.from({ length: 99 }, (_, id) => ({ id }))
  const rows = shallowRef(all.slice(30, 60))
  const draw = ({ row }: { row: { id: number } }) => h('p', row.id)
  const box = document.createElement('div')
  createApp(() => h(ListRows<{ id: number }>, { isChat: true, rows: rows.value, draw })).mount(box)
  const read = () => [...box.querySelectorAll('p')].find(({ textContent }) => textContent === '50')
  const before = read()
  for (const [first, end] of [
    [10, 60],
    [37, 80],
    [20, 99],
  ]) {
    rows.value = all.slice(first, end)
    await nextTick()
    expect(read()).toBe(before)
  }
})
