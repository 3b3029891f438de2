import { ref } from 'vue'
import { useEvent } from '@/platform/events'
import { onHide, usePage } from '@/platform/pages'

/**
 * Whether the sheet of a field is open, such as that of a date. It lies over the whole app, also when its
 * field stands in a popup, so it goes when the popups close and when its page is left.
 */
export function useSheet() {
  const open = ref(false)
  const close = () => void (open.value = false)
  const { inFront } = usePage()
  useEvent('hidePop', close)
  // A page that hides with the whole app is still in front when the person comes back.
  onHide(() => inFront() || close())
  return open
}
