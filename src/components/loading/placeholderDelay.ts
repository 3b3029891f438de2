import { onBeforeUnmount } from 'vue'

/** Milliseconds until a placeholder appears. Shown for a shorter time, it would only flicker. */
const DELAY = 120
/** Waits that follow each other within this time count as one: for a page's file, the user and the record. */
const GAP = 100

let began = 0
let ended = 0

/** Returns for how many more milliseconds a placeholder that begins here stays hidden. */
export function usePlaceholderDelay(delay = DELAY): number {
  // The operator can move the app's own clock.
  const now = performance.now()
  if (now - ended > GAP) began = now
  onBeforeUnmount(() => (ended = performance.now()))
  return began + delay - now
}
