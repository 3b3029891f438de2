import { ref } from 'vue'
import { dayInChina, midnightInChina } from '@/libs/core'
import { useTimeLeft } from './useTimeLeft'

/** Returns today in China, such as 20200501. It changes at midnight, also while a page stays open. */
export function useToday() {
  const today = ref(dayInChina())
  const midnight = ref(midnightInChina())
  useTimeLeft(midnight, () => {
    today.value = dayInChina()
    midnight.value = midnightInChina()
  })
  return today
}
