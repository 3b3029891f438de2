import { disc, emoji as drawEmoji, box, svg, symbol, type Gradient } from './shapes'

/**
 * How an object appears in a sample photo. `near`: large and off-centre. `many`: with smaller, blurred copies of it in
 * the background.
 */
export type View = 'near' | 'many'

/** Soft two-colour gradients, lighter at the top left. */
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

/** Returns a small hash, so that the same text always gets the same variation. */
function fingerprint(text: string): number {
  let hash = 7
  for (const character of text) hash = (hash * 31 + character.codePointAt(0)!) % 1_000_003
  return hash
}

export interface Artwork {
  /** Name in the Fluent emoji set, such as `birthday-cake`. */
  emoji: string
  /** Derived from the emoji's name if omitted, so the same emoji always gets the same colours. */
  palette?: Palette
  width?: number
  height?: number
  /** Size of the emoji relative to the shorter side of the picture. */
  scale?: number
  /** Horizontal centre of the emoji, from 0 (left) to 1 (right). */
  at?: number
  /** Composition like a photo. If omitted, the emoji stands alone in the centre. */
  view?: View
}

const LIGHT =
  '<radialGradient id="light" cx=".4" cy="0" r=".9"><stop stop-color="#fff" stop-opacity=".5"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>'

/** Draws the shadow of an object of this size on the floor. */
const floorShadow = (x: number, y: number, size: number) =>
  '<radialGradient id="floor"><stop stop-color="#3a2c52" stop-opacity=".34"/><stop offset="1" stop-color="#3a2c52" stop-opacity="0"/></radialGradient>' +
  `<ellipse cx="${x}" cy="${y}" rx="${size * 0.4}" ry="${size * 0.075}" fill="url(#floor)"/>`

/** Background copies of the object: x, y and size relative to the picture, and rotation in degrees. */
const BEHIND = [
  [0.5, 0.07, 0.27, 6],
  [0.13, 0.17, 0.36, -12],
  [0.89, 0.2, 0.38, 12],
  [0.01, 0.53, 0.36, 8],
  [1, 0.6, 0.33, -8],
  [0.2, 0.9, 0.42, -6],
  [0.8, 0.94, 0.46, 10],
] as const

/** Draws the blurred copies in the background. */
function crowd(emoji: string, width: number, height: number): string {
  const side = Math.min(width, height)
  const things = BEHIND.map(([x, y, size, turn]) =>
    drawEmoji(emoji, x * width, y * height, size * side, turn),
  )
  return `<filter id="far"><feGaussianBlur stdDeviation="${side * 0.012}"/></filter><g filter="url(#far)" opacity=".8">${things.join('')}</g>`
}

/** Returns the SVG of a sample picture: an emoji on a soft gradient. Throws if the emoji doesn't exist. */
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
  // Two pale discs add depth to the background. The emoji also decides which corners they take.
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

/** Returns the SVG of an interface symbol, such as `house` or `house-fill`, in one colour. */
export function icon(name: string, color: string, size = 96): string {
  return svg(size, size, symbol(name, size / 2, size / 2, size, color))
}
