const STOPS = 'a[href], button, input, textarea, select, [tabindex="0"]'

/** The button that the keyboard is on. A field to type into would bring the one of the phone. */
export const focusedButton = () =>
  document.querySelector<HTMLElement>(':focus-visible:not(:read-write)')

export const focusOn = (element?: HTMLElement | null) => element?.focus({ preventScroll: true })

/**
 * Takes the keyboard into an element that lies over the page and keeps it there. The returned function
 * gives it back to the button that it was on.
 */
export function holdFocus(element: HTMLElement): () => void {
  const before = focusedButton()
  focusOn(element)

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
    if (free) focusOn(before)
  }
}
