import type { PictureSize } from '@/state/configSrv'
import type { TagPlace } from './mediav2Srv'

/** Places of tags on a picture. One unit is 1/750 of the picture's width. */

const WIDTH = 750
/** Minimum distance from an edge at which a tag is fully visible. */
const EDGE = 40
/** Minimum vertical distance at which tags don't cover each other. */
const ROW = 100
const STEP = 10

const heightOf = ({ width, height }: PictureSize) => (WIDTH * height) / (width || 1)

/** Returns the distance of a tag from the top edge of the picture. */
export const fromTop = (size: PictureSize, { y }: TagPlace) => heightOf(size) + y

/**
 * Returns the place at this distance from the left and top edges, moved inside the picture if necessary. `seen` is the
 * visible height: a tall picture may be cut off while the user edits its tags.
 */
export function placeAt(size: PictureSize, x: number, top: number, seen = Infinity): TagPlace {
  const within = (value: number, most: number) =>
    Math.round(Math.max(Math.min(value, most - EDGE), EDGE))
  const height = heightOf(size)
  return { x: within(x, WIDTH), y: within(top, Math.min(height, seen)) - Math.round(height) }
}

/**
 * Returns a place for a new tag: the free one nearest to `wanted`, below or above it. If none is free, returns the one
 * with the most room.
 */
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

/** Moves tags apart that cover each other, for example after a change to a lower picture. */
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

/** Returns whether the tag is in the right half of the picture, where its name has more room on the left. */
export const isRight = ({ x }: TagPlace) => x > WIDTH / 2
