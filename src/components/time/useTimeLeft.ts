import { computed, onScopeDispose, ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { now } from '@/platform/clock'
import { useVisible } from '@/platform/app'

/**
 * Counts down to a time in milliseconds since the epoch. Pauses while the page or the app is hidden. The remaining time
 * always comes from the clock, so it is correct at once after a pause.
 */
export function useTimeLeft(end: MaybeRefOrGetter<number | undefined>, whenOver?: () => void) {
  const time = ref(now())
  const left = computed(() => Math.max((toValue(end) ?? 0) - time.value, 0))
  const seconds = computed(() => Math.ceil(left.value / 1000))

  let timer: ReturnType<typeof setTimeout> | undefined
  let running = false
  const seen = useVisible()

  /** Updates exactly when the displayed second changes. */
  function tick() {
    clearTimeout(timer)
    time.value = now()
    if (left.value > 0) {
      running = true
      if (seen.value) timer = setTimeout(tick, left.value % 1000 || 1000)
    } else if (running) {
      running = false
      whenOver?.()
    }
  }

  // `now` triggers the watcher when the clock is corrected. A countdown may have ended too early before that.
  watch([() => toValue(end), seen, now], tick, { immediate: true })
  onScopeDispose(() => clearTimeout(timer))

  return {
    /** Remaining seconds, rounded up. `timeFields` splits them. */
    seconds,
  }
}
