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
