import { afterEach, expect, test } from 'vitest'
import type { ThingsRecord } from '../../../base/model/things_model.ts'
import { restoreDrafts } from '../../notes/open/drafts.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { keepTypedTodo, withLeftChange } from './todo_drafts.ts'

const stored = (fields: Partial<ThingsRecord>) => [{ id: 'a', title: '伞', expireTime: 0, ...fields } as ThingsRecord]
const changed = { fields: { id: 'a', title: '伞两把', expireTime: 7 }, isNew: false, former: stored({}) }
const added = { ...changed, isNew: true, former: [] }

afterEach(() => fakeBridge.reset())

test.each([
  ['a new one', added, [], '/things/add', added.fields],
  ['a new one whose answer was lost', added, stored(added.fields), undefined],
  ['a changed one', changed, stored({}), '/things/updateThings', changed.fields],
  [
    'one that was renamed elsewhere',
    changed,
    stored({ title: '帽' }),
    '/things/updateThings',
    { id: 'a', expireTime: 7 },
  ],
  ['one that was deleted elsewhere', changed, stored({ delFlag: 1 }), undefined],
  ['a changed one that is gone', changed, [], undefined],
])('%s is stored at the next start as it should', async (_case, content, synced, route, fields?: object) => {
  fakeBridge.keptDrafts.set('gone', [{ noteId: 'todo:a', type: 'todo', content }])
  let questions = 0
  fakeBridge.onCore('/sync/status', () => ({ triedParts: questions++ ? ['things'] : [] }) as never)
  fakeBridge.onCore('/things/listAll', () => (questions > 1 || content.isNew ? synced : stored({})))
  fakeBridge.onCore('/things/add', () => 'a')
  fakeBridge.onCore('/things/updateThings', () => undefined)
  await restoreDrafts(async () => undefined)
  await expect.poll(() => [...fakeBridge.keptDrafts.values()]).toEqual([])
  const sent = fakeBridge.coreCalls.filter((call) => /add|update/.test(call.route))
  const params = Object.fromEntries(Object.entries(fields ?? {}).map(([name, value]) => [name, String(value)]))
  expect(sent.map((call) => [call.route, call.params])).toEqual(route ? [[route, params]] : [])
})

test('words that are typed while those of an earlier run wait for the sync win at the next start', async () => {
  let todo = stored({})[0]
  let triedParts: string[] = []
  fakeBridge.onCore('/sync/status', () => ({ triedParts }) as never)
  fakeBridge.onCore('/things/listAll', () => [todo] as never)
  fakeBridge.onCore('/things/updateThings', (fields) => void (todo = { ...todo, ...fields } as ThingsRecord))
  const kept = () => [...fakeBridge.keptDrafts.values()].flat()
  fakeBridge.keptDrafts.set('gone', [{ noteId: 'todo:a', type: 'todo', content: changed }])
  await restoreDrafts(async () => undefined)
  const shown = withLeftChange(stored({})[0] as ThingsRecord)
  expect(shown.title).toBe('伞两把')
  keepTypedTodo({ title: '伞三把' }, shown)
  await expect.poll(kept).toHaveLength(2)
  const left = kept()
  keepTypedTodo({}, shown)
  triedParts = ['things']
  await expect.poll(kept).toEqual([])

  for (const order of [left, left.toReversed()]) {
    todo = stored({})[0]
    fakeBridge.keptDrafts.set('gone', order)
    await restoreDrafts(async () => undefined)
    await expect.poll(kept).toEqual([])
    expect(todo).toMatchObject({ title: '伞三把', expireTime: '7' })
  }
})
