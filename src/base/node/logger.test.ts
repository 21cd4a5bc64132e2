import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'

test('app.log holds the entries and uncaught errors of a process that lives on; a broken pipe is no entry', () => {
  const appData = mkdtempSync(join(tmpdir(), 'logger-'))
  const script = `
    const { initLog, logger } = await import('${new URL('logger.ts', import.meta.url).href}')
    initLog()
    logger.log('started', 5, { userToken: 'hushed' })
    setTimeout(() => { throw new Error('made by the test') })
    setTimeout(() => { throw Object.assign(new Error('other side gone'), { code: 'EPIPE' }) }, 20)
    setTimeout(() => { logger.system(); logger.warn('still here') }, 40)`
  try {
    const options = { env: { APPDATA: appData }, encoding: 'utf8' } as const
    const printed = execFileSync(process.execPath, ['--input-type=module', '-e', script], options)
    expect(printed).toBe('runtimeMode \n')
    const log = readFileSync(join(appData, 'strivo', 'log', 'app.log'), 'utf8')
    expect(log).toMatch(/^\[\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3}\] \[info\] started 5 \{ userToken: '\*\*\*' \}\n/)
    expect(log).toContain('[error] Error: made by the test')
    expect(log).not.toContain('other side gone')
    expect(log).toMatch(/\n=+\n## system info\n\* CPUs: [\s\S]+\n\* Arch: \w+\n=+\n\[.*\] \[warn\] still here\n$/)
  } finally {
    rmSync(appData, { recursive: true })
  }
})
