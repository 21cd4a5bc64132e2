import { beforeEach, expect, test } from 'vitest'
import config from '../../base/config.ts'
import { fakeBridge } from './testing/fake_bridge.ts'
import { versionUtils } from './version_utils.ts'

beforeEach(() => {
  fakeBridge.reset()
  fakeBridge.files.set('/program/platform/linux/version_linux.json', '{"ver":"5.0.1.2","pro":"p"}')
  fakeBridge.answer('bridge:readFileMd5', () => 'abc1')
})

test.each([
  ['5.0.1.2', '5.0.1.10', -1],
  ['5.0.2', '5.0.1.10', -2],
  ['5.1.0.0', '5.0.9.9', 1],
  ['', '5', 0],
])('%s against %s gives %i', (a, b, order) => {
  expect(versionUtils.compareVersion(a, b)).toBe(order)
})

test.each([
  ['the newest is installed', { packageVersion: '5.0.1.2', packageMinVersion: '5.0.0.0' }, false, 0, false],
  ['nothing is published', null, false, 0, false],
  ['too old to update', { packageVersion: '6.0.0.0', packageMinVersion: '5.1.0.0' }, false, 0, false],
  ['to be downloaded', { packageVersion: '5.0.1.10', packageMinVersion: '5.0.0.0' }, false, 1, false],
  ['ready', { packageVersion: '5.0.1.10', packageMinVersion: '5.0.0.0', packageMd5: 'ABC1' }, true, 3, true],
  ['a wrong package', { packageVersion: '5.0.1.10', packageMinVersion: '5.0.0.0', packageMd5: 'x' }, true, 1, false],
])('at the start: %s', async (_case, latest, hasPackage, answer, keepsPackage) => {
  if (hasPackage) fakeBridge.files.set(shell.pkgPath, 'package')
  fakeBridge.onCloud(config.URL_UPDATE.get_product_info_other, () => ({ code: 200, data: latest }))
  expect(await versionUtils.launchCheck()).toBe(answer)
  expect(fakeBridge.files.has(shell.pkgPath)).toBe(keepsPackage)
  expect(fakeBridge.cloudCalls[0]?.fields).toMatchObject({ ver: '5.0.1.2', pro: 'p' })
})
