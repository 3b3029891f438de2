import { onBeforeUnmount } from 'vue'

/** Milliseconds until a placeholder appears. Without this delay it would flicker when content loads fast. */
const DELAY = 120
/** A page waits for its code, the user and the record in turn. Waits with a shorter gap (ms) than this count as one. */
const GAP = 100

let began = 0
let ended = 0

/** Returns how many milliseconds a new placeholder has to stay hidden. */
export function usePlaceholderDelay(delay = DELAY): number {
  // Not `now()` of the app: its clock can be changed by the operator page.
  const now = performance.now()
  if (now - ended > GAP) began = now
  onBeforeUnmount(() => (ended = performance.now()))
  return began + delay - now
}
