import { onScopeDispose, ref } from 'vue'

/** One entry for each running work. A page or popup that closes removes its own, even if the work never ends. */
const running = new Set<object>()

/** Whether any open page or popup runs a work, such as sending a form. */
export const isWorking = () => running.size > 0

/**
 * Runs one write at a time. `busy` is true from the tap until the work has ended, whether it succeeds, fails or is
 * cancelled. If the work closes the page at the end, it has to await that, too.
 */
export function useBusy() {
  const busy = ref(false)
  let gone = false
  onScopeDispose(() => {
    gone = true
    running.delete(busy)
  })

  /** Runs the work and returns its result. Does nothing while another work is running. */
  async function run<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
    if (busy.value || gone) return undefined
    busy.value = true
    running.add(busy)
    try {
      return await work()
    } finally {
      running.delete(busy)
      busy.value = false
    }
  }

  return { busy, run }
}
