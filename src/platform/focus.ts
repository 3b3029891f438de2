const STOPS = 'a[href], button, input, textarea, select, [tabindex="0"]'

/**
 * Button or switch that is disabled while its action runs, and so has lost the focus. It gets the focus back
 * afterwards, unless the user has moved on.
 */
let working: HTMLElement | null = null
const isLost = () => !!document.activeElement?.matches('body, :disabled')
const enabled = new MutationObserver(() => isLost() && focusOn(working))

function waitFor(button: HTMLElement | null) {
  enabled.disconnect()
  working = button
  if (button) enabled.observe(button, { attributeFilter: ['disabled', 'tabindex'] })
}

export const returnToButton = () => addEventListener('focusin', () => waitFor(focusedButton()))

/**
 * Returns the button with the keyboard focus. Text fields don't count, because focusing one opens the phone's keyboard.
 */
export const focusedButton = () =>
  document.querySelector<HTMLElement>(':focus-visible:not(:read-write)') ??
  (isLost() ? working : null)

export function focusOn(element?: HTMLElement | null) {
  if (element?.matches(':disabled')) waitFor(element)
  element?.focus({ preventScroll: true })
}

/**
 * Moves the focus into a layer over the page and keeps it there. Escape closes the layer. The returned function gives
 * the focus back to the button that had it before.
 */
export function trapFocus(element: HTMLElement, leave: () => void): () => void {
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
