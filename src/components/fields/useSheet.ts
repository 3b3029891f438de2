import { ref } from 'vue'
import { onHide, useLayer, usePage } from '@/platform/pages'

/**
 * Whether the sheet of a field is open, such as that of a date. It lies over the whole app, so it goes
 * when its page is left.
 */
export function useSheet() {
  const open = ref(false)
  const close = () => void (open.value = false)
  useLayer(() => open.value, close)
  const { inFront } = usePage()
  // A page that hides with the whole app is still in front when the person comes back.
  onHide(() => inFront() || close())
  return open
}
