import { expect, onTestFinished, test } from 'vitest'
import { delay } from '../../../base/async.ts'
import { richDrafts } from '../editor_host/rich_drafts.ts'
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

test('what was typed during a slow save is no older than the note that this save has stored', async () => {
  const answers = [Promise.withResolvers<number>(), Promise.withResolvers<number>()]
  onTestFinished(() => answers.forEach(({ resolve }) => resolve(0)))
  let saves = 0
  fakeBridge.onCore('/note/saveRichNote', () => answers[saves++]!.promise)
  for (const html of ['一', '一二']) {
    void richDrafts.save('slow', { html, text: html, noteName: '', isEncrypt: false, revision: '' })
    await expect.poll(() => saves).toBe(1)
  }
  await delay(2) // in another millisecond
  const updateTime = Date.now()
  answers[0]?.resolve(updateTime)
  const kept = () => [...fakeBridge.keptDrafts.values()].flat() as { time: number }[]
  await expect.poll(() => kept().map(({ time }) => time >= updateTime)).toEqual([true])
})
