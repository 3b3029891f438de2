import { onShow } from '@/platform/pages'
import { useBusy } from '../useBusy'

/**
 * Loads something that the page can do without, such as adverts or tab names. As long as `load` returns nothing, it is
 * called again each time the page is shown.
 */
export function retryOnShow(load: () => Promise<unknown>) {
  const { run } = useBusy()
  let hasLoaded = false
  const loadMissing = () => void run(async () => void (hasLoaded ||= !!(await load())))
  loadMissing()
  onShow(loadMissing)
}
