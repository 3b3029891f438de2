import { artwork, icon, palettes, type Palette } from './artwork'
import { box, disc, emoji, svg, symbol, turned } from './shapes'

/** Templates for the small pictures of the app, so that pictures of one kind look alike. */

/** Returns the SVG of a picture. Called only when the file has to be written. */
export type Picture = () => string

/** Status colours, the same as in the app. */
const tones = {
  good: '#18a66a',
  bad: '#f0483e',
  info: '#4c83d6',
  waiting: '#f09a1a',
  quiet: '#8d8d99',
  gold: '#f5b800',
} as const

type Tone = keyof typeof tones

/** Draws an icon of the tab bar: outlined, or filled for the open tab. */
export function tab(name: string, state?: 'open'): Picture {
  return () => (state ? icon(`${name}-fill`, tones.gold, 108) : icon(name, '#66666f', 108))
}

/** Draws an emoji on a transparent background. */
export function plain(name: string, size = 144): Picture {
  return () => svg(size, size, emoji(name, size / 2, size / 2, size * 0.96))
}

/** Draws an emoji on a full background, for places that crop the picture to their own shape. */
export function sample(name: string, palette: Palette, width = 480, height = width): Picture {
  return () => artwork({ emoji: name, palette, width, height })
}

/** Draws an emoji on a rounded tile, for menu entries and thumbnails. */
export function tile(name: string, palette: Palette, size = 192): Picture {
  return () =>
    svg(
      size,
      size,
      box(0, 0, size, size, size * 0.24, palettes[palette]),
      emoji(name, size / 2, size / 2, size * 0.62),
    )
}

/** Draws the illustration of an empty page: one large emoji with one or two small ones. */
export function scene(name: string, left = 'sparkles', right?: string): Picture {
  return () =>
    svg(
      400,
      400,
      disc(200, 196, 164, '#8f93b8', 0.1),
      disc(50, 78, 11, '#8f93b8', 0.16),
      disc(356, 300, 15, '#8f93b8', 0.14),
      `<ellipse cx="200" cy="338" rx="122" ry="14" fill="#5b5f80" opacity=".14"/>`,
      emoji(name, 200, 208, 226),
      emoji(left, 50, 160, 58, -10),
      right ? emoji(right, 350, 104, 62, 10) : disc(350, 104, 12, '#ffd300', 0.8),
    )
}

/** Draws a status stamp for a card. It is readable on any picture. */
export function stamp(name: string, tone: Tone): Picture {
  const color = tones[tone]
  const ring = (radius: number, width: number, dashes = '') =>
    `<circle cx="120" cy="120" r="${radius}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-dasharray="${dashes}"/>`
  return () =>
    svg(
      240,
      240,
      turned(
        -14,
        120,
        120,
        disc(120, 120, 112, '#fff', 0.88),
        ring(106, 8),
        ring(88, 4, '3 11'),
        symbol(`${name}-bold`, 120, 120, 104, color),
      ),
    )
}

/** Draws a small round badge, for use next to a name or in the corner of a picture. */
export function badge(name: string, color: Tone | `#${string}`): Picture {
  const fill = color in tones ? tones[color as Tone] : color
  return () => svg(96, 96, disc(48, 48, 46, fill), symbol(`${name}-fill`, 48, 48, 58, '#fff'))
}

/** Draws a wide banner with its emoji on the right. The app writes its text on the left. */
export function banner(palette: Palette, names: string[], height = 300): Picture {
  const middle = 750 - height * 0.52
  return () =>
    svg(
      750,
      height,
      box(0, 0, 750, height, 0, palettes[palette]),
      disc(middle, height * 0.5, height * 0.48, '#fff', 0.2),
      disc(middle, height * 0.5, height * 0.36, '#fff', 0.22),
      disc(0, height, height * 0.4, '#fff', 0.14),
      ...names.map((name, index) =>
        index
          ? emoji(
              name,
              middle - height * (0.2 + index * 0.42),
              height * (index % 2 ? 0.72 : 0.32),
              height * 0.28,
              -8,
            )
          : emoji(name, middle, height * 0.5, height * 0.56),
      ),
    )
}

/** Draws a dashed placeholder for a picture that is still to be added. */
export function slot(name: string, color = '#b9bac6', width = 240, height = 240): Picture {
  return () =>
    svg(
      width,
      height,
      `<rect x="3" y="3" width="${width - 6}" height="${height - 6}" rx="24" fill="#f5f5f7" stroke="${color}" stroke-width="3" stroke-dasharray="10 9"/>`,
      symbol(name, width / 2, height / 2, height * 0.36, color),
    )
}
