import { expect, test } from 'vitest'
import { importOffence, placeOffence } from '../scripts/import_rules.ts'

test.each([
  ['core/capabilities/export/a.ts', 'core/interfaces/ipc/a.ts', false],
  ['core/interfaces/ipc/a.ts', 'core/capabilities/export/a.ts', true],
  ['base/utils/a.ts', 'base/node/a.ts', false],
  ['base/node/a.ts', 'base/node/b.ts', true],
  ['core/domains/sync/a.ts', 'core/domains/note/repo/note_dao.ts', false],
  ['core/domains/sync/a.ts', 'core/domains/note/service/a.ts', true],
  ['renderer/editor/a.ts', 'renderer/notes/hosts.ts', false],
  ['renderer/notes/open/drafts.ts', 'renderer/notes/rich/a.ts', false],
  ['renderer/notes/open/note_kinds.ts', 'renderer/notes/rich/a.vue', false],
  ['renderer/notes/mixture/a.ts', 'renderer/notes/rich/a.ts', false],
  ['renderer/notes/mixture/a.ts', 'renderer/notes/editor_host/a.ts', true],
  ['renderer/pages/main/a.ts', 'renderer/pages/login/a.ts', false],
  ['main/a.ts', 'core/a.ts', false],
])('%s may import %s: %s', (from, to, isAllowed) => {
  expect(importOffence(`src/${from}`, `src/${to}`) === undefined).toBe(isAllowed)
})

test.each(['src/new/a.ts', 'src/core/new/a.ts', 'src/renderer/new/a.vue', 'src/a.ts'])('%s has no rule', (file) => {
  expect(placeOffence(file)).toContain('has no rule')
})
