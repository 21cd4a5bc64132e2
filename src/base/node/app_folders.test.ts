import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { appFolders, childEnvironment } from './app_folders.ts'

test('copies with folders of their own share no socket and no port, and their children agree with them', () => {
  const one = appFolders({ APPDATA: '/a/data', STRIVO_TEMP: '/a/tmp' }, 'linux')
  const two = appFolders({ APPDATA: '/b/data', STRIVO_TEMP: '/b/tmp' }, 'linux')
  expect(one.cacheRoot).toBe(join('/a/data/strivo'))
  expect(one.socketPath('selftest')).toBe(join('/a/tmp/selftest.sock'))
  expect(two.transferPort).not.toBe(one.transferPort)
  expect(two.corePorts).not.toEqual(one.corePorts)

  const env = { APPDATA: '/a/data', STRIVO_TEMP: '/a/tmp' }
  const child = appFolders(childEnvironment(one, env), 'linux')
  expect(child.corePorts).toEqual(one.corePorts)
})

test('an ordinary copy uses the known places', () => {
  const folders = appFolders({ HOME: '/home/li' }, 'linux')
  expect(folders).toMatchObject({ appData: '/home/li/.config', transferPort: 46587 })
  expect(folders.corePorts).toEqual({ first: 46588, last: 46688 })
  expect(folders.socketPath('selftest')).toBe(join(tmpdir(), 'selftest.sock'))
  expect(appFolders({ APPDATA: 'C:\\d' }, 'win32').socketPath('selftest')).toBe('\\\\.\\pipe\\selftest')
})

test('a deep temporary folder still gives a socket that the system accepts', () => {
  const deep = `/tmp/${'long/'.repeat(30)}`
  const path = appFolders({ STRIVO_TEMP: deep }, 'linux').socketPath('selftest')
  expect(Buffer.byteLength(path)).toBeLessThan(104)
  expect(path).not.toBe(appFolders({ STRIVO_TEMP: `${deep}2` }, 'linux').socketPath('selftest'))
})
