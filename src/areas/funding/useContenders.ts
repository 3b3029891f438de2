import { watch } from 'vue'
import { useLoad } from '@/components/loading/useLoad'
import { useOpenSrv } from './openSrv'

/**
 * Loads the projects that compete for a day on the splash screen. `source` returns a record with this day, such as a
 * project. Whenever it returns a new record, the list reloads. It never shows the projects of another day.
 */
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
