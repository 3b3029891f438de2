import { palettes } from './artwork'
import { SUN } from './brand'
import type { Picture } from './kinds'
import { box, disc, emoji, line, svg, symbol } from './shapes'

/** Placeholders and examples for the photos that users upload as proof. */

const GREY = '#e4e6ee'

const lines = (x: number, y: number, widths: number[], gap = 34) =>
  widths.map((width, index) => box(x, y + index * gap, width, 16, 8, '#fff', 0.85)).join('')

/** Placeholders for both sides of an identity card and for the face check. */
export const cardFront: Picture = () =>
  svg(
    540,
    340,
    box(0, 0, 540, 340, 28, palettes.sky),
    disc(0, 340, 170, '#fff', 0.14),
    lines(48, 70, [120, 190, 230, 160]),
    lines(48, 262, [300]),
    box(350, 60, 142, 172, 18, '#fff', 0.5),
    emoji('bust-in-silhouette', 421, 154, 124),
  )

export const cardBack: Picture = () =>
  svg(
    540,
    340,
    box(0, 0, 540, 340, 28, palettes.blush),
    disc(540, 0, 190, '#fff', 0.18),
    disc(112, 110, 62, '#fff', 0.55),
    emoji('star', 112, 108, 76),
    lines(206, 84, [240, 180]),
    lines(150, 236, [240, 190]),
  )

export const faceCheck: Picture = () => {
  const corners =
    'M60 130V84A24 24 0 0 1 84 60H130M270 60H316A24 24 0 0 1 340 84V130M340 270V316A24 24 0 0 1 316 340H270M130 340H84A24 24 0 0 1 60 316V270'
  return svg(
    400,
    400,
    box(0, 0, 400, 400, 28, palettes.mint),
    disc(200, 200, 112, '#fff', 0.4),
    emoji('slightly-smiling-face', 200, 200, 170),
    line(corners, '#fff', 12),
  )
}

/** Example of a good transfer screenshot: it shows the tick, the amount and the details. */
export const transferExample: Picture = () =>
  svg(
    600,
    600,
    box(0, 0, 600, 600, 0, palettes.mint),
    box(150, 50, 300, 500, 44, '#313131'),
    box(164, 64, 272, 472, 32, '#fff'),
    disc(300, 168, 52, '#18a66a'),
    symbol('check-bold', 300, 168, 60, '#fff'),
    box(220, 246, 160, 30, 15, '#313131'),
    [318, 366, 414]
      .map((y) => box(194, y, 70, 18, 9, GREY) + box(316, y, 90, 18, 9, GREY))
      .join(''),
    box(194, 470, 212, 40, 20, SUN),
  )

/** Draws a phone with a list. A pointing hand marks the row that the user has to tap. */
const listWith = (symbolName: string, row: number): Picture => {
  const rows = [0, 1, 2, 3].map((index) => {
    const y = 150 + index * 78
    const found = index === row
    const mark = found ? symbol('hand-pointing-fill', 500, y + 46, 76, '#313131', -20) : ''
    return (
      box(158, y, 384, 62, 16, found ? '#fff5c7' : '#f5f5f7') +
      symbol(found ? symbolName : 'circle', 196, y + 31, 36, found ? '#8a6a00' : '#cfcfd6') +
      box(230, y + 23, [150, 190, 120, 170][index]!, 16, 8, found ? SUN : GREY) +
      mark
    )
  })
  return () =>
    svg(
      700,
      480,
      box(0, 0, 700, 480, 28, palettes.sky),
      box(132, 30, 436, 520, 48, '#313131'),
      box(146, 44, 408, 506, 36, '#fff'),
      disc(196, 98, 30, GREY),
      box(242, 78, 140, 18, 9, GREY),
      box(242, 106, 90, 14, 7, GREY),
      ...rows,
    )
}

/** Where to find the profile, the verification and the credit score in the payment app. */
export const creditSteps: readonly Picture[] = [
  listWith('user', 0),
  listWith('seal-check', 1),
  listWith('gauge', 2),
]
