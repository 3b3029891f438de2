import type { PictureSize } from '@/state/configSrv'
import type { TagPlace } from './mediav2Srv'

/** Where tags stand on a picture, in units of which 750 make its width. */

const WIDTH = 750
/** So far from an edge a tag is seen whole. */
const EDGE = 40
/** So far below or above one another tags don't cover each other. */
const ROW = 100
const STEP = 10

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

/** The place for one more tag: the next one below or above the wanted one that is free, or else the freest. */
export function freePlace(
  size: PictureSize,
  wanted: TagPlace,
  others: readonly TagPlace[],
  seen = Infinity,
): TagPlace {
  const from = fromTop(size, wanted)
  const steps = Math.ceil(Math.min(heightOf(size), seen) / STEP)
  const ways = Array.from({ length: steps }, (_, index) => [index * STEP, -index * STEP]).flat()
  const places = ways.map((down) => placeAt(size, wanted.x, from + down, seen))
  const room = ({ y }: TagPlace) => Math.min(ROW, ...others.map((other) => Math.abs(other.y - y)))
  const most = Math.max(...places.map(room))
  return places.find((place) => room(place) === most) ?? wanted
}

/** Tags that have come to lie on one another, as on a lower picture, move apart. */
export function movedApart(
  size: PictureSize,
  places: readonly TagPlace[],
  seen = Infinity,
): TagPlace[] {
  const apart: TagPlace[] = []
  for (const place of places) {
    const isCovered = apart.some(
      ({ x, y }) => Math.abs(x - place.x) < EDGE && Math.abs(y - place.y) < EDGE,
    )
    apart.push(isCovered ? freePlace(size, place, apart, seen) : place)
  }
  return apart
}

/** Whether there is more room for the name of a tag on its left. */
export const isRight = ({ x }: TagPlace) => x > WIDTH / 2
