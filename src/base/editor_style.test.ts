import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { EDITOR_STYLE_PROPERTIES, FIXED_SIZES, REPORT_STYLE } from './editor_style.ts'

test('the style sheet of notes reads every property that a style sets', () => {
  const sheet = readFileSync('src/renderer/editor/frame/content.css', 'utf8')
  const properties = Object.values(EDITOR_STYLE_PROPERTIES).map(([property]) => property)
  const set = [...properties, ...Object.keys({ ...FIXED_SIZES, ...REPORT_STYLE })].filter((name) => name[0] === '-')
  expect(set.filter((name) => !sheet.includes(`var(${name},`))).toEqual([])
})
