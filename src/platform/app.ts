import { computed, inject, ref, type ComputedRef } from 'vue'
import { answered, isAsking } from './http'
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
export function useVisible(): ComputedRef<boolean> {
  const page = inject(PAGE, undefined)
  return computed(() => !hidden.value && (!page || page === topPage.value))
}

const breath = (longest: number) =>
  new Promise<void>((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: longest })
    else setTimeout(resolve, 200)
  })

/** Waits until no answer is missing and the phone has nothing better to do, but hardly longer than this. */
export async function whenIdle(longest: number): Promise<void> {
  let isLate = false
  const end = new Promise((resolve) => setTimeout(resolve, longest)).then(() => (isLate = true))
  do {
    await Promise.race([answered(), end])
    await breath(longest)
  } while (isAsking() && !isLate)
}
