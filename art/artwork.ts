import { disc, emoji as drawEmoji, box, svg, symbol, type Gradient } from './shapes'

/**
 * How a photo shows its thing: `near` is large and off the middle, `many` has more of the same behind it, smaller
 * and out of focus.
 */
export type View = 'near' | 'many'

/** Soft two-colour grounds, light at the top left. */
export const palettes = {
  sky: ['#b7e4ff', '#9aa8ff'],
  mint: ['#c9f2d6', '#8fd6c4'],
  lilac: ['#d9c6ff', '#ffb3d9'],
  blush: ['#ffd0d8', '#c7b8ff'],
  peach: ['#ffd9a0', '#ff9aa2'],
  honey: ['#ffe59a', '#ffc46b'],
} as const satisfies Record<string, Gradient>

export type Palette = keyof typeof palettes

export const paletteNames = Object.keys(palettes) as Palette[]

/** A number that is always the same for the same text. */
function fingerprint(text: string): number {
  let hash = 7
  for (const character of text) hash = (hash * 31 + character.codePointAt(0)!) % 1_000_003
  return hash
}

export interface Artwork {
  /** Name in the Fluent emoji set, such as `birthday-cake`. */
  emoji: string
  /** Without one, the emoji's name chooses: the same emoji always gets the same colours. */
  palette?: Palette
  width?: number
  height?: number
  /** Size of the emoji, as a part of the shorter side. */
  scale?: number
  /** Where across the picture the emoji stands, from 0 to 1. */
  at?: number
  /** As in a photo; without it the emoji stands alone in the middle. */
  view?: View
}

/** A soft light from above. */
const LIGHT =
  '<radialGradient id="light" cx=".4" cy="0" r=".9"><stop stop-color="#fff" stop-opacity=".5"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>'

/** What a thing of this size throws on the floor under it. */
const floorShadow = (x: number, y: number, size: number) =>
  '<radialGradient id="floor"><stop stop-color="#3a2c52" stop-opacity=".34"/><stop offset="1" stop-color="#3a2c52" stop-opacity="0"/></radialGradient>' +
  `<ellipse cx="${x}" cy="${y}" rx="${size * 0.4}" ry="${size * 0.075}" fill="url(#floor)"/>`

/** Where more of the same stands behind a thing: across, down, its size, and how it is turned. */
const BEHIND = [
  [0.5, 0.07, 0.27, 6],
  [0.13, 0.17, 0.36, -12],
  [0.89, 0.2, 0.38, 12],
  [0.01, 0.53, 0.36, 8],
  [1, 0.6, 0.33, -8],
  [0.2, 0.9, 0.42, -6],
  [0.8, 0.94, 0.46, 10],
] as const

/** More of the same, as a lens shows what is further away. */
function crowd(emoji: string, width: number, height: number): string {
  const side = Math.min(width, height)
  const things = BEHIND.map(([x, y, size, turn]) =>
    drawEmoji(emoji, x * width, y * height, size * side, turn),
  )
  return `<filter id="far"><feGaussianBlur stdDeviation="${side * 0.012}"/></filter><g filter="url(#far)" opacity=".8">${things.join('')}</g>`
}

/** SVG text of a sample picture: an emoji on a soft gradient. Throws when there is no such emoji. */
export function artwork({
  emoji,
  palette,
  width = 600,
  height = 600,
  view,
  scale = view === 'near' ? 0.86 : view ? 0.64 : 0.56,
  at,
}: Artwork): string {
  const seed = fingerprint(emoji)
  const x = width * (at ?? (view === 'near' ? (seed & 4 ? 0.66 : 0.34) : 0.5))
  const y = height * (view ? 0.54 : 0.5)
  const ground = palettes[palette ?? paletteNames[seed % paletteNames.length]!]
  const side = Math.min(width, height)
  const size = side * scale
  // Two pale discs give the ground some depth; which corners they take follows from the emoji too.
  const [left, right] = seed & 8 ? [0, width] : [width, 0]
  return svg(
    width,
    height,
    box(0, 0, width, height, 0, ground),
    disc(left, height, side * 0.52, '#fff', 0.16),
    disc(right, 0, side * 0.3, '#fff', 0.2),
    LIGHT,
    box(0, 0, width, height, 0, 'url(#light)'),
    view === 'many' ? crowd(emoji, width, height) : '',
    floorShadow(x, y + size * 0.47, size),
    drawEmoji(emoji, x, y, size),
  )
}

/** SVG text of a plain interface symbol, such as `house` or `house-fill`, in one colour. */
export function icon(name: string, color: string, size = 96): string {
  return svg(size, size, symbol(name, size / 2, size / 2, size, color))
}
