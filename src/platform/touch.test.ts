import { expect, test } from 'vitest'
import { followTouches } from './touch'

test('after a touched element is removed, its ancestors receive the remaining touch events', () => {
  followTouches()
  document.body.innerHTML = '<figure><canvas></canvas></figure>'
  const place = document.querySelector('figure')!
  const touched = document.querySelector('canvas')!
  const fingers = { touches: [1, 2], targetTouches: [1], changedTouches: [2] }
  const touch = (type: string) =>
    touched.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), fingers))

  const heard: Event[] = []
  place.addEventListener('touchmove', (event) => heard.push(event))
  touch('touchstart')
  touched.remove()
  touch('touchmove')
  expect(heard).toEqual([expect.objectContaining(fingers)])
})
