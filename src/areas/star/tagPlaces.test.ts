import { expect, test } from 'vitest'
import { freePlace, movedApart, placeAt } from './tagPlaces'

const flat = { width: 1500, height: 500 }
const tall = { width: 500, height: 1500 }

test.each([
  ['counts upwards from the bottom edge', flat, [375, 50], { x: 375, y: -200 }],
  ['is moved inside from above the picture', flat, [375, -290], { x: 375, y: -210 }],
  ['is moved inside from below and beside the picture', flat, [800, 400], { x: 710, y: -40 }],
  [
    'counts from the real bottom edge even if that is cut off',
    tall,
    [90, 750],
    { x: 90, y: -1500 },
  ],
  ['stays in the visible part of the picture', tall, [90, 1200], { x: 90, y: -1290 }],
] as const)('the place of a tag %s', (_, size, [x, top], place) => {
  expect(placeAt(size, x, top, 1000)).toEqual(place)
})

test.each([
  ['where it is wanted', [], -250],
  ['below the tag that is already there', [-250], -150],
  ['above it if there is no room below', [-250, -140], -350],
  ['in the nearest gap, however far away', [-250, -170, -340, -430], -70],
  ['where the most room is left', [-250, -60, -150, -350, -440], -200],
] as const)('a new tag is placed %s', (_, others, y) => {
  const taken = others.map((at) => ({ x: 100, y: at }))
  expect(freePlace({ width: 750, height: 500 }, { x: 100, y: -250 }, taken)).toEqual({ x: 100, y })
})

test('tags that overlap on a lower picture move apart, and the others stay', () => {
  const beside = { x: 600, y: -200 }
  const top = { x: 100, y: -200 }
  const [first, ...others] = movedApart({ width: 750, height: 240 }, [top, beside, top, top])
  expect([first, others[0]]).toEqual([top, beside])
  expect(others.slice(1).map(({ y }) => y)).toEqual([-100, -40])
})
