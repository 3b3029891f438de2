import { reactive, ref, shallowRef, watch } from 'vue'
import { hear } from '@/libs/core'
import { useOpenSrv, type Contender } from './openSrv'

/** Who competes for the day of a record, loaded anew with each record. Another day never shows these. */
export function useContenders<Record extends object>(
  source: () => Record | undefined,
  dayOf: (record: Record) => number,
) {
  const openSrv = useOpenSrv()
  const rows = shallowRef<Contender[]>()
  /** The contenders did not come, and there are none from before. */
  const failed = ref(false)

  async function load() {
    const wanted = source()
    failed.value = false
    if (!wanted) return
    const { found } = await hear(() => openSrv.loadStars({ symd: dayOf(wanted) }))
    if (wanted !== source()) return
    rows.value = found ?? rows.value
    failed.value = !rows.value
  }

  watch(
    source,
    (fresh, before) => {
      if (!fresh || !before || dayOf(fresh) !== dayOf(before)) rows.value = undefined
      void load()
    },
    { immediate: true },
  )
  return reactive({ rows, failed, load })
}
