/** A list with a value put into it, or taken out: the chips that are chosen after a tap. */
export const toggled = <Value>(list: readonly Value[], value: Value): Value[] =>
  list.includes(value) ? list.filter((other) => other !== value) : [...list, value]
