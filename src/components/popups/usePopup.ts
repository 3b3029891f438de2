import { inject, nextTick, ref, watch, type InjectionKey, type Ref } from 'vue'
import { showToast } from '@/libs/core'
import { usePage } from '@/platform/pages'

/** Gives the content of a popup the function that closes it. It has no effect on popups opened later. */
export const CLOSE_POPUP: InjectionKey<Ref<() => void>> = Symbol('closes the popup')

/** Returns `close` for a component inside a popup. It only closes this popup, however late it is called. */
export const useParentPopup = () => ({ close: inject(CLOSE_POPUP, undefined)?.value ?? (() => {}) })

/**
 * Controls the popups of a page or component. Only one of them is open at a time:
 *
 *     const { pop, showPop, hidePop } = usePopup<'pay' | 'remark'>()
 *     <PopUp v-model="pop" name="pay" position="bottom" label="付款">…</PopUp>
 *
 * Call `showPop` and `hidePop` only directly after a tap. After an `await`, another popup may be open.
 */
export function usePopup<Name extends string>() {
  /** Name of the open popup. */
  const pop = ref() as Ref<Name | undefined>
  const { isClear, page } = usePage()
  return {
    pop,
    /** Opens a popup and closes the current one. */
    showPop: (name: Name) => void (pop.value = name),
    /** Opens a popup after an `await`, unless the user has opened something else or left the page. */
    async showPopIfClear(name: Name) {
      // A popup that has just been closed is still registered until the next update.
      await nextTick()
      if (isClear()) pop.value = name
    },
    /**
     * Opens a popup that the user must see, such as a result. Waits until nothing covers the page. Returns false if the
     * page was closed before that.
     */
    async showPopWhenClear(name: Name): Promise<boolean> {
      await nextTick()
      const isDecided = () => page.closed || isClear()
      if (!isDecided()) {
        // A popup can close only to make room for the next one. After the update, that one is open.
        await new Promise((decided) => {
          watch(isDecided, decided, { once: true, flush: 'post' })
        })
      }
      if (!page.closed) pop.value = name
      return !page.closed
    },
    hidePop: () => void (pop.value = undefined),
    /**
     * Closes the named popups as soon as `reason` returns a text, and shows it. For offers that may end while their
     * popup is open.
     */
    closePopWhen(reason: () => string | undefined, ...names: Name[]) {
      watch(reason, (text) => {
        if (!text || !pop.value || !names.includes(pop.value)) return
        pop.value = undefined
        showToast(text)
      })
    },
  }
}
