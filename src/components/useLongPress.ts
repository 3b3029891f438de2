import { useTimers } from '@/platform/clock'
import { SLIP } from '@/platform/touch'

/** Milliseconds after which a touch counts as a long press. */
const LONG = 500

/** Returns listeners for an element with a long press: `<p v-bind="useLongPress(open)">`. */
export function useLongPress(held: () => void) {
  const { after } = useTimers()
  let rests: { x: number; y: number } | undefined
  let wasHeld = false
  const lift = () => void (rests = undefined)

  return {
    onPointerdown({ clientX: x, clientY: y }: PointerEvent) {
      const touch = (rests = { x, y })
      wasHeld = false
      after(LONG, () => {
        if (rests !== touch) return
        wasHeld = true
        held()
      })
    },
    onPointermove({ clientX, clientY }: PointerEvent) {
      if (rests && Math.hypot(clientX - rests.x, clientY - rests.y) > SLIP) lift()
    },
    onPointerup: lift,
    onPointercancel: lift,
    /** Only a mouse leaves the element while it is pressed. Its release is then reported elsewhere. */
    onPointerleave: lift,
    onContextmenu: (event: Event) => event.preventDefault(),
    /** Some phones end a long press with a click. It would hit the popup that has just opened there. */
    onTouchend(event: Event) {
      if (wasHeld && event.cancelable) event.preventDefault()
    },
    /** A mouse also ends a long press with a click. */
    onClickCapture(event: Event) {
      if (wasHeld) event.stopPropagation()
      wasHeld = false
    },
  }
}
