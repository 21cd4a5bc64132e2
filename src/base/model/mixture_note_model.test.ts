import { expect, test } from 'vitest'
import { type MixturePage, withUniquePageIds } from './mixture_note_model.ts'

test('of pages with the same id, all but the first get new ones', () => {
  const pages = [1, 1, 2, 1].map((id) => ({ id }) as MixturePage)
  expect(withUniquePageIds(pages).map(({ id }) => id)).toEqual([1, 3, 2, 4])
})
