import { expect, test } from 'vitest'
import { bareName, isBareName, isNoteFolderName } from './outside_names.ts'

test.each(['', '.', '..', '../x', 'a/b', 'a\\b', 'a\0b', undefined, 7])('%j cannot become part of a path', (name) => {
  expect(isBareName(name)).toBe(false)
  expect(() => bareName(name)).toThrow('not a file name')
})

test('a note id names a folder of its own', () => {
  const stores = new Set(['images', 'db.json'])
  const refused = ['.note-history', 'images', 'DB.json', '..'].filter((id) => isNoteFolderName(id, stores))
  expect(refused).toEqual([])
  expect(isNoteFolderName('local1f0c-..x', stores)).toBe(true)
})
