import { palettes } from './artwork'
import { SUN, coin, mark } from './brand'
import type { Picture } from './kinds'
import { box, card, disc, emoji, line, svg, symbol, turned } from './shapes'

/** Pictures of the star communities: marks on posts, and guides. */

const GREY = '#e4e6ee'

/** Marks a picture as the poster's own work. Readable in any corner. */
export const ownWork: Picture = () =>
  svg(
    262,
    160,
    box(20, 28, 222, 104, 52, '#26262b', 0.66),
    symbol('paint-brush-fill', 88, 80, 66, '#ffd300'),
    symbol('seal-check-fill', 172, 80, 66, '#fff'),
  )

/** Marks an outstanding picture. */
export const excellent: Picture = () =>
  svg(
    120,
    120,
    `<path d="M0 0H120L0 120Z" fill="#ffc400"/>`,
    symbol('crown-fill', 38, 38, 56, '#fff'),
  )

/** Corner mark of goods that are sold for charity. */
export const charityCorner: Picture = () =>
  svg(
    140,
    140,
    `<path d="M0 0H140L0 140Z" fill="#ff6b81"/>`,
    symbol('hand-heart-fill', 44, 44, 66, '#fff'),
  )

/** Draws the mark at the edge of the screen towards which a case is swiped. */
export function edge(side: 'left' | 'right', name: string, color: string): Picture {
  return () =>
    svg(
      88,
      200,
      box(side === 'left' ? -60 : 0, 0, 148, 200, 60, color),
      symbol(name, 44, 100, 56, '#fff'),
    )
}

/** Explains how to vote on a case: swipe the card to the left or to the right. */
export const swipeGuide: Picture = () =>
  svg(
    690,
    560,
    turned(-14, 190, 300, box(90, 130, 220, 310, 26, '#fff', 0.55)),
    turned(14, 500, 300, box(380, 130, 220, 310, 26, '#fff', 0.55)),
    card(225, 90, 240, 340, 28),
    box(249, 114, 192, 170, 18, palettes.sky),
    emoji('framed-picture', 345, 199, 110),
    box(249, 310, 150, 18, 9, GREY),
    box(249, 346, 110, 18, 9, GREY),
    disc(84, 260, 54, '#f0483e'),
    symbol('thumbs-down-fill', 84, 260, 62, '#fff'),
    disc(606, 260, 54, '#18a66a'),
    symbol('thumbs-up-fill', 606, 260, 62, '#fff'),
    emoji('backhand-index-pointing-up', 350, 470, 130),
    symbol('arrow-left-bold', 222, 484, 64, '#fff'),
    symbol('arrow-right-bold', 470, 484, 64, '#fff'),
  )

/** Invites the user to join a first star. The app puts its button over the plus sign: 190 × 216 at (260, 720). */
export const firstStar: Picture = () =>
  svg(
    750,
    1044,
    disc(375, 400, 330, '#ffd300', 0.1),
    disc(375, 400, 236, '#ffd300', 0.14),
    mark(375, 400, 320, '#ffd300', '#f0a800'),
    ...(
      [
        ['microphone', 150, 210, 'sky'],
        ['guitar', 604, 230, 'blush'],
        ['clapper-board', 112, 500, 'mint'],
        ['bouquet', 640, 512, 'peach'],
      ] as const
    ).map(
      ([picture, x, y, palette]) => disc(x, y, 74, palettes[palette]) + emoji(picture, x, y, 90),
    ),
    disc(375, 828, 74, SUN),
    symbol('plus-bold', 375, 828, 76, '#313131'),
  )

/** The steps of an author: draw, submit, get certified, earn coins. */
export const makersRoad: Picture = () =>
  svg(
    750,
    2012,
    box(0, 0, 750, 2012, 0, '#fff8e0'),
    line(
      'M220 330C640 480 640 640 530 760S120 1060 220 1240S640 1500 530 1690',
      '#ffd84a',
      16,
      'stroke-dasharray="2 40"',
    ),
    ...(
      [
        ['artist-palette', 230, 300, 'sky'],
        ['outbox-tray', 520, 760, 'lilac'],
        ['trophy', 230, 1230, 'mint'],
      ] as const
    ).map(
      ([picture, x, y, palette]) =>
        disc(x, y, 190, '#fff') + disc(x, y, 166, palettes[palette]) + emoji(picture, x, y, 190),
    ),
    disc(520, 1690, 190, '#fff'),
    coin(520, 1690, 330),
    emoji('sparkles', 560, 240, 110),
    emoji('paintbrush', 150, 730, 130),
    emoji('red-heart', 590, 1200, 100, 10),
    emoji('wrapped-gift', 160, 1720, 140, -8),
  )
