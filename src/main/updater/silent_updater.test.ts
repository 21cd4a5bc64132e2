import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { type RunningCloud, startCloud } from '../../../dev/cloud/cloud.ts'
import type { SilentUpdaterMessage } from '../../base/page_records.ts'
import { InstallMarker } from './install_marker.ts'
import { SilentUpdater } from './silent_updater.ts'
import { UpdateClient } from './update_client.ts'
import { getRuntimeChannel, joinUrl } from './update_feed.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const PROGRAM = '/Program/Strivo'
const MB = 1024 * 1024
let cloud: RunningCloud
let folder: string
let started: string
let markerFile: string
let messages: SilentUpdaterMessage[]
let quit: ReturnType<typeof vi.fn<() => void>>
let published = 0

beforeAll(async () => {
  cloud = await startCloud()
})
afterAll(() => cloud.close())
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'silent-updater-'))
  started = join(folder, 'started')
  markerFile = join(folder, 'marker.json')
  messages = []
  quit = vi.fn<() => void>()
})
afterEach(async () => {
  cloud.control.clearFaults()
  await removeFolder(folder)
})

const publish = async (more: { sha512?: string; version?: string } = {}) => {
  const version = `6.0.0.${(published += 1)}`
  const text = `#!/bin/sh\necho "$@" > '${started}'\nexit\n`
  await cloud.control.publishUpdate({ version, remark: '', package: text, sizeMb: 2, ...more })
  return version
}
async function start({ currentVersion = '5.0.0.0', channel = 'win/stable', executable = PROGRAM } = {}) {
  const feed = `${cloud.url}/test/releases/${channel}`
  const updater = new SilentUpdater({
    channel,
    currentVersion,
    client: new UpdateClient(fetch, join(folder, 'package'), feed, join(folder, 'app-update.yml')),
    marker: new InstallMarker(markerFile, executable),
    tell: (message) => void messages.push(message),
    quit,
  })
  await updater.enable()
  return updater
}
const events = () => messages.map(({ event }) => event).filter((event) => event !== 'download-progress')
const fetched = () => cloud.control.requests({ path: '.pkg' }).length
const packageFile = () => join(folder, 'package/update.exe')

test.each([
  ['win/stable', '', ['install-exit-preparing']],
  ['win/win7', '/S --force-run', []],
])('on %s a click installs what was fetched, and the next start confirms it once', async (channel, args, more) => {
  const version = await publish()
  const updater = await start({ channel })
  await updater.check()
  expect(events()).toEqual(['checking', 'available', 'download-started', 'downloaded'])
  const { progress } = messages.findLast(({ event }) => event === 'download-progress')?.state ?? {}
  expect(progress).toMatchObject({ percent: 100, transferred: progress?.total })
  expect(progress?.total).toBeGreaterThan(2 * MB)
  expect(updater.getState()).toEqual({
    enabled: true,
    status: 'downloaded',
    currentVersion: '5.0.0.0',
    targetVersion: version,
  })
  expect(existsSync(started)).toBe(false)

  expect(await updater.installNow()).toMatchObject({ ok: true })
  await expect.poll(() => existsSync(started) && readFileSync(started, 'utf8').trim()).toBe(args)
  await vi.waitUntil(() => quit.mock.calls.length)
  expect(events().slice(4)).toEqual(more)

  const installedVersion = { from_version: '5.0.0.0', target_version: version }
  const next = await start({ currentVersion: version, executable: PROGRAM.toUpperCase() })
  expect([next.getState(), next.getState()]).toEqual([
    { enabled: true, status: 'idle', currentVersion: version, installedVersion },
    { enabled: true, status: 'idle', currentVersion: version },
  ])
  expect([existsSync(markerFile), existsSync(packageFile())]).toEqual([false, false])
})

test('a package that was fetched before a restart is not fetched again', async () => {
  await publish()
  await (await start()).check()
  const before = fetched()
  const again = await start()
  await again.check()
  expect(again.getState().status).toBe('downloaded')
  expect(fetched()).toBe(before)
})

