import { expect, test } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { followTranslation } from './translation'

followTranslation()

const font = (text: Text) => {
  const element = document.createElement('font')
  element.textContent = text.data.replace('共', 'total ')
  return element
}

/** Ways in which browsers replace a text. */
const ways: Record<string, (text: Text) => void> = {
  'at once': (text) => text.replaceWith(font(text)),
  'the translation first': (text) => {
    text.before(font(text))
    text.remove()
  },
  'the text first': (text) => {
    const { parentNode, nextSibling } = text
    text.remove()
    parentNode!.insertBefore(new Text(font(text).textContent!), nextSibling)
  },
}

test.each(Object.entries(ways))('a translated sum follows the app (%s)', async (_, translate) => {
  const sum = ref<string | null>('共10')
  const place = document.body.appendChild(document.createElement('div'))
  const show = () => [
    h('b', '1'),
    sum.value === '共20' ? h('i', '+') : null,
    sum.value,
    h('b', '2'),
  ]
  createApp(() => h('p', show())).mount(place)
  for (const [next, shown] of [
    ['共20', '1+共202'],
    ['共30', '1共302'],
    ['', '12'],
    ['共40', '1共402'],
    [null, '12'],
  ] as const) {
    const text = place.querySelector('p')!.childNodes[2] as Text
    if (text.data) translate(text)
    expect(place.textContent).toContain(sum.value!.replace('共', 'total '))
    await nextTick()
    sum.value = next
    await nextTick()
    await nextTick()
    expect(place.textContent).toBe(shown)
  }
})
