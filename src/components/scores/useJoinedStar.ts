import { computed, ref } from 'vue'
import { useConfigSrv } from '@/state/configSrv'
import type { JoinedStar } from '@/state/userRecord'

/** The grades of a fan's score in the order in which they are shown, which is not that of their numbers. */
const GRADES = [
  ['lgylevel', 1],
  ['lcxlevel', 3],
  ['lzjlevel', 2],
] as const

type Graded = Pick<JoinedStar, 'starid' | (typeof GRADES)[number][0]>

/** For a place that shows one of the stars a fan has joined, and how the fan stands there. */
export function useJoinedStar<Star extends Graded>(stars: () => readonly Star[]) {
  const configSrv = useConfigSrv()
  /** Its id: the fan may leave it meanwhile, or put it in another place. */
  const chosen = ref(0)
  const index = computed(() =>
    Math.max(
      stars().findIndex(({ starid }) => starid === chosen.value),
      0,
    ),
  )
  /** The first one until another is chosen. */
  const star = computed(() => stars()[index.value])

  return {
    chosen,
    index,
    star,
    /** A grade is empty until there is one. */
    grades: computed(() =>
      GRADES.map(([field, part]) => ({
        name: configSrv.level.user?.[part],
        grade: star.value?.[field],
      })),
    ),
  }
}
