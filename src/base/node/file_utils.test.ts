import { createCipheriv, randomBytes } from 'node:crypto'
import {
  chmodSync,
  existsSync,
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { windowsLacks } from '../../../dev/testing/windows_lacks.ts'
import { FileUtils } from './file_utils.ts'
import * as fileUtils2 from './file_utils2.ts'
import { setLogSink } from './log.ts'
import { genContentJson, removeContentJson, saveNoteAIGC } from './temp_file.ts'

/** A folder with a file, a folder, and links to a folder and to nothing. */
let root = ''
const at = (...parts: string[]) => join(root, ...parts)
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'files-'))
  mkdirSync(at('folder', 'inner'), { recursive: true })
  writeFileSync(at('folder', 'notes.final.pdf'), 'text')
  if (windowsLacks('links')) return
  symlinkSync(at('folder'), at('link'))
  symlinkSync(at('nothing'), at('dangling'))
})
afterEach(() => rmSync(root, { recursive: true }))

test.for([
  ['folder/notes.final.pdf', { file: true, folder: false, size: 4, text: 'text' }],
  ['folder', { file: false, folder: true, size: 0, text: undefined }],
  ['link', { file: true, folder: false, size: expect.any(Number), text: undefined }],
  ['dangling', { file: false, folder: false, size: 0, text: undefined }],
  ['nothing', { file: false, folder: false, size: 0, text: undefined }],
] as const)('%s is what it is', ([name, expected], { skip }) => {
  skip(name === 'link' && windowsLacks('links'), 'no links')
  const path = at(name)
  expect({
    file: FileUtils.existsSync(path),
    folder: FileUtils.existsFolderSync(path),
    size: FileUtils.sizeSync(path),
    text: FileUtils.readFileSync(path),
  }).toEqual(expected)
})

test('writing has happened on return, replaces whole, and tells its failure', async () => {
  const path = at('new', 'deep', 'a.txt')
  void FileUtils.writeFileSync(path, 'one')
  expect(readFileSync(path, 'utf8')).toBe('one')
  void FileUtils.renameSync(path, at('b.txt'))
  void FileUtils.unlinkSync(at('nothing'))
  expect(existsSync(at('b.txt'))).toBe(true)
  await expect(FileUtils.writeFileSync(at('folder'), 'x')).rejects.toThrow(/EISDIR|EPERM/)
  await expect(FileUtils.writeFileSync(at('b.txt', 'c.txt'), 'x')).rejects.toThrow(/ENOTDIR|ENOENT|EEXIST/)
  await FileUtils.mkdirs(at('b.txt'))
  expect(readFileSync(at('b.txt'), 'utf8')).toBe('one')
  expect(readdirSync(root).filter((name) => name.endsWith('.tmp'))).toEqual([])
})

test.skipIf(windowsLacks('links'))('removing a folder never reaches through a link', () => {
  symlinkSync(at('folder'), at('new-link'))
  mkdirSync(at('doomed'))
  symlinkSync(at('folder'), at('doomed', 'link'))
  FileUtils.rmraf(at('doomed'))
  FileUtils.rmraf(at('new-link'))
  expect([existsSync(at('doomed')), lstatSync(at('new-link')).isSymbolicLink()]).toEqual([false, true])
  fileUtils2.rmraf(at('new-link'))
  fileUtils2.rmraf(at('nothing'))
  expect(existsSync(at('new-link'))).toBe(false)
  expect(fileUtils2.listFiles(at('folder'))).toEqual([at('folder', 'notes.final.pdf')])
})

test('a folder is described with all it holds', () => {
  const notes = { name: 'notes', ext: '.pdf', path: at('folder'), fullpath: `${at('folder')}\\notes.pdf` }
  expect(FileUtils.fileToJson(at('folder'))).toEqual([{ name: 'inner', list: [] }, notes])
  expect(FileUtils.fileToJson(at('nothing'))).toBe(false)
})

test('pictures are stored from Base64; a failure is told, not thrown', async () => {
  expect(await FileUtils.writeImgSync(at('p', 'a.png'), 'data:image/png;base64,AAAA')).toEqual({
    code: 1,
    msg: '下载成功',
  })
  expect([...readFileSync(at('p', 'a.png'))]).toEqual([0, 0, 0])
  expect(await FileUtils.writeImgSync(at('folder', 'notes.final.pdf', 'a.png'), 'AAAA')).toMatchObject({ code: 0 })
  expect(await FileUtils.readFileMd5(at('p', 'a.png'))).toBe('693e9af84d3dfcc71e640e005bdc5e2e')
  expect(await FileUtils.getMatchingFiles(at('folder'), /n/g)).toEqual(['notes.final.pdf'])
  expect(await FileUtils.getMatchingFiles(at('nothing'), /n/)).toEqual([])
})

test('an encrypted download opens in place, and stays as it was when its key does not fit', async () => {
  const [key, iv] = [randomBytes(32), randomBytes(12)]
  const cipher = createCipheriv('aes-256-gcm', key, iv)
  const sealed = Buffer.concat([cipher.update('中文'), cipher.final()])
  writeFileSync(at('a'), sealed)
  const short = key.subarray(0, 16).toString('base64')
  await expect(FileUtils.decryption(at('a'), at('a.tmp'), short, iv.toString('base64'))).rejects.toThrow(
    'Invalid key length',
  )
  expect(readFileSync(at('a'))).toEqual(sealed)
  await FileUtils.decryption(at('a'), at('a.tmp'), key.toString('base64'), iv.toString('base64'))
  expect([readFileSync(at('a'), 'utf8'), existsSync(at('a.tmp'))]).toEqual(['中文', false])
})

test.runIf(process.platform === 'linux')('programs regain their permission to run', async () => {
  const lines: string[] = []
  setLogSink((_category, _level, text) => lines.push(text.replace(root, '')))
  const path = at('folder', 'notes.final.pdf')
  for (const mode of [0o644, 0o700, 0o755]) {
    chmodSync(path, mode)
    await FileUtils.ensureExecutable(path)
    expect(statSync(path).mode & 0o777).toBe(0o755)
  }
  expect(lines).toEqual([
    'Set execute permission (755) for: /folder/notes.final.pdf',
    'Updated permission to 755 for: /folder/notes.final.pdf',
  ])
})

test("removing the upload's scratch file leaves the user's data alone", async () => {
  mkdirSync(at('data', 'u1'), { recursive: true })
  writeFileSync(at('data', 'u1', 'db.json'), 'years of notes')
  for (const user of ['u1', 'u2']) {
    const path = await genContentJson(root, 'text', user)
    expect(readFileSync(path, 'utf8')).toBe('text')
    expect(removeContentJson(root, user)).toBe(true)
  }
  expect(readdirSync(at('data'))).toEqual(['u1'])
  expect(readdirSync(at('data', 'u1'))).toEqual(['db.json'])
  expect([await genContentJson(root, 'x', '../..'), await saveNoteAIGC('..', {}, root)]).toEqual(['', false])
})
