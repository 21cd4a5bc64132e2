import { fork } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { endChild } from './end_child.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

test.each(['win32', 'linux'] as const)(
  'a child process writes its last changes before it ends: %s',
  async (platform) => {
    const folder = mkdtempSync(join(tmpdir(), 'end-child-'))
    onTestFinished(() => removeFolder(folder))
    const [script, written] = [join(folder, 'child.cjs'), join(folder, 'written')]
    const sign = platform === 'win32' ? 'disconnect' : 'SIGTERM'
    writeFileSync(
      script,
      `process.once('${sign}', () => setTimeout(() => {
      require('node:fs').writeFileSync(${JSON.stringify(written)}, '')
      process.exit()
    }, 50))
    setInterval(() => {}, 1000)
    process.send('ready')`,
    )
    const child = fork(script, { execArgv: [] })
    await once(child, 'message')
    await endChild(child, 60_000, platform)
    expect(existsSync(written)).toBe(true)
  },
)
