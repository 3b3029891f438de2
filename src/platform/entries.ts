import { nextTick } from 'vue'

/**
 * Keeps the browser's history in line with the app. There is one entry for each page, and another one while a layer
 * such as a popup covers the current page, so that going back can close it. Each entry stores all places up to it, so
 * that a reload can restore them.
 */

/** Place of a layer, which has no address of its own. */
export const OVER = 'over'

/** Number of places up to the current history entry. */
let current = 1
/** Length of the history after the app's last change. */
let length = 1
/** Number of entries that web pages in frames have created. Going back through them triggers no event. */
let foreign = 0

/* Going back is asynchronous, so changes run one after another. */
let steps: Promise<void> = Promise.resolve()
let arrived: (() => void) | undefined

/** Time limits (ms) for going back. A browser that has dropped its oldest entries doesn't move at all. */
const LONGEST = 3000
const LONGEST_INSIDE = 300

/** Goes back by a number of entries. Returns whether the browser has moved to another place. */
async function travel(back: number): Promise<boolean> {
  const moved = await new Promise<boolean>((resolve) => {
    arrived = () => resolve(true)
    setTimeout(resolve, foreign ? LONGEST_INSIDE : LONGEST, false)
    history.go(Math.max(-back, 1 - history.length))
  })
  arrived = undefined
  return moved
}

/** Changes the history to the wanted places. `wanted` is read after earlier changes have finished. */
export function syncHistory(wanted: () => string[]) {
  async function step() {
    await nextTick()
    const places = wanted()
    foreign += Math.max(0, history.length - length)
    for (let tries = foreign; current > places.length;) {
      if (!(await travel(current - places.length)) && !tries--) break
    }
    const address = `#${places.findLast((place) => place !== OVER)}`
    if (current >= places.length) history.replaceState(places, '', address)
    while (current < places.length) {
      history.pushState(places.slice(0, current + 1), '', address)
      current++
    }
    current = places.length
    length = history.length
  }
  // A browser refuses too many changes in a short time. Later changes must run even if one has failed.
  steps = steps.then(step, step)
}

interface Listener {
  /**
   * The user pressed the browser's back or forward button. Receives the places up to the new entry, and whether it was
   * a step back.
   */
  moved: (places: string[], back: boolean) => void
  /** The user typed an address or followed a link, so the browser has created a new entry. */
  linked: () => void
}

/** Listens to the browser's history. Returns the places up to the entry with which the app starts. */
export function startHistory({ moved, linked }: Listener): string[] | undefined {
  const written = (state: unknown) => (Array.isArray(state) ? (state as string[]) : undefined)
  addEventListener('popstate', ({ state }: PopStateEvent) => {
    const places = written(state)
    const before = current
    current = places?.length ?? current + 1
    if (arrived) arrived()
    else if (places) moved(places, current < before)
    else linked()
  })
  const places = written(history.state)
  current = places?.length ?? 1
  length = history.length
  return places
}
