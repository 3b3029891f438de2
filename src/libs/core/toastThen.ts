import { topPage } from '@/platform/pages'
import { showToast } from './messages'

/** The pages that are about to lead somewhere. */
const leading = new Set<typeof topPage.value>()

/**
 * Says what is missing, and once that has been read leads to where it can be given. A burst of taps leads there
 * once; who has gone to another page by then stays there.
 */
export function toastThen(text: string, go: () => void, delay = 1000) {
  const page = topPage.value
  if (leading.has(page)) return
  leading.add(page)
  showToast(text)
  setTimeout(() => {
    leading.delete(page)
    if (topPage.value === page) go()
  }, delay)
}
