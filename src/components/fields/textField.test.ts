import { createApp, h, nextTick, ref, type Component } from 'vue'
import { expect, test } from 'vitest'
import { Field } from './textField'

test('a field keeps a stored text that is longer than users may type', async () => {
  const name = ref('Benedict Cumberbatch')
  const row = document.createElement('div')
  const change = (text: string) => (name.value = text)
  const render = () =>
    h(Field as Component, {
      modelValue: name.value,
      maxlength: '16',
      'onUpdate:modelValue': change,
    })
  createApp({ render }).mount(row)
  await nextTick()
  expect(name.value).toBe('Benedict Cumberbatch')

  const type = async (text: string) => {
    const field = row.querySelector('input')!
    field.value = text
    field.dispatchEvent(new Event('input'))
    await nextTick()
    return [name.value, field.value]
  }
  for (const [typed, kept] of [
    ['Benedict Cumberbatch!', 'Benedict Cumberbatch'],
    ['Benedict', 'Benedict'],
    ['Benedict Cumberbatch', 'Benedict Cumberb'],
  ] as const) {
    expect(await type(typed)).toEqual([kept, kept])
  }
})
