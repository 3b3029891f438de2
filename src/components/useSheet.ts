import { ref } from 'vue'
import { onHide, usePage } from '@/platform/pages'

/**
 * Whether the sheet of a field is open, such as that of a date. It lies over the whole app, so it goes
 * when its page is left.
 */
export function useSheet() {
  const open = ref(false)
  const close = () => void (open.value = false)
  const { inFront } = usePage()
  // A page that hides with the whole app is still in front when the person comes back.
  onHide(() => inFront() || close())
  return open
}
