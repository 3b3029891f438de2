/** For people who have no finger on the screen: Vant's components know touch alone. */

import { returnToButton } from './focus'

/** How far the mouse may slip in a click. */
const SLIP = 10

/**
 * Lets a mouse draw over the screen as a finger does. What it has drawn is not clicked on as well when
 * it lets go.
 */
async function emulateTouch() {
  // @ts-expect-error It only acts, so it has no types.
  await import('@vant/touch-emulator')
  let start = { clientX: 0, clientY: 0 }
  let drawn = false
  const stop = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
  }
  addEventListener('dragstart', stop)
  addEventListener('mousedown', (event) => (start = event), true)
  addEventListener(
    'mouseup',
    ({ clientX, clientY }) =>
      (drawn = Math.hypot(clientX - start.clientX, clientY - start.clientY) > SLIP),
    true,
  )
  // The click of a key has no detail.
  addEventListener('click', (event) => drawn && event.detail && stop(event), true)
}

/**
 * Rows, tabs and menus that are no real buttons react to the keys of a button; so do fields that open a choice.
 * A checkbox reacts to Space alone, and Enter submits its form, as everywhere in a browser.
 */
function pressByKey(event: KeyboardEvent) {
  const target = event.target as HTMLElement
  if (event.key !== 'Enter' && event.key !== ' ') return
  if (event.key === 'Enter' && target.matches('[role="checkbox"]')) {
    event.preventDefault()
    target.closest('form')?.querySelector<HTMLElement>('[type="submit"]')?.click()
    return
  }
  if (!target.matches(':is(div, span, i)[role][tabindex="0"], input[readonly]')) return
  event.preventDefault()
  target.click()
}

/**
 * Vant takes the focus from a field that nobody types into, lest a phone bring its keyboard. Who comes there by
 * keys keeps it.
 */
function stayByKeys() {
  let byKeys = false
  addEventListener('keydown', () => (byKeys = true), true)
  addEventListener('pointerdown', () => (byKeys = false), true)
  const stay = (event: FocusEvent) => {
    if (byKeys && (event.target as Element).matches('input[readonly]')) event.stopPropagation()
  }
  document.addEventListener('focus', stay, true)
}

export function acceptMouseAndKeys() {
  addEventListener('keydown', pressByKey)
  stayByKeys()
  returnToButton()
  if (!('ontouchstart' in window)) void emulateTouch()
}
