/** A finger that only taps moves less than this. */
const STILL = 4

type Moved = (right: number, down: number) => void

/**
 * Listeners for an element that can be drawn over the screen. `begin` is called when a finger touches it, and
 * gives who hears how far the finger is from there. What was moved is not tapped.
 */
export function useDrag(begin: () => Moved) {
  let touch: { x: number; y: number; moved: Moved } | undefined
  let moves = false
  const lift = () => void (touch = undefined)

  return {
    onPointerdown({ clientX: x, clientY: y }: PointerEvent) {
      touch = { x, y, moved: begin() }
      moves = false
    },
    onPointermove({ clientX, clientY, pointerId, currentTarget }: PointerEvent) {
      if (!touch) return
      const [right, down] = [clientX - touch.x, clientY - touch.y]
      if (!moves && Math.hypot(right, down) < STILL) return
      // Also when the finger is faster than the element.
      if (!moves) (currentTarget as Element).setPointerCapture(pointerId)
      moves = true
      touch.moved(right, down)
    },
    onPointerup: lift,
    onPointercancel: lift,
    /** What lies under it, such as a row of pages, stays where it is. */
    onTouchstart: (event: Event) => event.stopPropagation(),
    onClickCapture(event: Event) {
      if (moves) event.stopPropagation()
      moves = false
    },
  }
}
