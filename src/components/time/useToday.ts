import { ref, watch } from 'vue'
import { dayInChina, midnightInChina } from '@/libs/core'
import { now } from '@/platform/clock'
import { useTimeLeft } from './useTimeLeft'

/** Returns today in China, such as 20200501. It changes at midnight, also while a page stays open. */
export function useToday() {
  const today = ref(dayInChina())
  const midnight = ref(midnightInChina())
  function renew() {
    today.value = dayInChina()
    midnight.value = midnightInChina()
  }
  useTimeLeft(midnight, renew)
  // Triggered when the clock is corrected, which may change the day back.
  watch(now, renew)
  return today
}
