/** A real core on a disk that fills up or cuts files short, and before a cloud whose answers are hollow. */
import { mkdir, readFile, rm, truncate, writeFile } from 'node:fs/promises'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { startCloud } from '../../../../dev/cloud/cloud.ts'
import { TestDevice } from '../../../../dev/cloud/test_device.ts'
import { canHold, hold } from '../../../../dev/testing/held_files.ts'
import { canFillDisk, cutShort, fillDisk, freeDisk, sizeOf } from '../../testing/disk_faults.ts'
import { DATA_IN_USE_EXIT } from '../../../base/node/core_node_options.ts'
import { DAMAGED_NOTE, NOTE_ACTION_V2, NOTE_TYPE } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { HistoryPage } from '../../testing/history_page.ts'
import { CoreProcess } from '../../testing/core_process.ts'
import { holdAnswers } from '../../testing/hold_answers.ts'
import { SyncDevice } from '../../testing/sync_device.ts'

const UPLOAD = 'small/parseNoteFileToJmqNoteJson'
const JOURNAL = 'note_push_journal.jsonl'

async function openAccount() {
  const cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  const device = await SyncDevice.open(cloud, userId)
  onTestFinished(async () => {
    await device.close()
    await cloud.close()
  })
  const { control } = cloud
  return {
    cloud,
    control,
    userId,
    device,
    /** The names of the cloud's notes that are not deleted. */
    inCloud: () =>
      ((control.state({ userId })['notes'] ?? []) as { noteName: string; isDel: number }[])
        .filter((note) => !note.isDel)
        .map((note) => note.noteName)
        .toSorted(),
    /** Name and text of each note of the computer. */
    shown: async () => {
      const notes = await device.notes()
      const lines = notes.map(async ({ noteId, noteName }) => `${noteName} ${await device.textOf(noteId)}`)
      return (await Promise.all(lines)).toSorted()
    },
    synced: async (localId: string): Promise<string> => {
      expect((await device.sync()).lastSyncError).toBe('')
      return (await device.ask('/note/getRealId', { noteId: localId })).noteId
    },
    /** Starts a run and holds its first upload back, unstored, until `release`. */
    holdUpload: async (fault: { cut?: 'before' | 'after' } = {}) => {
      const { asked, answer: release } = holdAnswers(control, UPLOAD, fault)
      const run = device.sync().catch(() => undefined) // the core may be killed meanwhile
      await asked()
      return { run, release }
    },
  }
}

test.runIf(canFillDisk)('a disk that is full while the answer to a first upload comes costs no note', async () => {
  const { device, holdUpload, shown, inCloud, synced } = await openAccount()
  const localId = await device.create('<p>一</p>', '日记')
  const { run, release } = await holdUpload()
  fillDisk(device.core, (await sizeOf(device.core, JOURNAL)) + 20)
  release()
  await run
  freeDisk(device.core)
  await device.ask('/sync/pushOneNote', { noteId: localId })
  const noteId = await synced(localId)
  // The torn line must not take the next one with it.
  await truncate(join(device.core.folders.data, JOURNAL), await endOfFirstAnswer(device))
  await device.crash()
  expect(await device.ask('/note/getRealId', { noteId: localId })).toEqual({ noteId })
  await device.sync()
  await device.sync()
  expect([await shown(), inCloud()]).toEqual([['日记 <p>一</p>'], ['日记']])
})

