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
  /** Of two columns as long as each other, the one that takes the next card. */
  first?: 0 | 1
  /** Height of what stands under each picture, in widths of a column. */
  below?: number
}

/**
 * Places cards in two columns, each under the one that is shorter at that moment. More cards never move
 * those before them.
 */
export function twoColumns(
  sizes: readonly PictureSize[],
  { first = 0, below = 0 }: Options = {},
): [Placed[], Placed[]] {
  const columns: [Placed[], Placed[]] = [[], []]
  const lengths: [number, number] = [0, 0]
  sizes.forEach(({ width, height }, index) => {
    const [left, right] = lengths
    const column = left === right ? first : left < right ? 0 : 1
    columns[column].push({ index, top: lengths[column] })
    lengths[column] += height / width + below + GAP
  })
  return columns
}
