import { chmod, mkdir, mkdtemp, readdir, rm, stat, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { NoteHistoryReason } from '../../../../base/model/note_history_model.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { type NoteHistoryFaultInjector, NoteHistoryRepository } from './repository.ts'
import { NoteHistoryResourceStore } from './resource_store.ts'
import { createDefaultNoteHistoryRegistry } from './rich_note_adapter.ts'
import { NoteHistoryService } from './service.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'

const DAY = 86_400_000
const PNG = '\x89PNG\r\n\x1a\n'
let folder = ''
let now = 0
let onClock: (() => void) | undefined
let faults: { -readonly [K in keyof NoteHistoryFaultInjector]: NoteHistoryFaultInjector[K] } = {}
let repository: NoteHistoryRepository
let service: NoteHistoryService

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'history-'))
  now = 100 * DAY
  faults = {}
  onClock = undefined
  repository = new NoteHistoryRepository(folder, 'u1', faults)
  service = new NoteHistoryService({
    accountId: 'u1',
    repository,
    registry: createDefaultNoteHistoryRegistry(() => Promise.resolve()),
    resourceStore: new NoteHistoryResourceStore(folder, repository),
    policy: { maxVersionsPerNote: 3 },
    now() {
      onClock?.()
      return now
    },
  })
})
afterEach(async () => {
  await service.drain()
  await removeFolder(folder)
})

const capture = (html: string, reason: NoteHistoryReason = 'timer', noteId = 'n', extContent = '') =>
  service.capture({
    accountId: 'u1',
    noteId,
    noteType: '10',
    adapterId: 'rich-note',
    payloadSchemaVersion: 1,
    reason,
    payload: { title: '', html, extContent },
  })
const numbers = async (noteId = 'n') => (await service.list('u1', noteId)).map((version) => version.versionNumber)

test('old versions and those beyond the limit go, and no number comes twice', async () => {
  for (const html of ['一', '二', '三', '四']) await capture(html)
  expect(await numbers()).toEqual([4, 3, 2])
  now += 20 * DAY
  await capture('五')
  now += 11 * DAY
  expect((await capture('五')).created).toBe(false)
  expect(await numbers()).toEqual([5, 4, 3])
  await capture('六')
  expect(await numbers()).toEqual([6, 5])
  for (const { versionId } of await service.list('u1', 'n')) await service.deleteVersion('u1', 'n', versionId)
  await capture('七')
  expect(await numbers()).toEqual([7])
})

test('a version asked for by hand waits two minutes', async () => {
  await capture('一')
  now += 119_000
  expect((await capture('二', 'manual')).created).toBe(false)
  now += 1000
  expect((await capture('二', 'manual')).created).toBe(true)
})

test('what happens to a to-do makes no version of the note that shows it', async () => {
  const line = (more: string) => `<ul><li class="vizevid-task-item${more}" data-thing-id="t">订票</li></ul>`
  const settings = (doneFlag: number) => JSON.stringify({ mceStyle: '2', things: { t: { doneFlag } } })
  await capture(line(''), 'timer', 'n', settings(0))
  expect((await capture(line(' active'), 'timer', 'n', settings(1))).created).toBe(false)
  expect((await capture(line(''), 'timer', 'n', JSON.stringify({ mceStyle: '1' }))).created).toBe(true)
})

test('a write that fails is reported and leaves everything as it was', async () => {
  await capture('一')
  for (const hook of ['beforeBlobCommit', 'beforeManifestCommit'] as const) {
    faults[hook] = () => Promise.reject(new Error('disk full'))
    await expect(capture(hook)).rejects.toMatchObject({ code: 'WRITE_FAILED' })
    delete faults[hook]
  }
  expect(await numbers()).toEqual([1])
  expect((await readdir(folder, { recursive: true })).filter((name) => name.endsWith('.tmp'))).toEqual([])
})

test('a clean-up takes what nobody needs, and nothing while a history cannot be understood', async () => {
  await capture('一')
  await capture('共有', 'timer', 'other')
  const orphan = await repository.writeBlob(Buffer.from('orphan'))
  const manifest = repository.paths.manifestPath('third')
  await mkdir(repository.paths.noteRoot('third'))
  await writeFile(manifest, '{')
  expect(await repository.maintain()).toMatchObject({ removedOrphanBlobs: 0 })
  await rm(manifest)
  await repository.maintain()
  expect(await repository.maintain()).toMatchObject({ removedOrphanBlobs: 1 })
  await expect(repository.readBlob(orphan)).rejects.toMatchObject({ code: 'HISTORY_CORRUPTED' })
  expect([await numbers(), await numbers('other')]).toEqual([[1], [1]])
})

