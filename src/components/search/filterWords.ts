/** Texts that describe the active filters, shown in place of a panel's title. */

interface Choice {
  id: number | string
  name: string
}

export const namesOf = (choices: readonly Choice[], chosen: readonly Choice['id'][]): string =>
  choices
    .filter(({ id }) => chosen.includes(id))
    .map(({ name }) => name)
    .join('、')

/** Describes a range of amounts as typed. Either end may be empty. */
export function rangeOf(least: string, most: string): string {
  if (least && most) return `${least}-${most}`
  if (least) return `${least}以上`
  return most && `${most}以内`
}
