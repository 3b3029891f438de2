import { computed, ref } from 'vue'
import { useConfigSrv } from '@/state/configSrv'
import type { JoinedStar } from '@/state/userRecord'

/** Grades of a fan in display order, which differs from their position in the configuration. */
const GRADES = [
  ['lgylevel', 1],
  ['lcxlevel', 3],
  ['lzjlevel', 2],
] as const

type Graded = Pick<JoinedStar, 'starid' | (typeof GRADES)[number][0]>

/** Selects one of the stars that a fan has joined, and returns the fan's grades for it. */
export function useJoinedStar<Star extends Graded>(stars: () => readonly Star[]) {
  const configSrv = useConfigSrv()
  /** Id of the star, not its position: the fan may leave a star or reorder the list. */
  const chosen = ref(0)
  const index = computed(() =>
    Math.max(
      stars().findIndex(({ starid }) => starid === chosen.value),
      0,
    ),
  )
  /** The chosen star. Default: the first one. */
  const star = computed(() => stars()[index.value])

  return {
    chosen,
    index,
    star,
    /** A grade is empty until the fan has been graded. */
    grades: computed(() =>
      GRADES.map(([field, part]) => ({
        name: configSrv.level.user?.[part],
        grade: star.value?.[field],
      })),
    ),
  }
}
