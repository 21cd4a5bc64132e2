import { chmod, mkdtemp, rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { LinuxARMEnvironment } from './node/linux_arm_environment.ts'
import { parseMixtureExportModules, serializeMixtureExportModules } from './note_export/mixture_export_modules.ts'
import { LanguageEnum, roleSeparation } from './role_separation.ts'

test.each([
  [undefined, ['page']],
  ['', ['page']],
  [' audio ', ['audio']],
  ['[]', []],
  ['{"a":1}', ['page']],
  ['["audio","page","x"]', ['page', 'audio']],
  ['[broken', ['page']],
])('the choice %j exports %j', (value, modules) => {
  expect(parseMixtureExportModules(value)).toEqual(modules)
  expect(parseMixtureExportModules(serializeMixtureExportModules(modules))).toEqual(modules)
})

test('a segment with two languages, or marked so, carries a translation; a name needs both of its marks', () => {
  const { Chinese, English, Japanese } = LanguageEnum
  const { TRANSLATE_TYPE, ROLE_NAME_TYPE, ROLE_TYPE, isTranslateModel, isRoleName } = roleSeparation
  expect([Chinese | English, Chinese, TRANSLATE_TYPE, Chinese | English | Japanese].map(isTranslateModel)).toEqual([
    true,
    false,
    true,
    false,
  ])
  expect([isRoleName(ROLE_NAME_TYPE), isRoleName(ROLE_NAME_TYPE | ROLE_TYPE)]).toEqual([false, true])
})

test.runIf(process.platform === 'linux')('shipped programs get their libraries and may be run', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'platform-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  const program = join(folder, 'tool')
  await writeFile(program, '#!/bin/sh\n')
  await chmod(program, 0o644)
  expect(LinuxARMEnvironment.fixExecutablePermissions(program)).toBe(true)
  expect((await stat(program)).mode & 0o777).toBe(0o755)
  expect(LinuxARMEnvironment.fixExecutablePermissions(join(folder, 'none'))).toBe(false)
  const folders = LinuxARMEnvironment.getEnvironmentForBinary(folder)['LD_LIBRARY_PATH']?.split(':') ?? []
  expect(folders).toContain('/usr/lib')
  expect(new Set(folders).size).toBe(folders.length)
  expect((await LinuxARMEnvironment.getBinaryDependencies(process.execPath)).join()).toContain('libc.so')
})