test.runIf(canFillDisk).each([
  ['a full disk and an ordinary end', true],
  ['a power cut', false],
])('a new note keeps its name, folder and pin after %s during its first upload', async (_case, isFull) => {
  const { control, device, holdUpload, synced } = await openAccount()
  const { data } = device.core.folders
  // Only the changes of a large list go into a journal.
  await device.crash(async () => {
    const list = JSON.parse(await readFile(join(data, 'db.json'), 'utf8')) as object
    await writeFile(join(data, 'db.json'), JSON.stringify({ ...list, filler: 'x'.repeat(100_000) }))
  })
  const quit = async () => {
    control.fault({ path: '', cut: 'before', count: 100 }) // or the core would send at its end what waits
    device.core.child.kill('SIGTERM')
    await device.core.exited
    control.clearFaults()
  }
  const { tempId } = await device.ask('/dir/create', { dirName: '廊桥', pid: '0' })
  await device.sync()
  const noteId = await device.create('<p>一</p>', '旧名')
  await device.ask('/list/renameNote', { noteId, noteName: '新名' })
  await device.ask('/list/move', { noteId, dir: tempId, dirName: '廊桥' })
  await device.ask('/list/setTop', { noteId })
  await quit()
  await device.crash()
  const { run, release } = await holdUpload()
  if (isFull) fillDisk(device.core, (await sizeOf(device.core, JOURNAL)) + 200)
  release()
  await run
  await (isFull ? quit() : device.core.stop())
  expect(existsSync(join(data, 'db.json.journal'))).toBe(!isFull)
  await device.crash(() => cutShort(device.core, 'db.json.journal', 0.9))
  const [note, ...others] = await device.notes()
  const folder = (await device.folders()).find((one) => one.dirName === '廊桥')
  expect([note?.noteName, note?.isTop, others]).toEqual(['新名', 1, []])
  expect([folder?.dirId, folder?.tempId]).toContain(note?.dir)
  expect(await device.textOf(note?.noteId ?? '')).toBe('<p>一</p>')
  await synced(noteId)
})

test.runIf(canHold)(
  'folders that are held keep no core from starting, and a new note in one can be read and stays one',
  async () => {
    const { device, control, inCloud, shown, synced, userId } = await openAccount()
    const localId = await device.create('<p>一</p>', '日记')
    const { data } = device.core.folders
    const leftUpload = join(data, '1700000000000') // of the calendar
    await mkdir(leftUpload)
    await writeFile(join(leftUpload, 'schedule.json'), '{}')
    const releases = [join(data, localId), leftUpload].map(hold)
    try {
      await device.sync()
      await device.crash()
      control.createNote({
        userId,
        note: { type: '10', noteName: '别处' },
        content: { content: '{"html":"<p>二</p>"}' },
      })
      await device.sync()
      expect(await shown()).toEqual(['别处 <p>二</p>', '日记 <p>一</p>'])
    } finally {
      for (const release of releases) release()
    }
    await synced(localId)
    expect([await shown(), inCloud()]).toEqual([
      ['别处 <p>二</p>', '日记 <p>一</p>'],
      ['别处', '日记'],
    ])
  },
)

test('a new note that the cloud does not tell of keeps no other note waiting', async () => {
  const { device, control, holdUpload, inCloud, shown, synced, userId } = await openAccount()
  const localId = await device.create('<p>一</p>', '日记')
  const { run, release } = await holdUpload({ cut: 'after' })
  control.fault({ path: 'getNoteDetail', code: 500, count: 100 })
  release()
  await run
  control.clearFaults()
  control.createNote({ userId, note: { type: '10', noteName: '别处' }, content: { content: '{"html":"<p>二</p>"}' } })
  const [own] = control.state({ userId })['notes'] as { noteId: string }[]
  const tell = (content: string) => control.changeNote({ userId, noteId: own?.noteId ?? '', content: { content } })
  tell('')
  expect((await device.sync()).lastSyncError).not.toBe('')
  expect(await shown()).toEqual(['别处 <p>二</p>', '日记 <p>一</p>'])
  tell('{"type":"10","html":"<p>一</p>"}')
  await synced(localId)
  expect([await shown(), inCloud()]).toEqual([
    ['别处 <p>二</p>', '日记 <p>一</p>'],
    ['别处', '日记'],
  ])
})

