import { mkdir, mkdtemp, readFile, readdir, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { DirDao } from './dir_dao.ts'
import { NoteListDao } from './note_list_dao.ts'
import { removeFolder } from '../../../../../dev/testing/remove_folder.ts'

async function openList(files: Record<string, string>) {
  const cachePath = await mkdtemp(join(tmpdir(), 'note-list-'))
  // A backup may still be on its way.
  onTestFinished(() => removeFolder(cachePath))
  for (const [name, text] of Object.entries(files)) {
    await mkdir(join(cachePath, name, '..'), { recursive: true })
    await writeFile(join(cachePath, name), text)
  }
  const dao = new NoteListDao({ userId: 'u1', cachePath, booksPath: '' }, () => [])
  const found = await dao.open()
  return { dao, found, cachePath, read: (name: string) => readFile(join(cachePath, name), 'utf8') }
}

test('a list of the oldest format is upgraded once; its handwritten notes count as not downloaded', async () => {
  const note = { noteId: 'a', type: '1', localAction: '5', unknown: { kept: true } }
  const old = { version: 0, list: [note, { noteId: 'b', localAction: 0, localActionV2: 4 }] }
  const { dao, read, cachePath } = await openList({ 'db.json': JSON.stringify(old), 'a/downloadInfo2.json': '{}' })
  expect(dao.selectOne('a')).toEqual({ ...note, localActionV2: 16 })
  expect(dao.selectOne('b')?.localActionV2).toBe(0)
  expect(JSON.parse(await read('db.json'))).toMatchObject({ version: 3, list: [{ noteId: 'a' }, { noteId: 'b' }] })
  expect(await readdir(join(cachePath, 'a'))).toEqual([])
  const noVersion = await openList({ 'db.json': '{"list":[{"noteId":"a","localAction":5}]}' })
  expect(noVersion.dao.selectOne('a')).toEqual({ noteId: 'a', localAction: 5 })
  expect(noVersion.dao.getVersion()).toBe(3)
})

test('a damaged list is set aside, and the backup of the last good start takes its place', async () => {
  const good = await openList({ 'db.json': JSON.stringify({ version: 3, list: [{ noteId: 'a' }] }) })
  await good.dao.setVersion(3)
  const backup = await good.read('db_bak.json')
  const cut = await openList({ 'db.json': '{"list": [{"noteId": "a"', 'db_bak.json': backup })
  expect([cut.found, cut.dao.selectOne('a')]).toEqual(['damaged', { noteId: 'a' }])
  expect((await readdir(cut.cachePath)).filter((name) => name.startsWith('db.json.damaged'))).toHaveLength(1)
  const empty = await openList({})
  expect([empty.found, await empty.read('db.json')]).toEqual(['missing', '{\n  "list": [],\n  "version": 3\n}'])
  await empty.dao.insertNoteList({ noteId: 'first' })
  await empty.dao.deleteNoteList('first')
  expect(JSON.parse(await empty.read('db_bak.json'))).toMatchObject({ list: [{ noteId: 'first' }] })
})

test('of a locked note the files show the title only, also after an update; unlocked it is whole again', async () => {
  const note = {
    noteId: 'a',
    noteName: 'title',
    summary: 'hushed',
    thumbInfo: { summaryHtml: '<p>hushed' },
    isEncrypt: 1,
  }
  const old = JSON.stringify({ version: 3, list: [note] })
  const { dao, read, cachePath } = await openList({ 'db.json': old, 'db_bak.json': old })
  const files = async () => (await read('db.json')) + (await read('db_bak.json'))
  await expect.poll(files).not.toContain('hushed')
  expect(await files()).toContain('title')
  expect(dao.selectOne('a')).toEqual(note)

  const next = new NoteListDao({ userId: 'u1', cachePath, booksPath: '' }, () => [])
  await next.open()
  expect(next.selectOne('a')).toEqual(note)
  await next.updateById('a', { isEncrypt: 0 })
  expect(JSON.parse(await read('db.json'))).toMatchObject({ list: [{ ...note, isEncrypt: 0 }] })
  await next.updateById('a', { isEncrypt: 1 })
  await expect.poll(files).not.toContain('hushed')
})

test('a folder file that nobody has begun gets the default folder', async () => {
  const { cachePath } = await openList({ 'dir.json': '{}' })
  const folders = new DirDao({ userId: 'u1', cachePath, booksPath: '' })
  await folders.open()
  expect(folders.getDirList(true)).toMatchObject([{ dirId: '0', dirName: '默认' }])
})

test('any history of changes leaves the text that a plain JSON writer would give', async () => {
  const list = Array.from({ length: 5 }, (_, place) => ({
    noteId: `n${place}`,
    noteName: `名\n"${place}`,
    createTime: place,
  }))
  const { dao, read } = await openList({ 'db.json': JSON.stringify({ list, version: 3 }, null, 2) })
  await dao.deleteNoteList('n1')
  await dao.updateNoteListV2({ noteId: 'n3', thumbInfo: { summaryHtml: '<p>\n</p>' }, localActionV2: 4 })
  await dao.updateNoteId('n4', 'n9')
  await dao.insertNoteList({ noteId: 'n5', dir: '0' })
  await dao.updateSeqById('n0', { dragEndIdx: 0 })
  const now = { list: ['n0', 'n2', 'n3', 'n9', 'n5'].map((noteId) => dao.selectOne(noteId)), version: 3 }
  expect(await read('db.json')).toBe(JSON.stringify(now, null, 2))
  expect(now.list.map((note) => note?.noteName?.at(-1))).toEqual(['0', '2', '3', '4', undefined])
})
