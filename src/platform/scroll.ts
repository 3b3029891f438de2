import { onScopeDispose, readonly, ref, watch, type Ref } from 'vue'
import { useTimers } from './clock'

/** Time (ms) without movement after which scrolling has ended. */
const REST = 150

/**
 * Reports when the current page or a list on it starts to scroll, and when it stops. Measure elements only at these
 * moments, because measuring during the movement would slow it down.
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

/**
 * Returns how far an element has scrolled past the top of its scroll container, as a multiple of the element's width.
 */
export function scrolledPast(element: HTMLElement, box: HTMLElement): number {
  const { top, width } = element.getBoundingClientRect()
  return width ? (box.getBoundingClientRect().top - top) / width : 0
}

const scrolls = (element: Element) => /auto|scroll/.test(getComputedStyle(element).overflowY)

/** Returns the box in which an element scrolls. */
function scrollBox({ parentElement: around }: Element): Element {
  if (!around) return document.documentElement
  return scrolls(around) ? around : scrollBox(around)
}

/** Returns a function that restores the current scroll positions of everything around an element. */
export function rememberPlace(element: Element): () => void {
  const places: [box: Element, top: number][] = []
  for (let box = element.parentElement; box; box = box.parentElement) {
    places.push([box, box.scrollTop])
  }
  return () => places.forEach(([box, top]) => (box.scrollTop = top))
}

/** Distance (px) between the top edge and an element that was scrolled to. It equals the gap between cards. */
const APART = 10

/**
 * Scrolls up to the start of an element, if the user has scrolled past it. The element then begins below all sticky
 * headers.
 */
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

/** Whether an element, or one between it and `box`, scrolls horizontally. */
export function scrollsSideways(element: Element, box: Element): boolean {
  if (element === box) return false
  const isWider = element.scrollWidth > element.clientWidth
  if (isWider && /auto|scroll/.test(getComputedStyle(element).overflowX)) return true
  return !!element.parentElement && scrollsSideways(element.parentElement, box)
}

/** Whether an element, or one between it and `box`, has been scrolled down. */
export function isScrolledDown(element: Element, box: Element): boolean {
  if (element === box) return false
  if (element.scrollTop > 0) return true
  return !!element.parentElement && isScrolledDown(element.parentElement, box)
}

/** Attribute for an element whose rows come into view together. They are observed as one, by this element. */
const TOGETHER = 'data-together'

const awaited = new Map<Element, Set<() => void>>()
let observer: IntersectionObserver | undefined

function observe() {
  // Loads one screen ahead, even inside nested scroll containers.
  const ahead = { rootMargin: '100%', scrollMargin: '100%' }
  return new IntersectionObserver((entries) => {
    for (const { isIntersecting, target } of entries) {
      if (isIntersecting) awaited.get(target)?.forEach((come) => come())
    }
  }, ahead)
}

/** Calls `come` once, when an element is visible or soon will be, unless the returned function is called first. */
export function whenNear(element: Element, come: () => void): () => void {
  observer ??= observe()
  const place = element.closest(`[${TOGETHER}]`) ?? element
  const waiting = awaited.get(place) ?? new Set()
  const stop = () => {
    // Components also call this when they are unmounted, even after `come` has run.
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

/**
 * An element counts as seen after 300 ms, so that scrolling past it doesn't count. At least a tenth of it has to be
 * visible.
 */
const [GLANCE, PART] = [300, 0.1]

/** Whether the user is looking at an element. */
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

/**
 * Keeps the rows below an element in place when `content` changes its height. This applies to an element that starts
 * above the visible part of the list and ends above its middle. The browser's scroll anchoring would keep a part of the
 * element itself in place, such as one of its replies, and Safari has no scroll anchoring.
 */
export function useSteadyEnd(element: Readonly<Ref<Element | null>>, content: () => unknown) {
  function measure() {
    const box = scrollBox(element.value!)
    const { top, bottom } = element.value!.getBoundingClientRect()
    return { box, top, bottom, start: box.scrollTop + top }
  }
  let before: ReturnType<typeof measure>

  function adjust() {
    const { box, bottom, start } = measure()
    const view = box.getBoundingClientRect()
    const isAbove = before.top < view.top && before.bottom < view.top + view.height / 2
    // Rows of a list that are far above aren't laid out (`content-visibility`), so their growth moves nothing.
    const isLaidOut =
      before.bottom > view.top - view.height || !element.value!.closest(`[${TOGETHER}]`)
    // If the element has moved within the list, other rows have changed, too.
    const hasMoved = Math.abs(start - before.start) >= 1
    if (isAbove && isLaidOut && !hasMoved) box.scrollBy(0, bottom - before.bottom)
  }

  watch(content, () => (before = measure()), { flush: 'sync' })
  watch(content, adjust, { flush: 'post' })
}

/** Returns the innermost element that is the lowest one above `edge`, a vertical position on the screen. */
function lowestAbove(edge: number, element: Element): Element {
  const inner = [...element.children].findLast((part) => {
    const { top, height } = part.getBoundingClientRect()
    return height > 0 && top < edge
  })
  return inner ? lowestAbove(edge, inner) : element
}

/**
 * Keeps what the user reads in place when `rows` change, in a box that scrolls in reverse. At its end, new rows scroll
 * into view. Scroll anchoring would keep the highest element in place, such as a notice above the rows, and Safari has
 * none. Browsers skip it in a layout in which the `min-width` of the content changes.
 */
export function useSteadyChat(box: Readonly<Ref<HTMLElement | null>>, rows: () => unknown) {
  let read: Element | undefined
  let before = 0
  /** Browsers round the scroll position. In a busy chat, the errors would add up. */
  let error = 0

  function measure() {
    read = undefined
    // At the end, `scrollTop` is 0 with a rounding error.
    if (!box.value || box.value.scrollTop > -1) return
    read = lowestAbove(box.value.getBoundingClientRect().bottom, box.value)
    before = read.getBoundingClientRect().top - error
  }

  function adjust() {
    if (!read?.isConnected) return
    const { style } = box.value!.firstElementChild as HTMLElement
    style.minWidth = style.minWidth ? '' : '1px'
    box.value!.scrollBy(0, read.getBoundingClientRect().top - before)
    error = (read.getBoundingClientRect().top - before) % 1
  }

  watch(rows, measure, { flush: 'sync' })
  watch(rows, adjust, { flush: 'post' })
}
