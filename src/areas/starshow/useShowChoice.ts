import { computed, ref } from 'vue'
import type { TalentShow } from './starshowSrv'

/** One of the talent shows is in front: the first, until another is chosen. */
export function useShowChoice(shows: () => readonly TalentShow[]) {
  const current = ref(0)
  return {
    current,
    show: computed(() => shows()[current.value] ?? shows()[0]),
    /** The guesses name a show by its id. */
    choose(tagid: number) {
      const found = shows().findIndex(({ id }) => Number(id) === tagid)
      if (found >= 0) current.value = found
    },
  }
}
