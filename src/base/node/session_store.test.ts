import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { canHold, hold } from '../../../dev/testing/held_files.ts'
import { windowsLacks } from '../../../dev/testing/windows_lacks.ts'

let appData = ''
beforeEach(() => void (appData = mkdtempSync(join(tmpdir(), 'session-'))))
afterEach(() => rmSync(appData, { recursive: true }))

const session = {
  userId: 'u1',
  token: 'hushed-t',
  secret: '',
  userToken: 'hushed-u',
  sn: 's1',
  refreshToken: 'hushed-r',
}

/** Runs a line of code in a process of its own, as the main process, the core and the daemon are; gives its result. */
function inProcess(code: string, args: string[] = [], env: Record<string, string> = { APPDATA: appData }): unknown {
  const modules = ['session_store.ts', 'cache_path.ts'].map((name) => new URL(name, import.meta.url).href)
  const script = `
    const store = await import('${modules[0]}'), { getCachePath } = await import('${modules[1]}')
    process.stdout.write(JSON.stringify(await (async () => ${code})() ?? null))`
  const options = { env, encoding: 'utf8' } as const
  return JSON.parse(execFileSync(process.execPath, ['--input-type=module', '-e', script, '--', ...args], options))
}

test('a session saved by the main process is protected on disk and whole in the core', () => {
  const extra = { ...session, nickname: 'Li', updatedAt: 1 }
  inProcess(`(getCachePath(), store.saveSession(${JSON.stringify(extra)}))`)
  const file = join(appData, 'strivo', 'offline_info')
  expect(readFileSync(file, 'utf8')).not.toContain('hushed')
  expect(statSync(file).mode & 0o777).toBe(windowsLacks('permissions') ? 0o666 : 0o600)
  expect(statSync(join(appData, 'strivo', 'secret.key')).mode & 0o777).toBe(windowsLacks('permissions') ? 0o666 : 0o600)

  // The core has no application-data folder in its environment, only its start parameters.
  const core = inProcess('store.loadSession()', ['--user', 'u1', join(appData, 'strivo')], { HOME: '/nowhere' })
  expect(core).toEqual({ ...extra, updatedAt: expect.any(Number) })
  expect((core as { updatedAt: number }).updatedAt).toBeGreaterThan(1)
  expect(inProcess('store.deleteSession().then(() => store.loadSession())')).toBeNull()
  expect(inProcess('store.deleteSession()')).toBeNull()
})

test.runIf(canHold)('nobody is signed in any more although another program holds the file of the session', () => {
  inProcess(`(getCachePath(), store.saveSession(${JSON.stringify(session)}))`)
  const release = hold(join(appData, 'strivo', 'offline_info'))
  try {
    expect(inProcess('store.deleteSession().then(() => store.loadSession())')).toBeNull()
  } finally {
    release()
  }
})

test('the command-line daemon has a session of its own', () => {
  inProcess(`store.saveSession(${JSON.stringify(session)}, 'cli')`)
  expect(readFileSync(join(appData, 'strivo', 'cli', 'offline_info.json'), 'utf8')).not.toContain('hushed')
  expect(inProcess(`Promise.all([store.loadSession('cli'), store.loadSession()])`)).toEqual([
    expect.objectContaining(session),
    null,
  ])
})

test('a plain file of an earlier version still loads; a damaged or incomplete one means nobody is signed in', () => {
  mkdirSync(join(appData, 'strivo'))
  const { secret: _, ...withoutSecret } = session
  const contents = [
    JSON.stringify(withoutSecret),
    JSON.stringify({ ...session, refreshToken: undefined }),
    JSON.stringify({ ...session, userToken: 'sealed:1:AAAA' }),
    '{"userId":',
    'null',
    '[]',
  ]
  const files = contents.map((text, index) => {
    const home = join(appData, String(index))
    mkdirSync(join(home, 'strivo'), { recursive: true })
    writeFileSync(join(home, 'strivo', 'offline_info'), text)
    return home
  })
  const load = `(async () => {
    const results = []
    for (const home of ${JSON.stringify(files)}) { process.env.APPDATA = home; results.push(await store.loadSession()) }
    return results
  })()`
  expect(inProcess(load)).toEqual([session, null, null, null, null, null])

  const [plain = ''] = files
  const protectedNow = `store.protectStoredSession().then(() => store.loadSession())`
  expect(inProcess(protectedNow, [], { APPDATA: plain })).toMatchObject(session)
  expect(readFileSync(join(plain, 'strivo', 'offline_info'), 'utf8')).not.toContain('hushed')
})
