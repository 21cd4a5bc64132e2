import { expect, test } from 'vitest'
import { flushDrafts, restoreDrafts } from '../../notes/open/drafts.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import './todo_line_drafts.ts'

test('what a list on the desktop could not store before its window went is stored at the next start', async () => {
  const line = (content: string) => ({ id: 'a', content, done: 0 })
  const content = { dirId: 'd', lines: [line('伞两把')], stored: { lines: [line('伞')] } }
  fakeBridge.keptDrafts.set('gone', [{ noteId: 'd', type: 'todo-lines', content }])
  fakeBridge.onCore('/sync/status', () => ({ triedParts: ['things'] }) as never)
  fakeBridge.onCore('/things/listAll', () => [{ id: 'a', title: '伞' }] as never)
  fakeBridge.onCore('/things/updateThings', () => undefined)
  await restoreDrafts(async () => undefined)
  await flushDrafts()
  expect(fakeBridge.coreCalls).toMatchObject([
    { route: '/sync/status' },
    { route: '/things/listAll' },
    { route: '/things/updateThings', params: { id: 'a', title: '伞两把' } },
  ])
  expect([...fakeBridge.keptDrafts.values()]).toEqual([])
})
