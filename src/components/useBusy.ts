import { onScopeDispose, ref } from 'vue'

/**
 * Lets a write run once at a time. `busy` holds from the tap until the work ends: refused, cancelled,
 * or done with everything that belongs to it (a work that leaves the page awaits that too).
 */
export function useBusy() {
  const busy = ref(false)
  let gone = false
  onScopeDispose(() => (gone = true))

  /** Runs the work, unless one is running; a second tap gives nothing. */
  async function run<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
    if (busy.value || gone) return undefined
    busy.value = true
    try {
      return await work()
    } finally {
      busy.value = false
    }
  }

  return { busy, run }
}
