/** Distance (px) that a finger or mouse may move while it taps or rests. */
export const SLIP = 10

/** Ancestors of each touched element at the start of the touch, the nearest first. */
const places = new WeakMap<EventTarget, EventTarget[]>()

const isThere = (place: EventTarget) => place instanceof Node && place.isConnected

function goOn({ type, target, touches, targetTouches, changedTouches }: TouchEvent) {
  if (isThere(target!)) return
  const fingers = { touches, targetTouches, changedTouches }
  const event = Object.assign(new Event(type, { bubbles: true }), fingers)
  places.get(target!)?.find(isThere)?.dispatchEvent(event)
}

/**
 * Lets touches continue after the touched element was removed, such as a placeholder that the content has replaced. The
 * browser sends the remaining events to the removed element only. They are forwarded to its nearest remaining ancestor:
 * a page that is being pulled down would hang without them.
 */
export function followTouches() {
  const options = { capture: true, passive: true }
  const touched = (event: TouchEvent) => {
    const target = event.target!
    places.set(target, event.composedPath())
    for (const type of ['touchmove', 'touchend', 'touchcancel'] as const) {
      target.addEventListener(type, goOn as EventListener, options)
    }
  }
  addEventListener('touchstart', touched, options)
}
