import { watch } from 'vue'
import { useLoad } from '@/components/loading/useLoad'
import { useOpenSrv } from './openSrv'

/** Who competes for the day of a record, loaded anew with each record. Another day never shows these. */
export function useContenders<Record extends object>(
  source: () => Record | undefined,
  dayOf: (record: Record) => number,
) {
  const openSrv = useOpenSrv()
  const contenders = useLoad(async () => {
    const wanted = source()
    return wanted ? openSrv.loadStars({ symd: dayOf(wanted) }) : []
  })

  watch(
    source,
    (fresh, before) => {
      if (!fresh || !before || dayOf(fresh) !== dayOf(before)) contenders.show()
      void contenders.load()
    },
    { immediate: true },
  )
  return contenders
}
