import { useTimers } from '@/platform/clock'

/** So long a finger rests before that means something. */
const LONG = 500

/** Listeners for an element that can be held: `<p v-bind="useLongPress(open)">`. */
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
    /** Some phones end a long press with a click, which is no tap: it would go to what has opened there. */
    onTouchend(event: Event) {
      if (wasHeld && event.cancelable) event.preventDefault()
    },
    /** So does a mouse. */
    onClickCapture(event: Event) {
      if (wasHeld) event.stopPropagation()
      wasHeld = false
    },
  }
}
