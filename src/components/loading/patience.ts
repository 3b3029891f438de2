import { onBeforeUnmount } from 'vue'
import { now } from '@/platform/clock'

/** What comes sooner needs nothing in its place, which would only flash up. */
const PATIENCE = 120
/** One wait follows the other: that for the file of a page, for the user, for its record. */
const AT_ONCE = 100

let began = 0
let ended = 0

/** For so many milliseconds yet, nothing tells of a wait that begins here. */
export function usePatience(patience = PATIENCE): number {
  if (now() - ended > AT_ONCE) began = now()
  onBeforeUnmount(() => (ended = now()))
  return began + patience - now()
}
