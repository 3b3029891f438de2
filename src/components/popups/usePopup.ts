import { inject, nextTick, ref, watch, type InjectionKey, type Ref } from 'vue'
import { showToast } from '@/libs/core'
import { usePage } from '@/platform/pages'

/** What a popup hands to its content: closes it as it is open now, and nothing that is opened later. */
export const CLOSE_POPUP: InjectionKey<Ref<() => void>> = Symbol('closes the popup')

/** For a component in a popup: closes that popup, and no other, however late. */
export const useOwnPopup = () => ({ close: inject(CLOSE_POPUP, undefined)?.value ?? (() => {}) })

/**
 * The popups of a page or component, of which one is open at a time. Each stands where it belongs, with
 * its place and its label:
 *
 *     const { pop, showPop, hidePop } = usePopup<'pay' | 'remark'>()
 *     <PopUp v-model="pop" name="pay" position="bottom" label="付款">…</PopUp>
 *
 * `showPop` and `hidePop` are for what a tap does at once: after a wait another popup may be open.
 */
export function usePopup<Name extends string>() {
  /** The open one. */
  const pop = ref() as Ref<Name | undefined>
  const { isClear, page } = usePage()
  return {
    pop,
    /** Opens a popup, in the place of the one that is open. */
    showPop: (name: Name) => void (pop.value = name),
    /** Opens a popup after a wait, unless the person has opened something else meanwhile, or gone on. */
    async offerPop(name: Name) {
      // What has just been closed still lies there.
      await nextTick()
      if (isClear()) pop.value = name
    },
    /**
     * Opens a popup that nobody may miss, such as a result, as soon as nothing lies over the page. Gives false
     * when the page was closed first.
     */
    async showOnceClear(name: Name): Promise<boolean> {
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
    /** Closes some of them once there is a reason why nobody can have what they offer any more, and tells it. */
    closeWith(reason: () => string | undefined, ...names: Name[]) {
      watch(reason, (text) => {
        if (!text || !pop.value || !names.includes(pop.value)) return
        pop.value = undefined
        showToast(text)
      })
    },
  }
}
