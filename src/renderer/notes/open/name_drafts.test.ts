import { expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { flushDrafts } from './drafts.ts'
import { keepTypedName, restoreTypedName, saveName } from './name_drafts.ts'

const cases = [
  { had: '旧名', now: '旧名', after: '新名' },
  { had: '旧名', now: '别处的名字', after: '别处的名字' },
  // the core has not answered for the name before
  { had: '旧名', unsaved: '中间的名字', now: '旧名', after: '新名' },
]

test.each(cases)('a name that was being typed at the end of a run: %o', async ({ had, unsaved, now, after }) => {
  let name = now
  fakeBridge.answer('unsaved-text-keep', () => undefined)
  fakeBridge.onCore('/list/getById', () => ({ noteId: 'a', noteName: name }) as never)
  const { promise: hangs, resolve } = Promise.withResolvers<never>()
  fakeBridge.onCore('/note/saveComplexNoteName', () => hangs)
  if (unsaved) void saveName('a', unsaved, had)
  keepTypedName('a', '新名', unsaved ?? had)

  fakeBridge.onCore('/note/saveComplexNoteName', ({ noteName }) => {
    name = noteName
    return 5
  })
  restoreTypedName()
  resolve(undefined as never)
  await flushDrafts()
  expect(name).toBe(after)
})
