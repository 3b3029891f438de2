import { ref, shallowRef, watch } from 'vue'
import { useRecord } from '@/components/loading/useRecord'
import { termFromNow, useTerm, type Term } from '@/components/time/useTerm'
import { showToast } from '@/libs/core'
import { onPullDownRefresh, usePage } from '@/platform/pages'
import { useIdolsSrv } from './idolsSrv'
import { keepCode, openingCode } from './openingCode'
import { isSplash, PRIVATE, TASK, type Ranking } from './projectRecord'

/** The project that a page is about, with its ranking, its count-down and the code that it may want. */
export function useProject() {
  const idolsSrv = useIdolsSrv()
  const { setTitle } = usePage()

  /** The project is private, and no code has opened it yet. */
  const isLocked = ref(false)
  const typed = ref('')

  const project = useRecord(async (id) => {
    const cryptcode = typed.value.trim() || openingCode(id)
    const found = await idolsSrv.loadDetail({ id, cryptcode })
    isLocked.value = found === PRIVATE
    if (!found || found === PRIVATE) return false
    if (found.privacy && cryptcode) keepCode(id, cryptcode)
    return found
  })
  const { record, load } = project

  const ranking = shallowRef<Ranking>()
  const term = shallowRef<Term>()
  watch(record, async (fresh) => {
    if (!fresh) return
    setTitle(fresh.title)
    term.value = termFromNow(fresh)
    if (fresh.ostype === TASK) return
    const found = await idolsSrv.loadRanks({ id: fresh.id, iscoopen: isSplash(fresh) ? 1 : 0 })
    // The newest project has the newest ranking.
    if (found && record.value === fresh) ranking.value = found
  })

  onPullDownRefresh(load)

  async function unlock() {
    await load()
    if (isLocked.value) showToast('验证码不正确,请重新输入')
  }

  return {
    project,
    isLocked,
    typed,
    unlock,
    ranking,
    // An auction may have been extended by the time it is over.
    timer: useTerm(term, () => void load()),
  }
}