test('a core that outlives its killed program leaves the next one no note twice', async () => {
  const { cloud, userId, device, holdUpload, inCloud } = await openAccount()
  await device.create('<p>一</p>', '日记')
  const { release } = await holdUpload()
  device.core.child.disconnect()
  const opening = SyncDevice.open(cloud, userId, device.core.folders.appData)
  await Promise.race([opening, device.core.exited])
  release()
  const next = await opening
  try {
    await device.core.exited
    for (let run = 0; run < 2; run++) expect((await next.sync()).lastSyncError).toBe('')
    const notes = await next.notes()
    expect([notes.map(({ noteName }) => noteName), inCloud()]).toEqual([['日记'], ['日记']])
    expect(await next.textOf(notes[0]?.noteId ?? '')).toBe('<p>一</p>')
  } finally {
    await next.core.stop()
  }
})

test('a new note that another version has sent and fetched anew is one note, with its last name', async () => {
  const { device, inCloud, synced } = await openAccount()
  const localId = await device.create('<p>字</p>', '旧名')
  const noteId = await synced(localId)
  await device.crash(async () => {
    const path = join(device.core.folders.data, 'db.json')
    const { list, ...head } = JSON.parse(await readFile(path, 'utf8')) as { list: StoredNote[] }
    const unsent = { noteName: '新名', syntime: 0, localActionV2: NOTE_ACTION_V2.CREATE }
    const first = { ...list.find((note) => note.noteId === noteId), noteId: localId, ...unsent }
    await writeFile(path, JSON.stringify({ ...head, list: [...list, first] }))
  })
  expect((await device.notes()).map((note) => [note.noteId, note.noteName])).toEqual([[noteId, '新名']])
  expect(await device.textOf(noteId)).toBe('<p>字</p>')
  await synced(localId)
  expect(inCloud()).toEqual(['新名'])
})

test('a kill right after a folder has got its cloud id takes no note out of it', async () => {
  const { device, control } = await openAccount()
  const { tempId } = await device.ask('/dir/create', { dirName: '廊桥', pid: '0' })
  const noteId = await device.create('<p>一</p>', '日记', { dirId: tempId, dirName: '廊桥' })
  const path = 'dir/getListAllByUserIdPc'
  control.fault({ path, silent: true })
  void device.sync().catch(() => undefined) // cut off below
  await expect.poll(() => control.requests({ path })).toHaveLength(1)
  await device.write(noteId, '<p>二</p>')
  await device.crash()
  const [note] = await device.notes()
  const folder = (await device.folders()).find((one) => one.dirName === '廊桥')
  expect([folder?.dirId, folder?.tempId]).toContain(note?.dir)
})

test.runIf(canFillDisk)('on a full disk a note can be deleted, which makes room', async () => {
  const { device, inCloud, synced } = await openAccount()
  const noteId = await synced(await device.create('<p>一</p>', '日记'))
  fillDisk(device.core, 0)
  await device.ask('/recycle/recycleNote', { noteId })
  await device.ask('/recycle/removeNote', { noteId })
  expect(existsSync(join(device.core.folders.data, noteId))).toBe(false)
  freeDisk(device.core)
  await device.sync()
  expect([await device.notes(), inCloud()]).toEqual([[], []])
})

test('a text whose list of pictures is none arrives, and so does its neighbour', async () => {
  const { cloud, userId, device } = await openAccount()
  for (const [noteName, attachments] of Object.entries({ 甲: {}, 乙: 'x', 丙: [null, 7], 丁: [] })) {
    const content = { content: JSON.stringify({ type: '10', html: `<p>${noteName}</p>`, attachments }) }
    cloud.control.createNote({ userId, note: { type: '10', noteName }, content })
  }
  expect((await device.sync()).lastSyncError).toBe('')
  const notes = await device.notes()
  const texts = await Promise.all(notes.map(({ noteId }) => device.textOf(noteId)))
  expect(texts.toSorted()).toEqual(['<p>丁</p>', '<p>丙</p>', '<p>乙</p>', '<p>甲</p>'])
})

