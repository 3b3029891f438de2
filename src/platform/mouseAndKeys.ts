/** Mouse and keyboard support. Vant's components only react to touch. */

import { returnToButton } from './focus'
import { SLIP } from './touch'

/** Lets the user drag with the mouse as with a finger. The click at the end of a drag is ignored. */
async function emulateTouch() {
  // @ts-expect-error The package has no types.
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
  // A click made with the keyboard has no `detail`.
  addEventListener('click', (event) => drawn && event.detail && stop(event), true)
}

/**
 * Lets Enter and Space press rows, tabs and menus that are not native buttons, and fields that open a picker. A
 * checkbox only reacts to Space, and Enter submits its form, as usual in browsers.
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
 * Vant removes the focus from read-only fields, so that phones don't open their keyboard. Keyboard users need that
 * focus, so the field keeps it for them.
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