test.each<[string, () => Promise<unknown>]>([
  ['with another digest', () => publish({ sha512: 'AAAA' })],
  ['that breaks off', async () => (await publish(), cloud.control.fault({ path: '.pkg', cut: 'middle' }))],
  ['that is missing', async () => (await publish(), cloud.control.fault({ path: '.pkg', status: 404 }))],
])('a package %s is never there to be started, and the next check begins anew', async (_case, prepare) => {
  await prepare()
  const updater = await start()
  await updater.check()
  expect(updater.getState()).toMatchObject({ status: 'error', error: expect.any(String) as string })
  expect(events().filter((event) => event === 'error')).toHaveLength(1)
  expect(await updater.installNow()).toMatchObject({ ok: false, error: 'update-not-downloaded' })
  expect([existsSync(packageFile()), existsSync(markerFile)]).toEqual([false, false])
  await publish()
  await updater.check()
  expect(updater.getState().status).toBe('downloaded')
})

test('a page that asks for a download that has begun starts no second one', async () => {
  await publish()
  const updater = await start()
  const held = Promise.withResolvers<void>()
  cloud.control.fault({ path: '.pkg', count: 1, until: held.promise })
  const before = fetched()
  const check = updater.check()
  await vi.waitUntil(() => fetched() > before)
  expect(await updater.downloadNow()).toMatchObject({ ok: true, state: { status: 'available' } })
  held.resolve()
  await check
  expect(fetched()).toBe(before + 1)
  expect(updater.getState().status).toBe('downloaded')
})

test('a package that was changed after its download is not started', async () => {
  await publish()
  const updater = await start()
  await updater.check()
  const bytes = readFileSync(packageFile())
  bytes.write('#!/bin/sh\ntouch ', 0)
  writeFileSync(packageFile(), bytes)
  expect(await updater.installNow()).toMatchObject({ ok: false, state: { status: 'error' } })
  expect([existsSync(started), quit.mock.calls.length]).toEqual([false, 0])
})

test.each([
  ['an older version', '4.9.9.9'],
  ['the running version', '5.0.0.0'],
  ['an unfinished version', '7.0.0.0-beta'],
])('%s is no update', async (_case, version) => {
  const feed = async () => Response.json({ version, files: [{ url: 'a', size: 1, sha512: '' }] })
  const client = new UpdateClient(feed, folder, 'https://updates.example', '')
  expect(await client.findUpdate('5.0.0.0')).toBeUndefined()
})

test('a cancelled update comes back with the next check', async () => {
  await publish()
  const updater = await start()
  await updater.check()
  expect(updater.cancel()).toMatchObject({ ok: true, state: { status: 'cancelled' } })
  expect(await updater.installNow()).toMatchObject({ error: 'update-not-downloaded' })
  expect(await updater.downloadNow()).toMatchObject({ error: 'no-update-available' })
  await updater.check()
  expect(updater.getState().status).toBe('downloaded')
})

test.each([
  ['of another version stays for the next start', '{"targetVersion":"6.0.0.0"}', true],
  ['of another program stays', `{"targetVersion":"5.0.0.0","expectedExecutablePath":"/other"}`, true],
  ['that is broken goes', '{"targetVersion":', false],
])('a marker %s, and confirms nothing', async (_case, text, stays) => {
  writeFileSync(markerFile, text)
  const updater = await start()
  expect(updater.getState()).toEqual({ enabled: true, status: 'idle', currentVersion: '5.0.0.0' })
  expect(existsSync(markerFile)).toBe(stays)
})

test('each build has its channel', () => {
  const channelOf = (isMac: boolean, isWin7: boolean, arch: NodeJS.Architecture) =>
    getRuntimeChannel({ isMac, isWin7 }, arch)
  expect([
    channelOf(true, false, 'arm64'),
    channelOf(false, true, 'ia32'),
    channelOf(false, false, 'ia32'),
    channelOf(false, false, 'x64'),
  ]).toEqual(['mac/stable', 'win/win7', 'win/ia32', 'win/stable'])
  expect(joinUrl('https://a/b//', '/win/stable/', '', 'latest.json')).toBe('https://a/b/win/stable/latest.json')
})
