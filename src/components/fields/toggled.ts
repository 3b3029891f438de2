/** Returns the list with a value added, or removed if it was there. Used for chips that a tap selects. */
export const toggled = <Value>(list: readonly Value[], value: Value): Value[] =>
  list.includes(value) ? list.filter((other) => other !== value) : [...list, value]
