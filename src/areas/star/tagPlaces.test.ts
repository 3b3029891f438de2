import { expect, test } from 'vitest'
import { freePlace, movedApart, placeAt } from './tagPlaces'

const flat = { width: 1500, height: 500 }
const tall = { width: 500, height: 1500 }

test.each([
  ['counts upwards from the bottom edge', flat, [375, 50], { x: 375, y: -200 }],
  ['is moved inside from above the picture', flat, [375, -290], { x: 375, y: -210 }],
  ['is moved inside from below it and beside it', flat, [800, 400], { x: 710, y: -40 }],
  [
    'counts from the true bottom edge also where that is out of sight',
    tall,
    [90, 750],
    { x: 90, y: -1500 },
  ],
  ['stays in the part of the picture that is seen', tall, [90, 1200], { x: 90, y: -1290 }],
] as const)('the place of a tag %s', (_, size, [x, top], place) => {
  expect(placeAt(size, x, top, 1000)).toEqual(place)
})

test.each([
  ['where it is wanted', [], -250],
  ['below the one that stands there', [-250], -150],
  ['above it when there is no room below', [-250, -140], -350],
  ['in the next gap, however far', [-250, -170, -340, -430], -70],
  ['where most room is left', [-250, -60, -150, -350, -440], -200],
] as const)('one more tag stands %s', (_, others, y) => {
  const taken = others.map((at) => ({ x: 100, y: at }))
  expect(freePlace({ width: 750, height: 500 }, { x: 100, y: -250 }, taken)).toEqual({ x: 100, y })
})

test('tags that a lower picture has brought together can all be seen, and the others stay', () => {
  const beside = { x: 600, y: -200 }
  const top = { x: 100, y: -200 }
  const [first, ...others] = movedApart({ width: 750, height: 240 }, [top, beside, top, top])
  expect([first, others[0]]).toEqual([top, beside])
  expect(others.slice(1).map(({ y }) => y)).toEqual([-100, -40])
})
