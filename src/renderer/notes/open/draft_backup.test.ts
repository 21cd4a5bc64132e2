import { expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { claimDraftBackups, keepDraftBackups } from './draft_backup.ts'

test('what earlier pages have left stays on disk, although the last own draft is stored while it is claimed', async () => {
  const [left, own] = ['早先', '这里'].map((html) => ({ noteId: 'n1', type: '10', content: { html } }))
  fakeBridge.keptDrafts.set('gone', [left])
  void keepDraftBackups([own!])
  const claimed = claimDraftBackups()
  void keepDraftBackups([])
  expect(await claimed).toEqual([left])
  await expect.poll(() => [...fakeBridge.keptDrafts.values()].flat()).toEqual([left])
})
