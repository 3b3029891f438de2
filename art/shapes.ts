import { emojiBody, symbolBody } from './icons'

/** SVG building blocks of all pictures. */

export type Gradient = readonly [from: string, to: string]

export function svg(width: number, height: number, ...content: string[]): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content.join('')}</svg>`
}

/**
 * Returns a gradient definition and the fill that refers to it. The id is made of the colours, so defining the same
 * gradient twice does no harm.
 */
function shade([from, to]: Gradient, upright = false): { def: string; fill: string } {
  const id = `${upright ? 'v' : 'd'}${from.slice(1)}-${to.slice(1)}`
  const def = `<linearGradient id="${id}" x2="${upright ? 0 : 1}" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`
  return { def, fill: `url(#${id})` }
}

type Fill = string | Gradient

function filled(fill: Fill, shape: (fill: string) => string): string {
  if (typeof fill === 'string') return shape(fill)
  const { def, fill: reference } = shade(fill)
  return def + shape(reference)
}

export function box(
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  fill: Fill,
  opacity = 1,
): string {
  return filled(
    fill,
    (paint) =>
      `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${paint}" opacity="${opacity}"/>`,
  )
}

export function disc(x: number, y: number, radius: number, fill: Fill, opacity = 1): string {
  return filled(
    fill,
    (paint) => `<circle cx="${x}" cy="${y}" r="${radius}" fill="${paint}" opacity="${opacity}"/>`,
  )
}

export function line(path: string, color: string, width: number, extra = ''): string {
  return `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${extra}/>`
}

function centred(body: string, field: number, x: number, y: number, size: number, turn: number) {
  return `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${size / field}) translate(${-field / 2} ${-field / 2})">${body}</g>`
}

/** Draws an emoji, centred at (x, y). */
export function emoji(name: string, x: number, y: number, size: number, turn = 0): string {
  return centred(emojiBody(name), 32, x, y, size, turn)
}

/** Draws an interface symbol, centred at (x, y). */
export function symbol(name: string, x: number, y: number, size: number, color: string, turn = 0) {
  return `<g color="${color}">${centred(symbolBody(name), 256, x, y, size, turn)}</g>`
}

/** Rotates a group around the point (x, y). */
export function turned(degrees: number, x: number, y: number, ...content: string[]): string {
  return `<g transform="rotate(${degrees} ${x} ${y})">${content.join('')}</g>`
}

/** Draws a soft shadow for a box of the same position and size. */
export function shadow(x: number, y: number, width: number, height: number, radius: number) {
  return `<filter id="soft" x="-30%" y="-30%" width="160%" height="160%"><feGaussianBlur stdDeviation="26"/></filter><g filter="url(#soft)">${box(x, y + 24, width, height, radius, '#5b4a6b', 0.2)}</g>`
}

/** Draws a white card with a shadow. */
export function card(x: number, y: number, width: number, height: number, radius: number): string {
  return shadow(x, y, width, height, radius) + box(x, y, width, height, radius, '#fff')
}
