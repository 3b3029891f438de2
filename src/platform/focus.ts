const STOPS = 'a[href], button, input, textarea, select, [tabindex="0"]'

/**
 * Takes the keyboard into an element that lies over the page and keeps it there. The returned function
 * gives it back to the button that it was on.
 */
export function holdFocus(element: HTMLElement): () => void {
  const before = document.querySelector<HTMLElement>(':focus-visible:not(input, textarea)')
  element.focus({ preventScroll: true })

  element.addEventListener('keydown', (event) => {
    if (event.key !== 'Tab') return
    const stops = [...element.querySelectorAll<HTMLElement>(STOPS)].filter(
      (stop) => stop.matches(':enabled, a, [tabindex]') && stop.getClientRects().length > 0,
    )
    const [last, next] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
    const { activeElement } = document
    if (activeElement !== last && !(event.shiftKey && activeElement === element)) return
    event.preventDefault()
    next?.focus()
  })

  return () => {
    const { activeElement } = document
    const free = activeElement === document.body || element.contains(activeElement)
    if (free) before?.focus({ preventScroll: true })
  }
}
