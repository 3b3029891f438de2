/** The day of each month, starting with January, on which the next constellation begins. */
const FIRST_DAYS = [20, 19, 21, 21, 21, 22, 23, 23, 23, 23, 22, 22]

/**
 * Returns the number of the constellation for a birthday (2020-05-01), as in the configuration. 1 is 摩羯, which begins
 * in December.
 */
export function constellationOf(birthday: string): number {
  const [, month = 0, day = 0] = birthday.split('-').map(Number)
  return day < FIRST_DAYS[month - 1]! ? month : (month % 12) + 1
}