test('a history moves only where no other one is', async () => {
  await capture('一', 'timer', 'local1')
  await capture('别的', 'timer', 'taken')
  await expect(service.migrateNoteId('u1', 'local1', 'taken')).rejects.toMatchObject({ code: 'WRITE_FAILED' })
  expect([await numbers('local1'), await numbers('taken')]).toEqual([[1], [1]])
  const moving = [0, 1].map(() => service.migrateNoteId('u1', 'local1', 'cloud1'))
  // The page does not know of the new id yet.
  await Promise.all([...moving, capture('二', 'timer', 'local1')])
  expect(await numbers('cloud1')).toEqual([2, 1])
  expect(await numbers('local1')).toEqual([2, 1])
  expect(await repository.readManifest('u1', 'local1')).toEqual({ state: 'missing' })
  await expect(service.list('u2', 'cloud1')).rejects.toMatchObject({ code: 'INVALID_REQUEST' })
})

test('a history whose note gets its cloud id on a full disk goes on there', async () => {
  await capture('一', 'timer', 'local1')
  faults.beforeManifestCommit = () => Promise.reject(new Error('disk full'))
  await service.migrateNoteId('u1', 'local1', 'cloud1')
  expect(await numbers('cloud1')).toEqual([1])
  delete faults.beforeManifestCommit
  await capture('二', 'timer', 'cloud1')
  expect(await numbers('cloud1')).toEqual([2, 1])
})

test('a version is kept with its pictures while the note moves to its cloud id', async () => {
  await mkdir(join(folder, 'cloud1/res'), { recursive: true })
  await writeFile(join(folder, 'cloud1/res/a.png'), PNG, 'latin1')
  await capture('一', 'timer', 'local1')
  // The clock is asked when the capture has its turn, and the history has to wait for that.
  const isCapturing = Promise.withResolvers<void>()
  onClock = isCapturing.resolve
  const moved = inNoteQueue('local1', () =>
    isCapturing.promise.then(() => service.migrateNoteId('u1', 'local1', 'cloud1')),
  )
  await Promise.all([capture('<img data-mce-jmq-id="a.png">', 'switch', 'local1'), moved])
  expect(await numbers('cloud1')).toEqual([2, 1])
})

test('pictures: what belongs to the note is kept, anything else is refused', async () => {
  const res = join(folder, 'n/res')
  await mkdir(res, { recursive: true })
  await writeFile(join(folder, 'secret.png'), PNG, 'latin1')
  await symlink(join(folder, 'secret.png'), join(res, 'link.png'))
  await writeFile(join(res, 'text.png'), 'text')
  await writeFile(join(res, 'fixed.png'), PNG, 'latin1')
  await chmod(join(res, 'fixed.png'), 0o444)
  const image = (name: string, src = '') => `<img data-mce-jmq-id="${name}" src="${src}">`
  for (const [html, message] of [
    [image('link.png'), '历史图片不得借用笔记目录外文件'],
    [image('text.png'), '历史资源不是受支持的安全栅格图片'],
    [image('gone.png'), '当前笔记引用的本地图片缺失'],
    [image('..'), '历史图片附件名称非法'],
    ['<img src="http://user:pass@host/a.png">', '远程图片只允许无凭据 HTTP(S) URL'],
  ] as const)
    await expect(capture(html)).rejects.toThrow(message)
  await capture(image('fixed.png') + image('gone.png', 'https://host/gone.png'))
  const [version] = await service.list('u1', 'n')
  const { resources } = await service.prepareRestore('u1', 'n', version?.versionId ?? '')
  expect(
    resources.map(({ reference, bytes }) => [reference.kind, bytes && Buffer.from(bytes).toString('latin1')]),
  ).toEqual([
    ['local-image', PNG],
    ['remote-image', undefined],
  ])
  // One file under two names.
  expect((await stat(join(res, 'fixed.png'))).nlink).toBe(2)
})
