import type { PictureSize } from '@/state/configSrv'

export interface Placed {
  /** Position of the card in its list. */
  index: number
  /** Where it begins, in widths of a column. */
  top: number
}

/** The gap between two cards. */
const GAP = 0.06

interface Options {
  /** How many columns there are. */
  count?: number
  /** Of columns as long as each other, the one that takes the next card. */
  first?: number
  /** Height of what stands under each picture, in widths of a column. */
  below?: number
}

/**
 * Places cards in columns, each under the one that is the shortest at that moment. More cards never move
 * those before them.
 */
export function inColumns(
  sizes: readonly PictureSize[],
  { count = 2, first = 0, below = 0 }: Options = {},
): Placed[][] {
  const columns = Array.from({ length: count }, (): Placed[] => [])
  const lengths = columns.map(() => 0)
  sizes.forEach(({ width, height }, index) => {
    const shortest = Math.min(...lengths)
    const column = lengths[first] === shortest ? first : lengths.indexOf(shortest)
    columns[column]!.push({ index, top: shortest })
    lengths[column] = shortest + height / width + below + GAP
  })
  return columns
}
