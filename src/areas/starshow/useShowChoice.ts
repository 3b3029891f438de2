import { computed, ref } from 'vue'
import type { TalentShow } from './starshowSrv'

/** Provides the selected talent show. The first one is selected by default. */
export function useShowChoice(shows: () => readonly TalentShow[]) {
  const current = ref(0)
  return {
    current,
    show: computed(() => shows()[current.value] ?? shows()[0]),
    /** Selects a show by its id. */
    choose(tagid: number) {
      const found = shows().findIndex(({ id }) => id === tagid)
      if (found >= 0) current.value = found
    },
  }
}
