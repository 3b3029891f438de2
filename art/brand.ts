import { disc, line, turned, type Gradient } from './shapes'

/** The logo (a small smiling star) and the name of the product. Both are drawn as paths, so no font is needed. */

const INK = '#313131'

/** The product's yellow. */
export const SUN: Gradient = ['#ffe680', '#ffc800']

/** Returns the outline of a rounded star: a circle whose radius grows and shrinks five times. */
function starPath(radius: number, swell: number): string {
  const points = Array.from({ length: 90 }, (_, index) => {
    const angle = (index * Math.PI) / 45
    const reach = radius + swell * Math.cos(5 * angle)
    return `${(reach * Math.sin(angle)).toFixed(1)} ${(-reach * Math.cos(angle)).toFixed(1)}`
  })
  return `M${points.join('L')}Z`
}

/** Draws the star, `size` wide, centred at (x, y). */
export function mark(
  x: number,
  y: number,
  size: number,
  body = '#ffffff',
  shadow = '#f5a800',
): string {
  const star = (dy: number, color: string) =>
    `<path transform="translate(0 ${dy})" d="${starPath(78, 13)}" fill="${color}"/>`
  return `<g transform="translate(${x} ${y}) scale(${size / 180})">
    ${star(10, shadow)}${star(2, body)}
    <ellipse cx="-22" cy="0" rx="7.5" ry="10.5" fill="${INK}"/><ellipse cx="22" cy="0" rx="7.5" ry="10.5" fill="${INK}"/>
    <circle cx="-19.5" cy="-4" r="2.8" fill="#fff"/><circle cx="24.5" cy="-4" r="2.8" fill="#fff"/>
    <ellipse cx="-40" cy="17" rx="9" ry="6" fill="#ff9aa2" opacity=".75"/><ellipse cx="40" cy="17" rx="9" ry="6" fill="#ff9aa2" opacity=".75"/>
    ${line('M-11 15Q0 28 11 15', INK, 6)}
  </g>`
}

/** Draws the name "Zelvo", centred at (x, y), with capitals of the given height. */
export function name(x: number, y: number, height: number, color = INK): string {
  const letters =
    'M0 0H74L0 100H74 M104 67H164A30 32 0 1 0 147 96 M194 -4V100 M220 36L246 100L272 36 M362 68A31 32 0 1 1 300 68A31 32 0 1 1 362 68'
  return `<g transform="translate(${x} ${y}) scale(${height / 100}) translate(-181 -50)">${line(letters, color, 17)}</g>`
}

/** Draws the app's own coin, with the star on it. */
export function coin(x: number, y: number, size: number, turn = 0): string {
  return turned(
    turn,
    x,
    y,
    disc(x, y, size * 0.5, ['#ffe680', '#ffb800']),
    disc(x, y, size * 0.41, ['#ffc21a', '#ffdf5c']),
    mark(x, y + size * 0.01, size * 0.6),
  )
}
