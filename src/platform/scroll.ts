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
