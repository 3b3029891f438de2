import { useTimers } from '@/platform/clock'

/** Milliseconds after which a touch counts as a long press. */
const LONG = 500

/** Returns listeners for an element with a long press: `<p v-bind="useLongPress(open)">`. */
export function useLongPress(held: () => void) {
  const { after } = useTimers()
  let rests: object | undefined
  let wasHeld = false
  const lift = () => void (rests = undefined)

  return {
    onPointerdown() {
      const touch = (rests = {})
      wasHeld = false
      after(LONG, () => {
        if (rests !== touch) return
        wasHeld = true
        held()
      })
    },
    onPointermove: lift,
    onPointerup: lift,
    onPointercancel: lift,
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
