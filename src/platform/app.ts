import { computed, inject, ref, type ComputedRef } from 'vue'
import { PAGE, topPage } from './pages'

/** What the phone tells the app as a whole. */
interface AppHandlers {
  /** The app comes back to the front. */
  show: () => void
  hide: () => void
  error: (error: unknown) => void
}

const hidden = ref(document.hidden)
/** Who looks away while the app starts comes back before anybody watches. */
let hasReturned = false
document.addEventListener('visibilitychange', () => {
  hidden.value = document.hidden
  hasReturned = !document.hidden
})

export function watchApp({ show, hide, error }: AppHandlers) {
  addEventListener('error', (event) => error(event.error ?? event.message))
  addEventListener('unhandledrejection', (event) => error(event.reason))
  document.addEventListener('visibilitychange', () => (document.hidden ? hide() : show()))
  if (hasReturned) show()
}

/**
 * Whether somebody sees the page of the calling component: it is in front, and so is the app. Until then
 * what moves by itself rests.
 */
export function useSeen(): ComputedRef<boolean> {
  const page = inject(PAGE, undefined)
  return computed(() => !hidden.value && (!page || page === topPage.value))
}

/** Waits until the phone has nothing better to do, but no longer than this. */
export function idle(longest: number): Promise<void> {
  return new Promise((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: longest })
    else setTimeout(resolve, 200)
  })
}
