import { SUN, coin, mark, name } from './brand'
import type { Picture } from './kinds'
import { box, disc, emoji, svg, type Gradient } from './shapes'

export const logo: Picture = () =>
  svg(
    512,
    512,
    box(0, 0, 512, 512, 116, SUN),
    disc(256, 256, 206, '#fff', 0.2),
    mark(256, 252, 366),
  )

export const favicon: Picture = () => svg(64, 64, mark(32, 31, 64, '#ffd300', '#f0a800'))

export const coinPicture: Picture = () => svg(192, 192, coin(96, 96, 186))

/** Logo and name side by side, shown below an advert. */
export const logoStrip: Picture = () =>
  svg(750, 200, mark(226, 98, 132, '#ffd300', '#f0a800'), name(458, 100, 72))

/** Draws the default avatar. */
export function nobody(ground: Gradient): Picture {
  return () =>
    svg(300, 300, box(0, 0, 300, 300, 0, ground), mark(150, 152, 206, '#fff', '#0000001c'))
}

/** Popup that offers a new version: a rocket above white space for the text. */
export const versionCard: Picture = () =>
  svg(
    600,
    800,
    box(0, 110, 600, 690, 40, '#fff'),
    `<path d="M0 150a40 40 0 0 1 40-40H560a40 40 0 0 1 40 40V290Q300 370 0 290Z" fill="#ffd84a"/>`,
    disc(96, 190, 34, '#fff', 0.3),
    disc(520, 240, 22, '#fff', 0.3),
    emoji('cloud', 150, 262, 110),
    emoji('cloud', 462, 270, 92),
    emoji('rocket', 300, 158, 230),
    emoji('sparkles', 452, 160, 60),
  )

/** Background of a share poster: a white card for picture, text and QR code, on the colours of the app. */
export const poster: Picture = () =>
  svg(
    750,
    1060,
    box(0, 0, 750, 1060, 0, ['#fff0b8', '#ffd24a']),
    disc(750, 0, 260, '#fff', 0.24),
    disc(0, 1060, 300, '#fff', 0.22),
    box(20, 74, 710, 900, 32, '#fff'),
    name(620, 1018, 30),
    mark(528, 1016, 50),
  )

/** Draws the figure that presents the goods at the bottom of a share poster. */
export function seller(person: string): Picture {
  return () => svg(310, 400, emoji(person, 155, 245, 310))
}
