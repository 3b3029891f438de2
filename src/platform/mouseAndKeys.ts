/** For people who have no finger on the screen: Vant's components know touch alone. */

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

/** Rows, tabs and menus that are no real buttons answer the keys of a button. */
function pressByKey(event: KeyboardEvent) {
  const target = event.target as HTMLElement
  if (event.key !== 'Enter' && event.key !== ' ') return
  if (!target.matches('div[role][tabindex="0"], span[role][tabindex="0"]')) return
  event.preventDefault()
  target.click()
}

export function acceptMouseAndKeys() {
  addEventListener('keydown', pressByKey)
  if (!('ontouchstart' in window)) void emulateTouch()
}
