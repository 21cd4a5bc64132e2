import { expect, test } from 'vitest'
import { steppedValue, typedValue } from './steps.ts'

test.each([
  ['字号', '50', 30],
  ['字号', '13.5', 13.5],
  ['行高', '１。２３', 1.23],
  ['首行缩进', '1.5', 1],
  ['首行缩进', '-0.5', 0],
  ['字号', '', undefined],
  ['字号', '14px', undefined],
  ['字号', 'Infinity', undefined],
] as const)('%s typed as "%s" is %s', (category, text, value) => {
  expect(typedValue(category, text)).toBe(value)
})

test.each([
  ['行高', 1.6, 1, 1.7],
  ['行高', 1.23, -1, 1.13],
  ['行高', 2.45, 1, 2.5],
  ['段落间距', 0.1, -1, 0],
] as const)('%s %s stepped by %s is exactly %s', (category, from, direction, value) => {
  expect(steppedValue(category, from, direction)).toBe(value)
})
