import { SLIP } from './touch'

type Moved = (right: number, down: number) => void

/**
 * Returns listeners for a draggable element. `begin` is called when a finger touches it, and returns the function that
 * receives the finger's distance from there. A drag doesn't count as a tap.
 */
export function useDrag(begin: () => Moved) {
  let touch: { x: number; y: number; moved: Moved } | undefined
  let moves = false
  const lift = () => void (touch = undefined)

  /** A pinch isn't a drag, even if only one of its fingers is on the element. The element returns. */
  function endAtPinch({ touches }: TouchEvent) {
    if (touches.length < 2) return
    touch?.moved(0, 0)
    lift()
  }

  return {
    onPointerdown({ clientX: x, clientY: y, isPrimary }: PointerEvent) {
      if (!isPrimary) return
      touch = { x, y, moved: begin() }
      moves = false
    },
    onPointermove({ clientX, clientY, pointerId, currentTarget }: PointerEvent) {
      if (!touch) return
      const [right, down] = [clientX - touch.x, clientY - touch.y]
      if (!moves && Math.hypot(right, down) <= SLIP) return
      // Keeps receiving events if the finger moves faster than the element.
      if (!moves) (currentTarget as Element).setPointerCapture(pointerId)
      moves = true
      touch.moved(right, down)
    },
    onPointerup: lift,
    onPointercancel: lift,
    onTouchstart(event: TouchEvent) {
      // Content below the element must not scroll or swipe with it.
      event.stopPropagation()
      endAtPinch(event)
    },
    onTouchmovePassive: endAtPinch,
    onClickCapture(event: Event) {
      if (moves) event.stopPropagation()
      moves = false
    },
  }
}
