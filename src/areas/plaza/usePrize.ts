import { ref } from 'vue'
import { usePopup } from '@/components/popups/usePopup'
import { showToast } from '@/libs/core'
import type { Prize } from '@/state/squareRecord'

/** The popup with the result of a game. The coins are spent, so the result is always told. */
export function usePrize() {
  const { pop, showOnceClear, hidePop } = usePopup<'prize'>()
  const prize = ref<Prize>()
  return {
    pop,
    hidePop,
    prize,
    /** Shows the result, or no prize. A user who has closed the page reads a short text instead. */
    async showPrize(won?: Prize) {
      prize.value = won
      const isShown = await showOnceClear('prize')
      if (!isShown && won) showToast(`恭喜获得「${won.name}」，请到“我的卡片”查看`)
    },
  }
}
