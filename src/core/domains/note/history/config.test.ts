import { mkdir, mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import {
  DEFAULT_NOTE_HISTORY_POLICY,
  getNoteHistoryPolicyConfigPath,
  loadNoteHistoryPolicyConfig,
  saveNoteHistoryPolicyConfig,
} from './config.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'

test('a setting that makes no sense counts as its default, and the others hold', async () => {
  const root = await mkdtemp(join(tmpdir(), 'policy-'))
  onTestFinished(() => removeFolder(root))
  UserContext.getInstance().cachePath = join(root, 'data/u1')
  const path = join(root, 'config/note_history_policy.json')
  expect(getNoteHistoryPolicyConfigPath()).toBe(path)
  expect(loadNoteHistoryPolicyConfig()).toEqual(DEFAULT_NOTE_HISTORY_POLICY)
  await mkdir(dirname(path))
  for (const text of ['{', '[]', 'null', '{"retentionDays":"7","maxVersionsPerNote":0,"accountQuotaBytes":1.5}']) {
    await writeFile(path, text)
    expect(loadNoteHistoryPolicyConfig()).toEqual(DEFAULT_NOTE_HISTORY_POLICY)
  }
  await saveNoteHistoryPolicyConfig({ maxVersionsPerNote: 5 })
  const policy = { ...DEFAULT_NOTE_HISTORY_POLICY, maxVersionsPerNote: 5, retentionDays: 7 }
  expect(await saveNoteHistoryPolicyConfig({ retentionDays: 7 })).toEqual(policy)
  expect(JSON.parse(await readFile(path, 'utf8'))).toEqual(policy)
})
