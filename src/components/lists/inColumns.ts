import type { PictureSize } from '@/state/configSrv'

export interface Placed {
  /** Position of the card in the list. */
  index: number
  /** Distance from the top, in column widths. */
  top: number
}

/** Gap between two cards, in column widths. */
const GAP = 0.06

interface Options {
  /** Number of columns. */
  count?: number
  /** Column that gets the next card when several are equally long. */
  first?: number
  /** Height of the content below each picture, in column widths. */
  below?: number
}

/** Places each card in the column that is the shortest so far. Adding cards never moves earlier ones. */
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
