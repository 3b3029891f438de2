import { inject, ref, type InjectionKey } from 'vue'
import { useTimers } from '@/platform/clock'
import { emit } from '@/platform/events'

/** Where the popup of a page comes from. */
export type PopPosition = 'center' | 'top' | 'bottom' | 'left' | 'right' | 'ad'

/** What the shell hands to its content. */
export const CLOSE_POPUP: InjectionKey<() => void> = Symbol('closes the popup')

/** For a component in a popup: closes that popup and no other. */
export const useOwnPopup = () => ({ close: inject(CLOSE_POPUP, () => {}) })

/** A closing popup needs this long until the next one can open. */
const CHANGE_OVER = 500

/**
 * The popups of a page. One shell holds them all, and the page keeps the number of the one that is
 * open:
 *
 *     const { pop, position, showPop, hidePop, closed } = usePopup()
 *     <PopUp :open="pop !== 0" :position="position" @close="closed">
 *       <Terms v-if="pop === 1" />
 */
export function usePopup(whenClosed?: () => void) {
  const pop = ref(0)
  const position = ref<PopPosition>('center')
  const { after } = useTimers()

  function open(number: number, from: PopPosition) {
    position.value = from
    pop.value = number
  }

  return {
    /** Number of the open popup, 0 for none. */
    pop,
    position,
    /** Opens a popup; one that is open closes first. */
    showPop(number: number, from: PopPosition = 'center') {
      if (pop.value === number) return
      if (!pop.value) return open(number, from)
      emit('hidePop')
      after(CHANGE_OVER, () => open(number, from))
    },
    /** Closes every popup of the app. */
    hidePop: () => emit('hidePop'),
    /**
     * For the shell's `close`. It comes for every `hidePop` of the app, also when no popup of this
     * page was open.
     */
    closed() {
      pop.value = 0
      whenClosed?.()
    },
  }
}
