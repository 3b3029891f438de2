import { shallowRef, watch } from 'vue'
import { useOpenSrv, type Contender } from './openSrv'

/** Who competes for the day of a record, loaded anew with each record. Another day never shows these. */
export function useContenders<Record extends object>(
  source: () => Record | undefined,
  dayOf: (record: Record) => number,
) {
  const openSrv = useOpenSrv()
  const contenders = shallowRef<Contender[]>()
  watch(
    source,
    async (fresh, before) => {
      if (!fresh || !before || dayOf(fresh) !== dayOf(before)) contenders.value = undefined
      if (!fresh) return
      const found = await openSrv.loadStars({ symd: dayOf(fresh) })
      if (found && fresh === source()) contenders.value = found
    },
    { immediate: true },
  )
  return contenders
}