test.each(['{"chan', '{"changes":[null]}'])('a damaged log of changed files costs no upload: %s', async (damaged) => {
  const { cloud, userId, device } = await openAccount()
  const noteId = await device.createMap('桥', '廊桥')
  await writeFile(join(device.core.folders.data, noteId, 'change.json'), damaged)
  expect((await device.sync()).lastSyncError).toBe('')
  const other = await SyncDevice.open(cloud, userId)
  onTestFinished(() => other.close())
  await other.sync()
  expect(await other.textOf((await other.notes())[0]?.noteId ?? '')).toBe('桥')
})

test.each([
  ['version', '<p>二</p>'],
  ['cloud', '<p>一</p>'],
] as const)('a damaged note with unsent words takes the %s, and holds up no sync', async (source, text) => {
  const { device, synced } = await openAccount()
  const noteId = await synced(await device.create('<p>一</p>', '日记'))
  const payload = { title: '日记', html: '<p>二</p>', extContent: '' }
  await device.write(noteId, payload.html)
  const page = new HistoryPage(device.core, noteId, NOTE_TYPE.RICH)
  expect((await page.capture(payload)).code).toBe(200)
  const path = join(device.core.folders.data, noteId, 'note_json')
  await truncate(path, 7)
  expect((await device.core.call('/note/getDetail', { noteId })).code).toBe(DAMAGED_NOTE)
  expect((await device.sync()).lastSyncError).toBe('')
  expect((await device.core.call('/sync/shareNote', { noteId })).msg).toBe('笔记上传失败')
  await device.ask('/note/mendNote', { noteId, source })
  expect(await device.textOf(noteId)).toBe(text)
  expect((await page.list()).data).not.toEqual([])
  expect((await device.sync()).lastSyncError).toBe('')
  expect((await device.notes())[0]).toMatchObject({ noteId, localActionV2: 0 })
})

test('a core that does not end keeps the next one from the notes', async () => {
  const { cloud, userId, device } = await openAccount()
  const second = await CoreProcess.fork({ userId, cloud: cloud.url, appData: device.core.folders.appData })
  expect(await second.exited).toEqual({ code: DATA_IN_USE_EXIT, signal: null })
  expect(second.events).toEqual([])
})

test('a journal that has lost an answer deletes no note', async () => {
  const { device, shown, inCloud, synced } = await openAccount()
  await synced(await device.create('<p>一</p>', '日记'))
  await device.crash(() => cutShort(device.core, JOURNAL, 0.9))
  await device.sync()
  await device.sync()
  expect([await shown(), inCloud()]).toEqual([['日记 <p>一</p>'], ['日记']])
})

test('a note that the user deleted during an unanswered first upload stays deleted after a restart', async () => {
  const { device, holdUpload, control, shown, inCloud } = await openAccount()
  const noteId = await device.create('<p>一</p>', '废稿')
  const { run, release } = await holdUpload({ cut: 'after' })
  await device.deleteForGood(noteId)
  control.fault({ path: 'getNoteIdByLocalId', code: 500 })
  release()
  await run
  expect(inCloud()).toEqual(['废稿'])
  await device.crash()
  await device.crash()
  await device.sync()
  await device.sync()
  expect([await shown(), inCloud()]).toEqual([[], []])
})

