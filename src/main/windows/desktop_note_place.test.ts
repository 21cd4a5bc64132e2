import { expect, test } from 'vitest'
import { noteBounds } from './desktop_note_place.ts'

const screen = { x: 0, y: 30, width: 1600, height: 970 }
const second = { x: 1600, y: 0, width: 1000, height: 1000 }

test.each([
  ['a new one', undefined, [screen], { x: 675, y: 390, width: 250, height: 250 }],
  ['at the left edge', { x: 0, y: 30, w: 300, h: 400 }, [screen], { x: 0, y: 30, width: 300, height: 400 }],
  [
    'on the second screen',
    { x: 2000, y: 10, w: 250, h: 250 },
    [screen, second],
    { x: 2000, y: 10, width: 250, height: 250 },
  ],
  ['its screen is gone', { x: 2000, y: 10, w: 300, h: 250 }, [screen], { x: 1300, y: 30, width: 300, height: 250 }],
])('a note comes back to its place: %s', (_case, pos, areas, bounds) => {
  expect(noteBounds(pos, areas, screen)).toEqual(bounds)
})
