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
  ['remote', 'skills'],
])('a request for "%s" opens the tab %s', (requested, tab) => {
  expect(resolveSettingsTab(requested)).toBe(tab)
})
