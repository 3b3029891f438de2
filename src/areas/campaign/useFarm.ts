import { ref } from 'vue'
import { useLoad } from '@/components/loading/useLoad'
import { BUSY, showToast } from '@/libs/core'
import { onShow } from '@/platform/pages'
import { loadFarm } from './farmService'

/**
 * The goods on sale, and what the user has bought. Only some taps need them, so the rest of the page also works if they
 * can't be loaded.
 */
export function useFarm() {
  const { record: farm, state, refusal, load: ask } = useLoad(loadFarm)
  /** The first request has ended, whether it succeeded or not. */
  const answered = ref(false)
  let latest = ask()
  void latest.then(() => (answered.value = true))
  const load = () => (latest = ask())
  onShow(() => void (answered.value && load()))

  /** Waits until they have loaded. If that has failed, tries again, and shows the reason if it fails again. */
  async function hasFarm(): Promise<boolean> {
    await latest
    if (!farm.value) await load()
    if (state.value === 'failed') showToast(refusal.value ?? BUSY)
    return !!farm.value
  }

  return { farm, answered, refusal, load, hasFarm }
}
