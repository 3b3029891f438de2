import { palettes, type Palette } from './artwork'
import { coin, mark } from './brand'
import type { Picture } from './kinds'
import { box, disc, emoji, line, svg, symbol, turned } from './shapes'

/** Backgrounds and frames into which the app puts its own content. */

/**
 * Draws the header of an order list. It has two link areas on the right: coins above, cards below. The page adds their
 * labels.
 */
export function orderHead(palette: Palette, picture: string, small: string): Picture {
  return () =>
    svg(
      750,
      300,
      box(0, 0, 750, 300, 0, palettes[palette]),
      disc(200, 150, 190, '#fff', 0.16),
      disc(200, 150, 134, '#fff', 0.2),
      emoji(picture, 200, 150, 164),
      emoji(small, 352, 72, 64, 10),
      emoji('sparkles', 56, 76, 52),
      box(456, 36, 258, 76, 38, '#fff', 0.62),
      coin(496, 74, 56),
      symbol('caret-right-bold', 682, 74, 28, '#6b6470'),
      box(456, 128, 258, 136, 24, '#fff', 0.62),
      turned(-8, 518, 196, box(470, 160, 92, 66, 10, palettes.sky)),
      turned(
        8,
        518,
        196,
        box(478, 164, 92, 66, 10, ['#ffb3a0', '#ff8fa8']),
        emoji('crown', 524, 196, 42),
      ),
      symbol('caret-right-bold', 682, 196, 28, '#6b6470'),
    )
}

/** Background of the header of a profile page. */
export const pageHead: Picture = () =>
  svg(
    750,
    520,
    box(0, 0, 750, 520, 0, ['#ffe9a6', '#ffc9a3']),
    disc(640, 90, 260, '#fff', 0.16),
    disc(640, 90, 160, '#fff', 0.18),
    disc(60, 470, 200, '#fff', 0.16),
    `<g opacity=".5">${mark(640, 96, 190, '#fff', '#fff0')}</g>`,
  )

/** A phone with a transparent screen: the picture of the day shows through. */
export const phone: Picture = () =>
  svg(
    400,
    820,
    `<path fill-rule="evenodd" fill="#313131" d="M56 0H344A56 56 0 0 1 400 56V764A56 56 0 0 1 344 820H56A56 56 0 0 1 0 764V56A56 56 0 0 1 56 0ZM56 16A40 40 0 0 0 16 56V764A40 40 0 0 0 56 804H344A40 40 0 0 0 384 764V56A40 40 0 0 0 344 16Z"/>`,
    box(140, 30, 120, 26, 13, '#313131'),
  )

export const phoneGround: Picture = () =>
  svg(
    560,
    860,
    box(40, 60, 480, 740, 80, palettes.lilac, 0.55),
    disc(90, 130, 60, '#ffd300', 0.7),
    disc(490, 730, 78, '#9aa8ff', 0.5),
  )

/** Frame of the video, which plays at (90, 110) and measures 570 × 295. */
export const videoStage: Picture = () =>
  svg(
    750,
    506,
    line('M300 62L250 14M450 62L500 14', '#6f66a8', 10),
    disc(250, 14, 12, '#ffd300'),
    disc(500, 14, 12, '#ffd300'),
    box(190, 440, 90, 54, 20, '#6f66a8'),
    box(470, 440, 90, 54, 20, '#6f66a8'),
    box(44, 58, 662, 400, 52, palettes.blush),
    box(78, 98, 594, 319, 22, '#fff'),
    disc(340, 437, 7, '#fff'),
    disc(375, 437, 7, '#ffd300'),
    disc(410, 437, 7, '#fff'),
  )

/** Back of a card in the lucky draw. */
export const drawBack: Picture = () =>
  svg(
    300,
    420,
    box(0, 0, 300, 420, 28, ['#ffd84a', '#ffab2e']),
    `<rect x="18" y="18" width="264" height="384" rx="18" fill="none" stroke="#fff" stroke-width="4" opacity=".7"/>`,
    disc(150, 210, 100, '#fff', 0.26),
    mark(150, 212, 156),
  )

export function drawFace(palette: Palette, picture: string): Picture {
  return () =>
    svg(
      300,
      420,
      box(0, 0, 300, 420, 28, palettes[palette]),
      box(18, 18, 264, 384, 18, '#fff', 0.82),
      emoji(picture, 150, 200, 160),
      emoji('sparkles', 62, 74, 50),
      emoji('sparkles', 238, 346, 50),
    )
}

/** Highlight of the first row of a ranking. The text of the row shows through. */
export const firstRow: Picture = () =>
  svg(
    750,
    100,
    `<linearGradient id="light"><stop stop-color="#ffd300" stop-opacity=".42"/><stop offset="1" stop-color="#ffd300" stop-opacity="0"/></linearGradient>`,
    box(0, 0, 750, 100, 16, 'url(#light)'),
  )

/** Background of a short label, such as an issue number. */
export const ribbon: Picture = () =>
  svg(
    280,
    80,
    `<path d="M0 0H280L254 40L280 80H0Z" fill="#ffd300"/>`,
    box(0, 0, 12, 80, 0, '#f0a800'),
  )
