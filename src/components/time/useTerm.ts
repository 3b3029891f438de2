import { HOUR } from '@/libs/core'
import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import { now } from '@/platform/clock'
import { useTimeLeft } from './useTimeLeft'

/** Start and end in milliseconds since the epoch. */
export interface Term {
  start: number
  end: number
}

/** Converts the seconds left until start and end, as in a new response of the service, into times. */
export const termFromNow = ({
  stime = 0,
  ltime = 0,
}: {
  stime?: number
  ltime?: number
}): Term => ({
  start: now() + stime * 1000,
  end: now() + ltime * 1000,
})

/** Counts down to the start and after that to the end. */
export function useTerm(term: MaybeRefOrGetter<Term | undefined>, whenOver?: () => void) {
  const toStart = useTimeLeft(() => toValue(term)?.start)
  const toEnd = useTimeLeft(() => toValue(term)?.end, whenOver)
  return reactive({
    /** The start is still ahead. */
    isBeforeStart: computed(() => toStart.seconds.value > 0),
    over: computed(() => toEnd.seconds.value === 0),
    seconds: computed(() => toStart.seconds.value || toEnd.seconds.value),
  })
}

export type TermTimer = ReturnType<typeof useTerm>

/** Returns the label of a countdown: until the start, until the end, or the number of an extension. */
export function termLabel(
  { isBeforeStart }: Pick<TermTimer, 'isBeforeStart'>,
  extension = 0,
): string {
  if (extension > 0) return `第${extension}次加时`
  return `距离${isBeforeStart ? '开始' : '结束'}`
}

const two = (value: number) => String(Math.floor(value)).padStart(2, '0')

/** Splits seconds into days, hours, minutes and seconds. Without `days`, the hours may exceed 24. */
export function timeFields(seconds: number, days = true): string[] {
  const hours = seconds / HOUR
  return [
    ...(days ? [two(hours / 24), two(hours % 24)] : [two(hours)]),
    two((seconds / 60) % 60),
    two(seconds % 60),
  ]
}
