import { expect, test } from 'vitest'
import { flushDrafts, restoreDrafts } from '../../notes/open/drafts.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import './todo_line_drafts.ts'

test.each([
  ['what a list on the desktop could not store before its window went', '伞'],
  ['what was written there after a save that was stored without an answer', '伞两'],
])('%s is stored at the next start', async (_case, title) => {
  const draft = (content: string) => ({
    dirId: 'd',
    lines: [{ id: 'a', content, done: 0 }],
    stored: { lines: [{ id: 'a', content: '伞', done: 0 }] },
  })
  fakeBridge.coreCalls.length = 0
  fakeBridge.keptDrafts.set('gone', [
    { noteId: 'd', type: 'todo-lines', content: draft('伞两把'), former: draft('伞两') },
  ])
  fakeBridge.onCore('/sync/status', () => ({ triedParts: ['things'] }) as never)
  fakeBridge.onCore('/things/listAll', () => [{ id: 'a', title }] as never)
  fakeBridge.onCore('/things/updateThings', () => undefined)
  await restoreDrafts(async () => undefined)
  await flushDrafts()
  expect(fakeBridge.coreCalls[0]).toMatchObject({ route: '/sync/status' })
  const changes = fakeBridge.coreCalls.filter(({ route }) => !['/sync/status', '/things/listAll'].includes(route))
  expect(changes).toMatchObject([{ route: '/things/updateThings', params: { id: 'a', title: '伞两把' } }])
  expect([...fakeBridge.keptDrafts.values()]).toEqual([])
})
