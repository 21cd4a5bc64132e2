import { expect, test } from 'vitest'
import { resolveSettingsTab } from './settings_tabs.ts'

test.each([
  ['model', 'model'],
  [' Model ', 'model'],
  ['模型设置', 'model'],
  ['memory', 'memory'],
  ['Personal', 'skills'],
  ['自动任务', 'automation'],
  ['', 'skills'],
  ['远程控制', 'remote'],
])('a request for "%s" opens the tab %s', (requested, tab) => {
  expect(resolveSettingsTab(requested)).toBe(tab)
})

test('a tab that this build withdraws gives way to the skills', () => {
  expect(resolveSettingsTab('remote', [])).toBe('skills')
})
