import { useTimers } from '@/platform/clock'

/** So long a finger rests before that means something. */
const LONG = 500

/** Listeners for an element that can be held: `<p v-bind="useLongPress(open)">`. */
export function useLongPress(held: () => void) {
  const { after } = useTimers()
  let rests: object | undefined
  const lift = () => void (rests = undefined)

  return {
    onPointerdown() {
      const touch = (rests = {})
      after(LONG, () => rests === touch && held())
    },
    onPointermove: lift,
    onPointerup: lift,
    onPointercancel: lift,
    onContextmenu: (event: Event) => event.preventDefault(),
  }
}
