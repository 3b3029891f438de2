import { HOUR } from '@/libs/core'
import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import { now } from '@/platform/clock'
import { useTimeLeft } from './useTimeLeft'

/** When something begins and ends, in milliseconds since the epoch. */
export interface Term {
  start: number
  end: number
}

/** The term of a record that has just come and says how many seconds are left to its start and end. */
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

/** Counts the seconds to the start of something, and from then on those to its end. */
export function useTerm(term: MaybeRefOrGetter<Term | undefined>, whenOver?: () => void) {
  const toStart = useTimeLeft(() => toValue(term)?.start)
  const toEnd = useTimeLeft(() => toValue(term)?.end, whenOver)
  return reactive({
    /** It has not begun yet. */
    ahead: computed(() => toStart.seconds.value > 0),
    over: computed(() => toEnd.seconds.value === 0),
    seconds: computed(() => toStart.seconds.value || toEnd.seconds.value),
  })
}

export type TermTimer = ReturnType<typeof useTerm>

/** What a count-down counts to: the start, the end, or the end of an extension. */
export function termLabel({ ahead }: Pick<TermTimer, 'ahead'>, extension: unknown = 0): string {
  if (Number(extension) > 0) return `第${extension}次加时`
  return `距离${ahead ? '开始' : '结束'}`
}

const two = (value: number) => String(Math.floor(value)).padStart(2, '0')

/** Seconds as the fields of a count-down: days, hours, minutes and seconds, or without the days. */
export function timeFields(seconds: number, days = true): string[] {
  const hours = seconds / HOUR
  return [
    ...(days ? [two(hours / 24), two(hours % 24)] : [two(hours)]),
    two((seconds / 60) % 60),
    two(seconds % 60),
  ]
}
