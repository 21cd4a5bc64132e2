import { expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { restoreDrafts } from './drafts.ts'
import { noteNames } from './name_drafts.ts'

const cases = [
  { had: '旧名', synced: '旧名', after: '新名' },
  { had: '旧名', synced: '别处的名字', after: '别处的名字' },
  // the core has not answered for the name before
  { had: '旧名', unsaved: '中间的名字', synced: '旧名', after: '新名' },
]

test.each(cases)('a name that was being typed at the end of a run: %o', async ({ had, unsaved, synced, after }) => {
  let name = had
  const { promise: hangs, resolve } = Promise.withResolvers<never>()
  fakeBridge.onCore('/note/saveComplexNoteName', () => hangs)
  if (unsaved) void noteNames.save('a', unsaved, had)
  noteNames.keepTyped('a', '新名', unsaved ?? had)
  const kept = () => [...fakeBridge.keptDrafts.values()].flat()
  await expect.poll(kept).toMatchObject([{ content: { name: '新名' } }])
  const left = kept()
  noteNames.keepTyped('a', had, had)
  resolve(undefined as never)
  await expect.poll(kept).toEqual([])

  fakeBridge.keptDrafts.set('gone', left)
  let questions = 0
  fakeBridge.onCore('/sync/status', () => {
    questions += 1
    // only then the core has what others have changed
    if (questions > 1) name = synced
    return { triedParts: questions > 1 ? ['notes'] : [] } as never
  })
  fakeBridge.onCore('/list/getById', () => ({ noteId: 'a', noteName: name }) as never)
  fakeBridge.onCore('/note/saveComplexNoteName', ({ noteName }) => {
    name = noteName
    return 5
  })
  await restoreDrafts(async () => undefined)
  expect(kept()).toEqual(left)
  await expect.poll(kept).toEqual([])
  expect(name).toBe(after)
})

test('a name that is being typed stays on the disk while another one is stored', async () => {
  fakeBridge.onCore('/note/saveComplexNoteName', () => 5)
  const kept = () => [...fakeBridge.keptDrafts.values()].flat()
  noteNames.keepTyped('a', '新名', '旧名')
  await noteNames.save('b', '别的名字', '旧名')
  await expect.poll(kept).toMatchObject([{ content: { name: '新名' } }])
  noteNames.keepTyped('a', '旧名', '旧名')
  await expect.poll(kept).toEqual([])
})

test('a name that is typed while the one of an earlier run waits for the sync wins at the next start', async () => {
  let name = '旧名'
  let triedParts: string[] = []
  fakeBridge.onCore('/sync/status', () => ({ triedParts }) as never)
  fakeBridge.onCore('/list/getById', () => ({ noteId: 'a', noteName: name }) as never)
  fakeBridge.onCore('/note/saveComplexNoteName', ({ noteName }) => {
    name = noteName
    return 5
  })
  const kept = () => [...fakeBridge.keptDrafts.values()].flat()
  const content = { noteId: 'a', name: '上次的名字', former: ['旧名'] }
  fakeBridge.keptDrafts.set('gone', [{ noteId: 'note-name:a', type: 'note-name', content }])
  await restoreDrafts(async () => undefined)
  noteNames.keepTyped('a', '新名', '旧名')
  await expect.poll(kept).toHaveLength(2)
  const left = kept()
  noteNames.keepTyped('a', '旧名', '旧名')
  triedParts = ['notes']
  await expect.poll(kept).toEqual([])

  for (const order of [left, left.toReversed()]) {
    name = '旧名'
    fakeBridge.keptDrafts.set('gone', order)
    await restoreDrafts(async () => undefined)
    await expect.poll(kept).toEqual([])
    expect(name).toBe('新名')
  }
})
