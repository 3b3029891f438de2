/**
 * Returns why a typed text is too long, or `undefined` if it isn't. `name` is the name of its field. An emoji counts as
 * one character.
 */
export const lengthObstacle = (typed: string, most: number, name: string): string | undefined =>
  [...typed.trim()].length > most ? `${name}不能超过${most}字` : undefined
