import { onShow } from '@/platform/pages'
import { useBusy } from '../useBusy'

/**
 * Loads what a page does without until it comes, such as adverts or the names of its tabs: while `load` has given
 * nothing, it is called again each time the page is shown.
 */
export function loadUntil(load: () => Promise<unknown>) {
  const { run } = useBusy()
  let came = false
  const look = () => void run(async () => void (came ||= !!(await load())))
  look()
  onShow(look)
}
