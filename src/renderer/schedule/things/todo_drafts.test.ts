import { afterEach, expect, test } from 'vitest'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { flushDrafts, restoreDrafts } from '../../notes/open/drafts.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import './todo_drafts.ts'

const stored = (updateTime: number): ThingsRecord[] => [{ id: 'a', title: '伞', updateTime } as ThingsRecord]

afterEach(() => fakeBridge.reset())

test.each([
  ['a new one', true, [], '/things/add'],
  ['a new one whose answer was lost', true, stored(6), undefined],
  ['a changed one', false, stored(4), '/things/updateThings'],
  ['one that was changed elsewhere since', false, stored(6), undefined],
  ['a changed one that is gone', false, [], undefined],
])('%s is stored at the next start as it should', async (_case, isNew, known, route) => {
  const content = { fields: { id: 'a', title: '伞两把' }, isNew, time: 5 }
  fakeBridge.keptDrafts.set('gone', [{ noteId: 'todo:a', type: 'todo', content }])
  fakeBridge.onCore('/things/listAll', () => known)
  fakeBridge.onCore('/things/add', () => 'a')
  fakeBridge.onCore('/things/updateThings', () => undefined)
  await restoreDrafts(async () => undefined)
  await flushDrafts()
  const sent = fakeBridge.coreCalls.filter((call) => /add|update/.test(call.route))
  expect(sent).toMatchObject(route ? [{ route, params: content.fields }] : [])
  await expect.poll(() => [...fakeBridge.keptDrafts.values()]).toEqual([])
})
