import { mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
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
