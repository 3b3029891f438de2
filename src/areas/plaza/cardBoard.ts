/** The twelve cards of a lottery, of which a person turns one. */
export const CARDS = 12

/** Where the prize lay that somebody has missed: under any card but theirs. */
export function missedCard(turned: number): number {
  const card = Math.round(Math.random() * (CARDS - 1))
  if (card !== turned) return card
  return turned ? turned - 1 : 1
}
