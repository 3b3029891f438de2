import { topPage } from '@/platform/pages'
import { showToast } from './messages'

let leading = false

/**
 * Says what is missing, and once that has been read leads to where it can be given. A burst of taps leads there
 * once; who has gone to another page by then stays there.
 */
export function leadOn(text: string, go: () => void, delay = 1000) {
  if (leading) return
  leading = true
  showToast(text)
  const page = topPage.value
  setTimeout(() => {
    leading = false
    if (topPage.value === page) go()
  }, delay)
}
