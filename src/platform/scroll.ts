import { onScopeDispose, readonly, ref, watch, type Ref } from 'vue'
import { useTimers } from './clock'

/** Nothing has moved for so long: the scrolling has come to rest. */
const REST = 150

/**
 * Follows the scrolling of the page in front and of the lists on it: tells once when a box begins to move,
 * and once when it rests. What has to measure does it then; to measure while it moves would hold it up.
 */
export function onScrolling(tell: (moves: boolean, box: HTMLElement) => void) {
  const { after } = useTimers()
  let box: HTMLElement | undefined
  let moved = false

  function look() {
    if (moved) {
      moved = false
      after(REST, look)
    } else {
      tell(false, box!)
      box = undefined
    }
  }

  function scrolled({ target }: Event) {
    moved = true
    if (box) return
    box = target as HTMLElement
    tell(true, box)
    after(REST, look)
  }

  const options = { capture: true, passive: true }
  addEventListener('scroll', scrolled, options)
  onScopeDispose(() => removeEventListener('scroll', scrolled, options))
}

/** How much of an element is above the top of the box that it scrolls in, in widths of the element. */
export function scrolledPast(element: HTMLElement, box: HTMLElement): number {
  const { top, width } = element.getBoundingClientRect()
  return width ? (box.getBoundingClientRect().top - top) / width : 0
}

const scrolls = (element: Element) => /auto|scroll/.test(getComputedStyle(element).overflowY)

/** What begins at the top stands this far from the edge, as cards do. */
const APART = 10

/** Goes up to where something begins, if one has scrolled past that. What sticks over it stays over it. */
export function scrollToStart(element: Element) {
  let box = element
  const edges: number[] = []
  for (; box.parentElement && (box === element || !scrolls(box)); box = box.parentElement) {
    for (let over = box.previousElementSibling; over; over = over.previousElementSibling) {
      if (getComputedStyle(over).position === 'sticky') {
        edges.push(over.getBoundingClientRect().bottom)
      }
    }
  }
  const edge = Math.max(box.getBoundingClientRect().top, ...edges)
  const past = edge - element.getBoundingClientRect().top
  if (past > 0) box.scrollBy(0, -past - APART)
}

/** Whether something between an element and the box around it scrolls sideways. */
export function scrollsSideways(element: Element, box: Element): boolean {
  if (element === box) return false
  const isWider = element.scrollWidth > element.clientWidth
  if (isWider && /auto|scroll/.test(getComputedStyle(element).overflowX)) return true
  return !!element.parentElement && scrollsSideways(element.parentElement, box)
}

/** Rows that come near together are watched as one: this marks the element around them. */
const TOGETHER = 'data-together'

const awaited = new Map<Element, Set<() => void>>()
let observer: IntersectionObserver | undefined

function observe() {
  // One screen ahead, also in boxes that scroll on their own.
  const ahead = { rootMargin: '100%', scrollMargin: '100%' }
  return new IntersectionObserver((entries) => {
    for (const { isIntersecting, target } of entries) {
      if (isIntersecting) awaited.get(target)?.forEach((come) => come())
    }
  }, ahead)
}

/** Calls once, when an element is in sight or will soon be, unless the returned function is called first. */
export function whenNear(element: Element, come: () => void): () => void {
  observer ??= observe()
  const place = element.closest(`[${TOGETHER}]`) ?? element
  const waiting = awaited.get(place) ?? new Set()
  const stop = () => {
    // Who is done calls it again as they go.
    if (!waiting.delete(called) || waiting.size) return
    awaited.delete(place)
    observer!.unobserve(place)
  }
  const called = () => {
    stop()
    come()
  }
  awaited.set(place, waiting.add(called))
  if (waiting.size === 1) observer.observe(place)
  return stop
}

/** What is seen for less only passes by; what shows less than this part only touches the edge. */
const [GLANCE, PART] = [300, 0.1]

/** Whether somebody looks at an element just now. */
export function useInView(element: Readonly<Ref<Element | null>>): Readonly<Ref<boolean>> {
  const { after } = useTimers()
  const inSight = ref(false)
  let forget = () => {}

  function look(entries: IntersectionObserverEntry[]) {
    forget()
    if (entries.at(-1)!.intersectionRatio < PART) inSight.value = false
    else forget = after(GLANCE, () => (inSight.value = true))
  }

  const sight = new IntersectionObserver(look, { threshold: PART })
  watch(element, (shown, before) => {
    if (before) sight.unobserve(before)
    if (shown) sight.observe(shown)
  })
  onScopeDispose(() => sight.disconnect())
  return readonly(inSight)
}
