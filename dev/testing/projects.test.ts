import { expect, test } from 'vitest'
import { projectOf, projectsRunning } from './projects.ts'

test.each([
  ['dev/testing/projects.test.ts', 'pure'],
  ['dev/cloud/seed/seed.test.ts', 'pure'],
  ['src/base/schedule/random_series.test.ts', 'zones'],
  ['src/note_format/markdown/write_back.dom.test.ts', 'pages'],
  ['src/renderer/editor/objects.test.ts', 'clipboard'],
  ['src/renderer/editor/menus.test.ts', 'clipboard'],
  ['src/renderer/transcript/transcript_editor.test.ts', 'clipboard'],
  ['src/core/domains/sync/planner.test.ts', 'core'],
  ['src/base/node/whole_file.test.ts', 'core'],
  ['dev/road/road.test.ts', 'program'],
  ['src/main/shell/x11_desktop.test.ts', 'desktop'],
])('%s runs in %s', (file, project) => {
  expect(projectOf(file)).toBe(project)
})

test.each([
  ['src/core/interfaces/http/controllers/some_controller.ts', ['core', 'program']],
  ['src/renderer/pages/main/app.vue', ['program', 'desktop']],
  ['src/core/some.test.ts', []],
])('a change of %s reaches the processes of %j', (file, projects) => {
  expect(projectsRunning(file)).toEqual(projects)
})
