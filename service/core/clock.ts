/** The service's clock; the operator can move it. */
let ahead = 0

export const now = () => Date.now() + ahead
export const seconds = () => Math.floor(now() / 1000)
export const clockAhead = () => ahead

export function moveClock(milliseconds: number) {
  ahead += milliseconds
}

export function resetClock() {
  ahead = 0
}
