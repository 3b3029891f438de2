import type { Picture } from './kinds'
import { box, emoji, line, svg, symbol } from './shapes'

/** Icons of payment and sharing services. */

/** Draws the icon of a service in its well-known colour. */
export function service(color: string, name: string): Picture {
  return () => svg(120, 120, box(0, 0, 120, 120, 30, color), symbol(name, 60, 60, 80, '#fff'))
}

export const qq: Picture = () =>
  svg(120, 120, box(0, 0, 120, 120, 30, '#3aa0ff'), emoji('penguin', 60, 61, 84))

export const alipay: Picture = () => {
  const sign = 'M30 41H90M60 22V60M37 61H81C74 80 55 93 31 98M45 67C55 83 72 94 91 98'
  return svg(120, 120, box(0, 0, 120, 120, 30, '#1677ff'), line(sign, '#fff', 10))
}
