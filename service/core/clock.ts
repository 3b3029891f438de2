/** The service's clock; the operator can move it. */
let ahead = 0

export const now = () => Date.now() + ahead
export const seconds = () => Math.floor(now() / 1000)
export const clockAhead = () => ahead

export function moveClock(seconds: number) {
  ahead += seconds * 1000
}

export function resetClock() {
  ahead = 0
}

const duties: (() => void)[] = []

/** What time does, such as ending an auction: the work looks for all that has come due. */
export const onTime = (work: () => void) => void duties.push(work)

/** Nobody sees or changes the records before everything that has come due is done. */
export const catchUp = () => duties.forEach((work) => work())