test.each([
  ['cut to nothing', (device: SyncDevice) => cutShort(device.core, 'db.json', 0)],
  ['cut in half', (device: SyncDevice) => cutShort(device.core, 'db.json', 0.5)],
  ['an empty object', ({ core }: SyncDevice) => writeFile(join(core.folders.data, 'db.json'), '{}')],
  [
    'gone with its backup',
    async ({ core }: SyncDevice) => {
      for (const name of ['db.json', 'db_bak.json']) await rm(join(core.folders.data, name))
    },
  ],
])('unsent work outlives a list that is %s', async (_case, damage) => {
  const { device, shown, inCloud, synced } = await openAccount()
  const text = await synced(await device.create('<p>旧</p>', 'a'))
  const map = await synced(await device.createMap('旧', 'b'))
  const dropped = await device.create('<p>不要</p>', 'x')
  await device.crash()
  await device.deleteForGood(dropped)
  await device.write(text, '<p>已同步</p>')
  await synced(await device.create('<p>已同步</p>', 'c'))
  await device.write(text, '<p>未同步</p>')
  await device.writeMap(map, '未同步')
  await device.create('<p>新</p>', 'd')
  await device.createMap('新', 'e')
  const before = await shown()

  await device.crash(() => damage(device))
  expect(await shown()).toEqual(before)
  expect(await device.core.readLog('note')).toContain('[note_list] recovered')
  expect((await device.sync()).lastSyncError).toBe('')
  expect([await shown(), inCloud()]).toEqual([before, ['a', 'b', 'c', 'd', 'e']])
})

test('the backup of a lost list takes back no name that the cloud has got since', async () => {
  const { device, shown, inCloud, synced } = await openAccount()
  const noteId = await device.create('<p>一</p>', '旧名')
  await device.crash()
  await synced(noteId)
  await device.ask('/list/renameNote', { noteId, noteName: '新名' })
  await synced(noteId)
  await device.crash(() => cutShort(device.core, 'db.json', 0))
  await device.sync()
  expect([await shown(), inCloud()]).toEqual([['新名 <p>一</p>'], ['新名']])
})

test('the whole records of a store that was cut short are kept', async () => {
  const { device } = await openAccount()
  for (const dirName of ['"甲}', '乙']) {
    await device.ask('/dir/create', { dirName, pid: '0' })
    await device.ask('/things/createDir', { dirName })
  }
  const { data } = device.core.folders
  await device.crash(async () => {
    for (const name of ['dir.json', 'things_dir_db.json'])
      await truncate(join(data, name), (await sizeOf(device.core, name)) - 50)
  })
  await device.crash()
  expect((await device.folders()).map((folder) => folder.dirName)).toEqual(['默认', '"甲}'])
  expect((await device.ask('/things/getDirList')).map((list) => list.name)).toContain('"甲}')
})

test('a picture whose upload failed goes up with a later run, and no run succeeds before', async () => {
  const { device, cloud, control, userId } = await openAccount()
  const name = 'late.png'
  const source = join(device.core.folders.appData, name)
  await writeFile(source, 'picture')
  const localId = await device.create(`<p><img data-mce-jmq-id="${name}" src="${name}"></p>`, '图')
  await device.ask('/note/addImgFile', { noteId: localId, srcPath: source, objectName: name })
  control.fault({ path: 'getUploadUrl', code: 500, count: 3 })
  expect((await device.sync()).lastSyncSucceeded).toBe(false)
  const { noteId } = await device.ask('/note/getRealId', { noteId: localId })
  expect((await device.core.call('/sync/shareNote', { noteId })).msg).toBe('笔记上传失败')
  expect(await device.ask('/sync/hasUnsentChanges')).toBe(true)
  // The picture holds up no change of another device.
  control.changeNote({ userId, noteId, note: { noteName: '改名' } })
  await device.crash()
  expect((await device.sync()).lastSyncSucceeded).toBe(false)
  expect((await device.notes()).map((note) => note.noteName)).toEqual(['改名'])
  expect((await device.sync()).lastSyncSucceeded).toBe(true)
  const object = { dir: 'image', objectName: name }
  expect((await new TestDevice(cloud, userId).call('common/common/getDownloadUrl', object)).data.code).toBe(true)
})

