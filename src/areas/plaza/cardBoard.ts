/** Number of cards in a lottery. The user turns one of them. */
export const CARDS = 12

/** Returns a random card under which the missed prize is shown, never the one that the user turned. */
export function missedCard(turned: number): number {
  const card = Math.round(Math.random() * (CARDS - 1))
  if (card !== turned) return card
  return turned ? turned - 1 : 1
}
