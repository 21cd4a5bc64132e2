import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { canHold } from '../../../dev/testing/held_files.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'
import { prepareProfile } from './browser.ts'

test('a page that was enlarged once has its own size again at the next start', async () => {
  const profile = mkdtempSync(join(tmpdir(), 'profile-'))
  onTestFinished(() => removeFolder(profile))
  const file = join(profile, 'Default', 'Preferences')
  mkdirSync(join(profile, 'Default'))
  const others = { partition: { cookies: 1 }, browser: { custom_chrome_frame: false } }
  const enlarged = { x: { 'file:///main.html': { zoom_level: 5 } } }
  writeFileSync(file, JSON.stringify({ ...others, partition: { cookies: 1, per_host_zoom_levels: enlarged } }))
  await prepareProfile(profile)
  const stored = JSON.parse(readFileSync(file, 'utf8'))
  expect(stored).toMatchObject(others)
  expect(stored.partition).toEqual(others.partition)
})

test.runIf(canHold)('on a full disk the browser starts with what is there', async () => {
  const profile = mkdtempSync(join(tmpdir(), 'profile-'))
  execFileSync('mount', ['-t', 'tmpfs', '-o', 'size=64k', 'tmpfs', profile])
  onTestFinished(() => {
    execFileSync('umount', [profile])
    return removeFolder(profile)
  })
  const root = await prepareProfile(profile)
  const file = join(profile, 'Default', 'Preferences')
  const settings = JSON.stringify({ text: 'x'.repeat(4000) }) // with more in it, it would need another block
  writeFileSync(file, settings)
  expect(() => writeFileSync(join(profile, 'rest'), Buffer.alloc(65_536))).toThrow('ENOSPC')
  expect(await prepareProfile(profile)).toBe(root)
  expect(readFileSync(file, 'utf8')).toBe(settings)
})
