import { inject, onScopeDispose, ref, type InjectionKey, type Ref } from 'vue'

/** What a popup hands to its content. */
export const CLOSE_POPUP: InjectionKey<() => void> = Symbol('closes the popup')

/** For a component in a popup: closes that popup, for as long as the component is in it, and no other. */
export function useOwnPopup() {
  const closePopup = inject(CLOSE_POPUP, () => {})
  let gone = false
  onScopeDispose(() => (gone = true))
  return { close: () => void (gone || closePopup()) }
}

/**
 * The popups of a page or component, of which one is open at a time. Each stands where it belongs, with
 * its place and its label:
 *
 *     const { pop, showPop, hidePop } = usePopup<'pay' | 'remark'>()
 *     <PopUp v-model="pop" name="pay" position="bottom" label="付款">…</PopUp>
 */
export function usePopup<Name extends string>() {
  /** The open one. */
  const pop = ref() as Ref<Name | undefined>
  return {
    pop,
    /** Opens a popup, in the place of the one that is open. */
    showPop: (name: Name) => void (pop.value = name),
    hidePop: () => void (pop.value = undefined),
  }
}
