import { ref } from 'vue'
import { onHide, useLayer, usePage } from '@/platform/pages'

/**
 * Creates the open state of a field's sheet, such as a calendar. The sheet covers the whole app, so it closes when the
 * user leaves the page.
 */
export function useSheet() {
  const open = ref(false)
  const close = () => void (open.value = false)
  useLayer(() => open.value, close)
  const { inFront } = usePage()
  // If the whole app was hidden, the page is still in front and keeps its sheet.
  onHide(() => inFront() || close())
  return open
}
