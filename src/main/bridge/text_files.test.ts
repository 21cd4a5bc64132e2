import {
  chmodSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { windowsLacks } from '../../../dev/testing/windows_lacks.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import { readTextFile, saveTextFile } from './text_files.ts'

const root = mkdtempSync(join(tmpdir(), 'text-files-'))
afterAll(() => removeFolder(root))

let count = 0
function folderWith(files: Readonly<Record<string, string | Buffer>>): string {
  const folder = join(root, String((count += 1)))
  mkdirSync(folder)
  for (const [name, content] of Object.entries(files)) writeFileSync(join(folder, name), content)
  return folder
}

const contentsOf = (folder: string) =>
  Object.fromEntries(readdirSync(folder).map((name) => [name, readFileSync(join(folder, name), 'utf8')]))

test.each([
  ['as it was read, it is replaced', { 'a.md': 'old' }, { 'a.md': 'new' }],
  ['changed meanwhile, both texts stay', { 'a.md': 'other' }, { 'a.md': 'other', 'a（冲突副本）.md': 'new' }],
  ['deleted, the edit still has a file', {}, { 'a（冲突副本）.md': 'new' }],
  [
    'changed again, no copy is replaced',
    { 'a.md': 'other', 'a（冲突副本）.md': 'first' },
    { 'a.md': 'other', 'a（冲突副本）.md': 'first', 'a（冲突副本）(1).md': 'new' },
  ],
])('a file is edited: %s', async (_case, before, after) => {
  const folder = folderWith(before)
  const path = join(folder, 'a.md')
  const saved = await saveTextFile(path, 'old', 'new')
  expect(contentsOf(folder)).toEqual(after)
  expect(readFileSync(saved.path, 'utf8')).toBe('new')
  // the answer was lost, and the edit comes again
  expect(await saveTextFile(path, 'old', 'new')).toEqual(saved)
  expect(contentsOf(folder)).toEqual(after)
})

test('an edited file keeps its permissions', async () => {
  const path = join(folderWith({ 'a.md': 'old' }), 'a.md')
  chmodSync(path, 0o600)
  await saveTextFile(path, 'old', 'new')
  expect(statSync(path).mode & 0o777).toBe(windowsLacks('permissions') ? 0o666 : 0o600)
})

test.skipIf(windowsLacks('links'))(
  'a link is edited within its folder, and never written through into another',
  async () => {
    const outside = folderWith({ 'a.md': 'old' })
    const folder = folderWith({ 'own.md': 'old' })
    symlinkSync('own.md', join(folder, 'link.md'))
    symlinkSync(join(outside, 'a.md'), join(folder, 'out.md'))
    await saveTextFile(join(folder, 'link.md'), 'old', 'new')
    expect(contentsOf(folder)).toEqual({ 'own.md': 'new', 'link.md': 'new', 'out.md': 'old' })
    expect(await readTextFile(join(folder, 'out.md'))).toEqual({ text: 'old', isWritable: false })
    await expect(saveTextFile(join(folder, 'out.md'), 'old', 'new')).rejects.toThrow('link')
    expect(contentsOf(outside)).toEqual({ 'a.md': 'old' })
  },
)

test('what is not UTF-8 is for reading only', async () => {
  const folder = folderWith({ 'a.md': Buffer.from([0xd6, 0xd0]) })
  expect(await readTextFile(join(folder, 'a.md'))).toMatchObject({ isWritable: false })
})
