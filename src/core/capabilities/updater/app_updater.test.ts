import { createHash } from 'node:crypto'
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import type { ServerResponse } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { InstallerNotice } from '../../../base/installer_download.ts'
import { serveOnLoopback } from '../../testing/loopback_server.ts'
import { AppUpdater } from './app_updater.ts'
import { FileDownloadManager } from './file_download_manager.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'

let folder: string
let path: string
let marker: string
let installer: Buffer
let packageMd5: string
let address: string
let requests: number
let respond: (response: ServerResponse) => void
let notices: InstallerNotice[]
let quits: number
let updater: AppUpdater

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'installer-'))
  path = join(folder, 'installer')
  marker = join(folder, 'started')
  installer = Buffer.from(`#!/bin/sh\necho started > '${marker}'\n${'#'.repeat(500_000)}\n`)
  packageMd5 = createHash('md5').update(installer).digest('hex')
  requests = 0
  respond = (response) => response.writeHead(200, { 'content-length': installer.length }).end(installer)
  address = await serveOnLoopback((_request, response) => {
    requests += 1
    respond(response)
  })
  notices = []
  quits = 0
  updater = new AppUpdater(
    (event, data) => {
      if (event === 'quit-app') quits += 1
      else notices.push(data as InstallerNotice)
    },
    new FileDownloadManager(),
    path,
  )
})
afterEach(() => removeFolder(folder))

const record = (more = {}) => ({ packageUrl: address, packageMd5, ...more })
const outcome = () => vi.waitUntil(() => notices.find(({ what }) => what === 'success' || what === 'error'))
const whats = () => notices.map(({ what }) => what)

test('two windows that ask for the package share one download, and the installer really runs', async () => {
  await Promise.all([updater.doUpdate(record()), updater.doUpdate(record({ packageMd5: packageMd5.toUpperCase() }))])
  expect(await outcome()).toEqual({ what: 'success' })
  expect(requests).toBe(1)
  expect(whats().filter((what) => what === 'start')).toHaveLength(1)
  expect(notices.findLast(({ what }) => what === 'progress')).toEqual({
    what: 'progress',
    data: { file_size: installer.length, file_downloaded: installer.length },
  })

  notices.length = 0
  await updater.doUpdate(record())
  expect(notices).toEqual([{ what: 'success' }])
  expect(requests).toBe(1)

  await updater.startUpdateZ(path, true)
  await vi.waitUntil(() => existsSync(marker))
  expect(quits).toBe(1)
})

test('a package of unknown size replaces an outdated one', async () => {
  writeFileSync(path, 'the former version')
  respond = (response) => {
    response.write(installer.subarray(0, 1000))
    response.end(installer.subarray(1000))
  }
  await updater.doUpdate(record())
  expect(await outcome()).toEqual({ what: 'success' })
  expect(notices.find(({ what }) => what === 'progress')).toMatchObject({ data: { file_size: null } })
  expect(installer.equals(readFileSync(path))).toBe(true)
})

test.each<[string, number, (response: ServerResponse) => void]>([
  ['that is another one', -1, (response) => response.end('something else')],
  ['that is refused', -1, (response) => response.writeHead(404).end('not here')],
  [
    'cut half-way',
    -1,
    (response) => {
      response.writeHead(200, { 'content-length': installer.length })
      response.write(installer.subarray(0, 9000), () => response.destroy())
    },
  ],
  [
    'whose file vanishes on the way',
    -2,
    (response) => {
      response.write(installer.subarray(0, 9000))
      void vi
        .waitUntil(() => existsSync(`${path}.temp`))
        .then(() => (rmSync(`${path}.temp`), response.end(installer.subarray(9000))))
    },
  ],
])('nothing stays of a package %s', async (_case, data, answer) => {
  respond = answer
  await updater.doUpdate(record())
  expect(await outcome()).toEqual({ what: 'error', data })
  expect(readdirSync(folder)).toEqual([])
})

test('a cancelled download says nothing more, leaves nothing, and can begin again', async () => {
  const whole = respond
  respond = (response) => void response.writeHead(200, { 'content-length': installer.length }).write('half')
  await updater.doUpdate(record())
  await vi.waitUntil(() => existsSync(`${path}.temp`))
  updater.cancelDown()
  await vi.waitUntil(() => !existsSync(`${path}.temp`))
  respond = whole
  await updater.doUpdate(record())
  expect(await outcome()).toEqual({ what: 'success' })
})

test.each<[string, () => { named?: string; onLine?: object }]>([
  ['was changed after its check', () => (writeFileSync(path, `#!/bin/sh\ntouch '${marker}'`), {})],
  ['is gone', () => (rmSync(path), {})],
  ['a page names elsewhere', () => (writeFileSync(`${path}2`, installer, { mode: 0o700 }), { named: `${path}2` })],
  ['is not the one published since', () => ({ onLine: { packageMd5: '0'.repeat(32) } })],
])('a package that %s is not started, and the program stays', async (_case, prepare) => {
  await updater.doUpdate(record())
  await outcome()
  const { named = path, onLine } = prepare()
  await updater.startUpdateZ(named, true, onLine)
  expect(whats().at(-1)).toBe('install_error')
  expect([quits, existsSync(marker)]).toEqual([0, false])
})

test('a package of an earlier run is started only with the digest it was published with', async () => {
  writeFileSync(path, installer)
  await updater.startUpdateZ(path, true)
  expect(whats()).toEqual(['install_error'])
  await updater.startUpdateZ(path, true, record())
  await vi.waitUntil(() => existsSync(marker))
})
