import { computed, inject, ref, type ComputedRef } from 'vue'
import { requestsEnded, hasPendingRequests } from './http'
import { PAGE, topPage } from './pages'

/** Events of the whole app. */
interface AppHandlers {
  /** The app returns to the foreground. */
  show: () => void
  hide: () => void
  error: (error: unknown) => void
}

const hidden = ref(document.hidden)
/** The user may leave and return while the app starts, before `watchApp` listens. */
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
 * Whether the user can see the page of the calling component: the page is in front and the app is in the foreground.
 * Animations pause otherwise.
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

/** Waits until no request is pending and the browser is idle, but not much longer than `longest` (ms). */
export async function whenIdle(longest: number): Promise<void> {
  let isLate = false
  const end = new Promise((resolve) => setTimeout(resolve, longest)).then(() => (isLate = true))
  do {
    await Promise.race([requestsEnded(), end])
    await breath(longest)
  } while (hasPendingRequests() && !isLate)
}
