const STOPS = 'a[href], button, input, textarea, select, [tabindex="0"]'

/** What is disabled while it works, a button or a switch, loses the focus: it comes back unless it has gone on. */
let working: HTMLElement | null = null
const isLost = () => !!document.activeElement?.matches('body, :disabled')
const enabled = new MutationObserver(() => isLost() && focusOn(working))

function waitFor(button: HTMLElement | null) {
  enabled.disconnect()
  working = button
  if (button) enabled.observe(button, { attributeFilter: ['disabled', 'tabindex'] })
}

export const returnToButton = () => addEventListener('focusin', () => waitFor(focusedButton()))

/** The button that the keyboard is on. A field to type into would bring the one of the phone. */
export const focusedButton = () =>
  document.querySelector<HTMLElement>(':focus-visible:not(:read-write)') ??
  (isLost() ? working : null)

export function focusOn(element?: HTMLElement | null) {
  if (element?.matches(':disabled')) waitFor(element)
  element?.focus({ preventScroll: true })
}

/**
 * Takes the keyboard into an element that lies over the page and keeps it there; Escape leaves. The returned
 * function gives it back to the button that it was on.
 */
export function holdFocus(element: HTMLElement, leave: () => void): () => void {
  const before = focusedButton()
  focusOn(element)

  function pressed(event: KeyboardEvent) {
    if (event.key === 'Escape') leave()
    if (event.key !== 'Tab') return
    const stops = [...element.querySelectorAll<HTMLElement>(STOPS)].filter(
      (stop) => stop.matches(':enabled, a, [tabindex]') && stop.getClientRects().length > 0,
    )
    const [last, next] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
    const { activeElement } = document
    if (activeElement !== last && !(event.shiftKey && activeElement === element)) return
    event.preventDefault()
    next?.focus()
  }
  element.addEventListener('keydown', pressed)

  return () => {
    element.removeEventListener('keydown', pressed)
    const { activeElement } = document
    const free = activeElement === document.body || element.contains(activeElement)
    if (free) focusOn(before)
  }
}
