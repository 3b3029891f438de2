import { onScopeDispose } from 'vue'

/**
 * Follows the scrolling of whatever box an element lies in: tells how much of the element is above the
 * top of that box, in widths of the element.
 */
export function onScrolledPast(element: () => HTMLElement | null, tell: (past: number) => void) {
  function scrolled({ target }: Event) {
    const inner = element()
    const box = target as HTMLElement
    if (!inner || !box.contains(inner)) return
    const { top, width } = inner.getBoundingClientRect()
    if (width) tell((box.getBoundingClientRect().top - top) / width)
  }
  const options = { capture: true, passive: true }
  addEventListener('scroll', scrolled, options)
  onScopeDispose(() => removeEventListener('scroll', scrolled, options))
}

const awaited = new WeakMap<Element, () => void>()
let observer: IntersectionObserver | undefined

function observe() {
  // One screen ahead, also in boxes that scroll on their own.
  const ahead = { rootMargin: '100%', scrollMargin: '100%' }
  return new IntersectionObserver((entries) => {
    for (const { isIntersecting, target } of entries) if (isIntersecting) awaited.get(target)?.()
  }, ahead)
}

/** Calls once, when an element is in sight or will soon be, unless the returned function is called first. */
export function whenNear(element: Element, come: () => void): () => void {
  observer ??= observe()
  const stop = () => {
    awaited.delete(element)
    observer!.unobserve(element)
  }
  awaited.set(element, () => {
    stop()
    come()
  })
  observer.observe(element)
  return stop
}
