import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { FontSizeStore, calculateRecommendedLevel } from './font_size.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'font-'))
afterAll(() => removeFolder(folder))

test('the screen decides what is proposed', () => {
  expect([2560, 2559, 1920, 1919].map(calculateRecommendedLevel)).toEqual(['large', 'medium', 'medium', 'small'])
})

test.each([
  ['an unknown level', '{"level":"huge","isAutoSet":true,"recommendedLevel":"small"}', 'medium', true, 'small'],
  ['an old file', '{"level":"small"}', 'small', false, 'large'],
  ['a damaged file', '{"level":', 'medium', false, 'large'],
])('%s is read and left as it is', async (_case, text, level, isAutoSet, recommendedLevel) => {
  const file = join(folder, 'read.json')
  writeFileSync(file, text)
  const store = new FontSizeStore(file, 'large')
  expect(await store.loadFontSizeInfo()).toEqual({ level, isAutoSet, recommendedLevel })
  expect(store.isFirstTimeConfig()).toBe(false)
  expect(readFileSync(file, 'utf8')).toBe(text)
})

test('a folder that cannot be made refuses a choice, and the proposal holds', async () => {
  writeFileSync(join(folder, 'file'), '')
  const store = new FontSizeStore(join(folder, 'file', 'font.json'), 'large')
  expect(await store.chooseLevel('small')).toBe(false)
  expect(existsSync(join(folder, 'file', 'font.json'))).toBe(false)
})
