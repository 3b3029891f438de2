import { ref } from 'vue'
import { usePopup } from '@/components/popups/usePopup'
import { showToast } from '@/libs/core'
import type { Prize } from '@/state/squareRecord'

/** Popup with the result of a game. The coins are already spent, so the user must always see the result. */
export function usePrize() {
  const { pop, showPopWhenClear, hidePop } = usePopup<'prize'>()
  const prize = ref<Prize>()
  return {
    pop,
    hidePop,
    prize,
    /** Shows the prize, or that there is none. If the user has closed the page, a toast shows the prize instead. */
    async showPrize(won?: Prize) {
      prize.value = won
      const isShown = await showPopWhenClear('prize')
      if (!isShown && won) showToast(`恭喜获得「${won.name}」，请到“我的卡片”查看`)
    },
  }
}
