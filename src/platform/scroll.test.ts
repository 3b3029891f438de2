import { expect, test, vi } from 'vitest'
import { whenNear } from './scroll'

test('rows observed as one keep their other callbacks after one is removed', () => {
  let come = () => {}
  const watched = new Set<Element>()
  class Observer {
    constructor(tell: (entries: unknown[]) => void) {
      come = () => tell([...watched].map((target) => ({ target, isIntersecting: true })))
    }
    observe = (element: Element) => watched.add(element)
    unobserve = (element: Element) => watched.delete(element)
  }
  vi.stubGlobal('IntersectionObserver', Observer)

  document.body.innerHTML = '<ul data-together><li></li><li></li></ul>'
  const [first, second] = document.querySelectorAll('li')
  const [picture, answer] = [vi.fn(), vi.fn()]
  const stop = whenNear(first!, picture)
  come()
  whenNear(second!, answer)
  stop()
  come()
  expect([picture, answer].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
})
