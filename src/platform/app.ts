/** What the phone tells the app as a whole. */
interface AppHandlers {
  /** The app comes to the front; also once when it starts. */
  show: () => void
  hide: () => void
  error: (error: unknown) => void
}

export function watchApp({ show, hide, error }: AppHandlers) {
  addEventListener('error', (event) => error(event.error ?? event.message))
  addEventListener('unhandledrejection', (event) => error(event.reason))
  document.addEventListener('visibilitychange', () => (document.hidden ? hide() : show()))
  if (!document.hidden) show()
}

/** Calls each time the app comes back to the front, until the returned function is called. */
export function watchFront(back: () => void): () => void {
  const changed = () => document.hidden || back()
  document.addEventListener('visibilitychange', changed)
  return () => document.removeEventListener('visibilitychange', changed)
}

/** Runs when the phone has nothing better to do. */
export function whenIdle(run: () => void) {
  if ('requestIdleCallback' in window) requestIdleCallback(run, { timeout: 3000 })
  else setTimeout(run, 1000)
}
