import { mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import { systemPicker, withExtension } from './file_dialogs.ts'

test.each([
  ['/out/周报', ['docx'], '/out/周报.docx'],
  ['/out/周报.v2', ['docx'], '/out/周报.v2.docx'],
  ['/out/周报.DOCX', ['docx'], '/out/周报.DOCX'],
  ['/out/a.jpg', ['png', 'jpg'], '/out/a.jpg'],
  ['/out/a', ['*'], '/out/a'],
])('a file saved as %s of %j is %s', (path, extensions, complete) =>
  expect(withExtension(path, [{ name: 'files', extensions }])).toBe(complete),
)

test.runIf(process.platform === 'linux')(
  'the dialog has UTF-8 where the locale is not installed, and takes any title',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'file-dialog-'))
    onTestFinished(() => removeFolder(folder))
    const standIn = join(folder, 'dialog')
    await writeFile(standIn, '#!/bin/sh\nexec locale charmap', { mode: 0o755 })
    vi.stubEnv('STRIVO_FILE_DIALOG', standIn)
    vi.stubEnv('LC_ALL', 'zh_CN.nowhere')
    expect(await systemPicker()({ kind: 'files', isMultiple: false, title: '周\0报' })).toEqual(['UTF-8'])
  },
)
