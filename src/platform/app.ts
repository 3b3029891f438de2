/** What the phone tells the app as a whole. */
interface AppHandlers {
  /** The app comes back to the front. */
  show: () => void
  hide: () => void
  error: (error: unknown) => void
}

export function watchApp({ show, hide, error }: AppHandlers) {
  addEventListener('error', (event) => error(event.error ?? event.message))
  addEventListener('unhandledrejection', (event) => error(event.reason))
  document.addEventListener('visibilitychange', () => (document.hidden ? hide() : show()))
}

/** Calls each time the app comes back to the front, until the returned function is called. */
export function watchFront(back: () => void): () => void {
  const changed = () => document.hidden || back()
  document.addEventListener('visibilitychange', changed)
  return () => document.removeEventListener('visibilitychange', changed)
}

/** Waits until the phone has nothing better to do, but no longer than this. */
export function idle(longest: number): Promise<void> {
  return new Promise((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: longest })
    else setTimeout(resolve, 200)
  })
}

/**
 * Lets a mouse draw over the screen as a finger does. What a finger would have moved is not clicked on
 * as well when the mouse lets go of it.
 */
export async function emulateTouch() {
  if ('ontouchstart' in window) return
  // @ts-expect-error It only acts, so it has no types.
  await import('@vant/touch-emulator')
  let start = { clientX: 0, clientY: 0 }
  let moved = false
  const stop = (event: Event) => event.preventDefault()
  addEventListener('dragstart', stop)
  addEventListener('mousedown', (event) => (start = event), true)
  addEventListener(
    'mouseup',
    ({ clientX, clientY }) => {
      moved = Math.hypot(clientX - start.clientX, clientY - start.clientY) > 10
    },
    true,
  )
  addEventListener(
    'click',
    (event) => {
      // A key clicks without any way.
      if (!moved || !event.detail) return
      event.preventDefault()
      event.stopPropagation()
    },
    true,
  )
}
