import { ref } from 'vue'
import { lastStar, takeStar } from '@/libs/starChoice'
import { onShow } from '@/platform/pages'

/**
 * Returns the star that a donation or purchase on this page is for. Default: the star chosen last, on any page. The
 * user can choose another one in the star picker, `pages/star/starList`.
 */
export function useChosenStar() {
  const star = ref(lastStar())
  onShow(() => void (star.value = takeStar() ?? star.value))
  return star
}
