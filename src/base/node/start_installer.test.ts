import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import { startInstaller } from './start_installer.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'installer-'))
  vi.stubEnv('PATH', `${folder}${delimiter}${process.env.PATH}`)
})
afterEach(async () => {
  vi.unstubAllEnvs()
  await removeFolder(folder)
})

/** Stands in for the shell of Windows, behind its question to the user. */
const answerConsent = (code: number) =>
  writeFileSync(
    join(folder, 'powershell'),
    `#!/bin/sh\necho "$STRIVO_INSTALLER|$STRIVO_INSTALLER_ARGUMENTS|$*" > '${folder}/asked'\nexit ${code}\n`,
    { mode: 0o755 },
  )

test('an installer that needs an administrator starts once the user agrees', async () => {
  const path = join(folder, `a'; calc.exe`)
  // the system refuses to start it just like that
  writeFileSync(path, '', { mode: 0o644 })
  answerConsent(0)
  await startInstaller(path, ['/S', '--force-run'], 'win32')
  const [file, args, script] = readFileSync(join(folder, 'asked'), 'utf8').split('|')
  expect([file, args]).toEqual([path, '/S --force-run'])
  expect(script).not.toContain('calc')
  answerConsent(1)
  await expect(startInstaller(path, [], 'win32')).rejects.toThrow('not allowed')
})
