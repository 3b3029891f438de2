import type { Picture } from './kinds'
import { box, disc, emoji, line, svg, type Gradient } from './shapes'

/** Grades of stations and stars. The letters are drawn as paths, so no font is needed. */

const letters = {
  S: 'M66 20C60 6 48 0 37 0C18 0 6 11 6 26C6 42 20 47 37 50C56 53 68 60 68 75C68 91 54 100 37 100C20 100 9 92 4 80',
  A: 'M0 100L37 0L74 100M13 66H61',
  B: 'M8 0V100M8 0H38A24 24 0 0 1 38 48H8M8 48H42A26 26 0 0 1 42 100H8',
  C: 'M70 15A40 50 0 1 0 70 85',
  D: 'M8 0V100H26A44 50 0 0 0 26 0Z',
}

type Grade = keyof typeof letters

const colors: Record<Grade, Gradient> = {
  S: ['#ffc400', '#ff8a00'],
  A: ['#b58cff', '#8a5cf0'],
  B: ['#6fb6ff', '#3d82ea'],
  C: ['#5fd0a5', '#22a877'],
  D: ['#b4bac8', '#8a91a3'],
}

function letter(grade: Grade, x: number, y: number, height: number): string {
  return `<g transform="translate(${x} ${y}) scale(${height / 100}) translate(-37 -50)">${line(letters[grade], '#fff', 20)}</g>`
}

/** Draws the badge of a station's grade. */
export function levelBadge(grade: Grade): Picture {
  return () =>
    svg(
      120,
      120,
      box(4, 4, 112, 112, 34, colors[grade]),
      box(13, 13, 94, 94, 26, '#fff', 0.2),
      letter(grade, 60, 60, 54),
    )
}

/** Draws the header of the card that lists the stars of one grade. */
export function gradeHead(grade: Grade, picture: string): Picture {
  return () =>
    svg(
      670,
      220,
      box(0, 0, 670, 220, 0, colors[grade]),
      disc(560, 110, 150, '#fff', 0.14),
      disc(560, 110, 104, '#fff', 0.16),
      emoji(picture, 560, 110, 130),
      disc(118, 110, 74, '#fff', 0.24),
      letter(grade, 118, 110, 82),
    )
}