test.runIf(canFillDisk).each([
  ['whole', 1],
  ['damaged', 0],
])('on a full disk the core starts with a %s list: notes are read, saves refused', async (_case, share) => {
  const { device, shown, inCloud, synced } = await openAccount()
  const noteId = await synced(await device.create('<p>一</p>', 'a'))
  await device.create('<p>二</p>', 'b')
  await device.crash(() => cutShort(device.core, 'db.json', share), { isDiskFull: true })
  expect(await shown()).toEqual(['a <p>一</p>', 'b <p>二</p>'])
  const refused = await device.core.call('/note/saveRichNote', { noteId, html: '<p>三</p>', contentText: '三' })
  expect(refused).toMatchObject({ code: 500, msg: expect.stringMatching(/./) })
  freeDisk(device.core)
  await device.write(noteId, '<p>三</p>')
  await device.crash()
  expect((await device.sync()).lastSyncError).toBe('')
  expect([await shown(), inCloud()]).toEqual([
    ['a <p>三</p>', 'b <p>二</p>'],
    ['a', 'b'],
  ])
})

test('a hollow detail is a failed pull: the content stays, and the next run fetches it', async () => {
  const { device, control, userId, synced } = await openAccount()
  const text = await synced(await device.create('<p>旧</p>', 'a'))
  const map = await synced(await device.createMap('旧', 'b'))
  const cases = [
    [text, '{}'],
    [map, ''],
    [map, undefined],
    [map, '{}'],
  ] as const
  for (const [place, [noteId, content]] of cases.entries()) {
    const before = await device.textOf(noteId)
    control.changeNote({ userId, noteId, note: { noteName: `name ${place}` } })
    control.fault({ path: 'getNoteDetail', data: { content } })
    expect([(await device.sync()).lastSyncSucceeded, await device.textOf(noteId)]).toEqual([false, before])
    expect((await device.sync()).lastSyncSucceeded).toBe(true)
    expect((await device.ask('/list/getById', { noteId }))?.noteName).toBe(`name ${place}`)
  }
})

test('a lost answer, an edit and a crash during the next upload are no conflict', async () => {
  const { device, control, holdUpload, shown, inCloud, synced } = await openAccount()
  const noteId = await synced(await device.create('<p>一</p>', 'a'))
  await device.crash()
  await device.write(noteId, '<p>二</p>')
  control.fault({ path: UPLOAD, cut: 'after' })
  await device.sync()
  await device.write(noteId, '<p>三</p>')
  const { release } = await holdUpload({ cut: 'before' })
  await device.crash()
  release()
  await device.sync()
  expect([await shown(), inCloud()]).toEqual([['a <p>三</p>'], ['a']])
})

test('a note whose folder is missing or deleted is listed and counted in the default folder', async () => {
  const { device, control, userId, synced } = await openAccount()
  const { tempId } = await device.ask('/dir/create', { dirName: '旧', pid: '0' })
  await device.ask('/dir/delete', { dirId: tempId })
  await device.sync()
  const deleted = (await device.folders()).find((folder) => folder.tempId === tempId)?.dirId ?? ''
  for (const dir of [deleted, 'unknown'])
    control.changeNote({ userId, noteId: await synced(await device.create('<p>一</p>', dir)), note: { dir } })
  await device.sync()
  expect(await device.ask('/list/listInDirById', { dirId: '0' })).toHaveLength(2)
  expect(await device.ask('/dir/list')).toMatchObject([{ dirId: '0', length: 2 }])
})

async function endOfFirstAnswer({ core }: SyncDevice): Promise<number> {
  const text = await readFile(join(core.folders.data, JOURNAL), 'utf8')
  return text.indexOf('\n', text.indexOf('"protime"')) + 1
}

test.each([
  ['the program ends', ({ core }: SyncDevice) => core.child.kill('SIGTERM')],
  ['the program is gone', ({ core }: SyncDevice) => core.child.disconnect()],
])('when %s, the last words go up before the core ends', async (_case, end) => {
  const { cloud, userId, device, synced } = await openAccount()
  const noteId = await synced(await device.create('<p>一</p>', '日记'))
  await device.write(noteId, '<p>二</p>')
  end(device)
  await device.core.exited
  const other = await SyncDevice.open(cloud, userId)
  onTestFinished(() => other.close())
  await other.sync()
  expect(await other.textOf(noteId)).toBe('<p>二</p>')
})
