import { topPage } from '@/platform/pages'
import { showToast } from './messages'

/** Pages that are about to navigate. */
const leading = new Set<typeof topPage.value>()

/**
 * Shows what is missing, and then opens the page where the user can provide it. Repeated taps open it only once.
 * Nothing opens if the user has left the page meanwhile.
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
