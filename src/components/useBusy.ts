import { onScopeDispose, ref } from 'vue'

/**
 * Runs one write at a time. `busy` is true from the tap until the work has ended, whether it succeeds, fails or is
 * cancelled. If the work closes the page at the end, it has to await that, too.
 */
export function useBusy() {
  const busy = ref(false)
  let gone = false
  onScopeDispose(() => (gone = true))

  /** Runs the work and returns its result. Does nothing while another work is running. */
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
