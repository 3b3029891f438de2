import { ref } from 'vue'
import { lastStar, takeStar } from '@/libs/starChoice'
import { onShow } from '@/platform/pages'

/**
 * The star in whose name a page gives or buys. It begins with the one that was chosen last, wherever that was;
 * another one is chosen in the star picker, `pages/star/starList`.
 */
export function useChosenStar() {
  const star = ref(lastStar())
  onShow(() => void (star.value = takeStar() ?? star.value))
  return star
}
