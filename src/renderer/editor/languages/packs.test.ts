import { expect, test } from 'vitest'
import { textPacks, titleCase } from './packs.ts'

test.each([
  ['Select all', 'Select All'],
  ['Insert/edit image', 'Insert/Edit Image'],
  ['Characters (no spaces)', 'Characters (No Spaces)'],
  ['Paste as text', 'Paste as Text'],
  ['Zoom in', 'Zoom In'],
  ['Url', 'URL'],
  ['{0} words', '{0} words'],
])('English from a key: %s', (key, text) => {
  expect(titleCase(key)).toBe(text)
})

test('both packs of a build hold the same texts', () => {
  for (const [kind, count] of [
    ['rich', 439],
    ['pageText', 437],
  ] as const) {
    const { en_US: english, ms: malay, zh_CN: chinese } = textPacks(kind)
    expect(Object.keys(english)).toHaveLength(count)
    expect(Object.keys(malay)).toEqual(Object.keys(english))
    expect('Add hyperlink' in chinese).toBe(kind === 'rich')
    expect(Object.values({ ...english, ...malay, ...chinese }).filter((text) => !text)).toEqual([])
    expect(english['Visual aids']).toBe('Grid Lines')
  }
})
