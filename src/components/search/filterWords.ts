/** What a filter is set to, in the words that stand in the place of its title. */

interface Choice {
  id: number | string
  name: string
}

export const namesOf = (choices: readonly Choice[], chosen: readonly Choice['id'][]): string =>
  choices
    .filter(({ id }) => chosen.includes(id))
    .map(({ name }) => name)
    .join('、')

/** Between two sums as they were typed, of which either may be missing. */
export function rangeOf(least: string, most: string): string {
  if (least && most) return `${least}-${most}`
  if (least) return `${least}以上`
  return most && `${most}以内`
}
