import { ref, shallowRef, watch } from 'vue'
import { useRecord } from '@/components/loading/useRecord'
import { termFromNow, useTerm, type Term } from '@/components/time/useTerm'
import { BUSY, showToast } from '@/libs/core'
import { onPullDownRefresh, usePage } from '@/platform/pages'
import { useIdolsSrv } from './idolsSrv'
import { keepCode, openingCode } from './openingCode'
import { isSplash, PRIVATE, TASK, type Ranking } from './projectRecord'

/** Loads the project of a page, with its ranking and its countdown. Handles the code of a private project. */
export function useProject() {
  const idolsSrv = useIdolsSrv()
  const { setTitle } = usePage()

  /** The project is private, and the right code is still missing. */
  const isLocked = ref(false)
  const typed = ref('')
  /** The service has answered the latest request, so `isLocked` is up to date. */
  let isKnown = false

  const project = useRecord(async (id) => {
    const cryptcode = typed.value.trim() || openingCode(id)
    const found = await idolsSrv.loadDetail({ id, cryptcode })
    isKnown = !!found
    if (found) isLocked.value = found === PRIVATE
    if (!found || found === PRIVATE) return false
    if (found.privacy && cryptcode) keepCode(id, cryptcode)
    return found
  })
  const { record, refusal, load } = project

  const ranking = shallowRef<Ranking>()
  const term = shallowRef<Term>()
  watch(record, async (fresh) => {
    if (!fresh) return
    setTitle(fresh.title)
    term.value = termFromNow(fresh)
    if (fresh.ostype === TASK) return
    const found = await idolsSrv.loadRanks({ id: fresh.id, iscoopen: isSplash(fresh) ? 1 : 0 })
    // Ignore the ranking if the project has been loaded again meanwhile.
    if (found && record.value === fresh) ranking.value = found
  })

  onPullDownRefresh(load)

  async function unlock() {
    await load()
    if (isLocked.value) showToast(isKnown ? '验证码不正确,请重新输入' : (refusal.value ?? BUSY))
  }

  return {
    project,
    isLocked,
    typed,
    unlock,
    ranking,
    // At the end, load again: the auction may have been extended.
    timer: useTerm(term, () => void load()),
  }
}
