import type { PictureSize } from '@/state/configSrv'
import type { TagPlace } from './mediav2Srv'

/** Where tags stand on a picture, in units of which 750 make its width. */

const WIDTH = 750
/** So far from an edge a tag is seen whole. */
const EDGE = 40

const heightOf = ({ width, height }: PictureSize) => (WIDTH * height) / (width || 1)

/** How far below the top edge of the picture a tag stands. */
export const fromTop = (size: PictureSize, { y }: TagPlace) => heightOf(size) + y

/**
 * The place so far from the left and the top edge, or the next one at which a tag stands inside. Of a tall
 * picture only so much is `seen` while it gets its tags.
 */
export function placeAt(size: PictureSize, x: number, top: number, seen = Infinity): TagPlace {
  const within = (value: number, most: number) =>
    Math.round(Math.max(Math.min(value, most - EDGE), EDGE))
  const height = heightOf(size)
  return { x: within(x, WIDTH), y: within(top, Math.min(height, seen)) - Math.round(height) }
}

/** Whether there is more room for the name of a tag on its left. */
export const isRight = ({ x }: TagPlace) => x > WIDTH / 2
