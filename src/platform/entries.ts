import { nextTick } from 'vue'

/**
 * The browser's history, as the places that the app wants to have in it: one for each page, and one more
 * while something lies over the page in front, so that going back has something to close. The entry of a
 * place keeps all places up to it, for a reload.
 */

/** What lies over a page has no address of its own. */
export const OVER = 'over'

/** How many places the history has up to the entry that it stands at. */
let current = 1
/** How long the history was when the app wrote its last entry. */
let length = 1
/** Entries that web pages inside a page have made. The browser passes them without telling. */
let foreign = 0

/* Going back takes a moment, so changes wait for one another. */
let steps: Promise<void> = Promise.resolve()
let arrived: (() => void) | undefined

/** How long going back may take. A browser that has dropped its oldest entries stays where it is. */
const LONGEST = 3000
const LONGEST_INSIDE = 300

/** Goes back so many entries, and tells whether the browser has come to another place. */
async function travel(back: number): Promise<boolean> {
  const moved = await new Promise<boolean>((resolve) => {
    arrived = () => resolve(true)
    setTimeout(resolve, foreign ? LONGEST_INSIDE : LONGEST, false)
    history.go(Math.max(-back, 1 - history.length))
  })
  arrived = undefined
  return moved
}

/** Brings the history to the places that are wanted by then. */
export function settle(wanted: () => string[]) {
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
  // A browser refuses too many changes in a short time; those after it must still be tried.
  steps = steps.then(step, step)
}

interface Listener {
  /** The browser's own buttons: the places up to the entry, and whether it lies before the last one. */
  moved: (places: string[], back: boolean) => void
  /** An address typed by hand, or a link: the browser has made a new entry for it. */
  linked: () => void
}

/** Listens to the browser, and gives the places up to the entry that it starts at. */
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
