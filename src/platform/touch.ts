/** Where an element stood when a finger touched it: what was around it, the nearest first. */
const places = new WeakMap<EventTarget, EventTarget[]>()

const isThere = (place: EventTarget) => place instanceof Node && place.isConnected

function goOn({ type, target, touches, targetTouches, changedTouches }: TouchEvent) {
  if (isThere(target!)) return
  const fingers = { touches, targetTouches, changedTouches }
  const event = Object.assign(new Event(type, { bubbles: true }), fingers)
  places.get(target!)?.find(isThere)?.dispatchEvent(event)
}

/**
 * A finger may rest on something that goes, such as a placeholder when the content comes. The browser tells
 * only that element how the touch goes on; here, what was around it hears it, too: else a page that was being
 * pulled down hangs there.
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
