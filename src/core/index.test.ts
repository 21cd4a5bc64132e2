import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync, readdirSync } from 'node:fs'
import { cp, mkdtemp, readFile, stat } from 'node:fs/promises'
import { createServer } from 'node:net'
import { networkInterfaces, tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest'
import { windowsLacks } from '../../dev/testing/windows_lacks.ts'
import { buildStale } from '../../scripts/build_stale.ts'
import { BUILT, CoreProcess, startCore } from './testing/core_process.ts'
import { removeFolder } from '../../dev/testing/remove_folder.ts'

describe('a running core', () => {
  let core: CoreProcess
  beforeAll(async () => {
    core = await startCore({
      proxy: { type: 'http', host: '127.0.0.1', port: '9', username: 'me', password: 'proxy-password-1' },
    })
  })
  afterAll(() => core.stop())

  test('has made the folders of its user and listens on the loopback address alone', async () => {
    const { cacheRoot } = core.folders
    for (const folder of ['data/u1', 'books/u1', 'log'])
      expect((await stat(join(cacheRoot, folder))).isDirectory()).toBe(true)
    const outside = Object.values(networkInterfaces())
      .flat()
      .filter((address) => address && !address.internal && address.family === 'IPv4')
    for (const address of outside)
      await expect(fetch(`http://${address?.address}:${core.port}/sync/status`)).rejects.toThrow('fetch failed')
  })

  test('says who it serves, but keeps every secret out of its logs and its console', async () => {
    const log = await core.readLog('note')
    expect(log).toContain('## system info')
    expect(log).toMatch(/"userId":"u1".*\n.*"proxyContext:",{"type":"http","host":"127.0.0.1","port":"9"/)
    const secrets = ['access-token-1', 'login-secret-1', 'user-token-1', 'refresh-token-1', 'proxy-password-1']
    for (const secret of [...secrets, ...Object.values(core.security).map(String)])
      expect(log + core.output).not.toContain(secret)
  })

  test('lives on after broken and unknown messages', async () => {
    core.child.send('{"event":')
    core.child.send('null')
    core.child.send(JSON.stringify({ event: 'nobody_knows_this' }))
    await expect.poll(() => core.output).toContain('ipc server no case of : nobody_knows_this')
    expect((await core.request('/')).status).toBe(404)
  })
})

test.skipIf(windowsLacks('signals'))(
  'survives its own errors, and gives its secrets to no process that it starts',
  async () => {
    const script = `
    import { spawnSync } from 'node:child_process'
    process.once('SIGUSR2', () => {
      setImmediate(() => { throw new Error('thrown late') })
      setImmediate(() => { void Promise.reject(new Error('nobody waits')) })
      const show = 'console.log("child of the core", JSON.stringify(process.env), "end")'
      process.stdout.write(spawnSync(process.execPath, ['-e', show], { env: { ...process.env, NODE_OPTIONS: '' } }).stdout)
    })`
    const options = `--import=data:text/javascript,${encodeURIComponent(script)}`
    const core = await startCore({ env: { NODE_OPTIONS: options } })
    onTestFinished(() => core.stop())
    core.child.kill('SIGUSR2')
    await expect.poll(() => core.output).toMatch(/child of the core[^]* end/)
    await expect.poll(() => core.output).toMatch(/"uncaughtException:",.*thrown late/)
    await expect.poll(() => core.output).toMatch(/"Unhandled Rejection at: Promise",.*"reason:",.*nobody waits/)
    expect(core.output).not.toMatch(/CORE_(LOGIN|AUTH|PROXY)_|access-token-1/)
    expect((await core.request('/')).status).toBe(404)
  },
)

test('a taken port is reported, and the core ends with code 1', async () => {
  const taken = createServer().listen(0, '127.0.0.1')
  await once(taken, 'listening')
  onTestFinished(() => void taken.close())
  const address = taken.address()
  const port = typeof address === 'object' && address ? address.port : 0
  const core = await CoreProcess.fork({ port })
  onTestFinished(() => core.stop())
  expect(await core.exited).toEqual({ code: 1, signal: null })
  expect(core.events).toEqual([{ event: 'server_port_error', data: { port, error: 'EADDRINUSE' } }])
})

test.for([
  ['the termination signal', (core: CoreProcess) => core.child.kill('SIGTERM'), { code: 0, signal: null }],
  ['the loss of the message pipe', (core: CoreProcess) => core.child.disconnect(), { code: 0, signal: null }],
  [
    'a second signal during the shut-down',
    async (core: CoreProcess) => {
      core.child.kill('SIGTERM')
      await vi.waitUntil(() => core.output.includes('process shutdown signal received'))
      core.child.kill('SIGTERM')
    },
    { code: null, signal: 'SIGTERM' },
  ],
] as const)('ends on %s', async ([cause, end, expected], { skip }) => {
  skip(cause.includes('signal') && windowsLacks('signals'), 'no signals')
  const core = await startCore()
  onTestFinished(() => core.stop())
  await end(core)
  expect(await core.exited).toEqual(expected)
})

test('ends in order although an update has removed its files meanwhile', async () => {
  const hook = `import { registerHooks } from 'node:module'
    registerHooks({ load: (url, context, next) => (console.log('loads', url), next(url, context)) })`
  const options = `--import=data:text/javascript,${encodeURIComponent(hook)}`
  await buildStale(['processes'])
  const copy = await mkdtemp(join(BUILT, 'core-'))
  onTestFinished(() => removeFolder(copy))
  for (const part of ['core', 'shared']) await cp(join(BUILT, part), join(copy, part), { recursive: true })
  const script = join(copy, 'core/index.js')
  const core = await startCore({ script, env: { NODE_OPTIONS: options }, isOpenModelOn: true })
  onTestFinished(() => core.stop())

  const read = (name: string) => readFileSync(join(copy, 'shared', name), 'utf8')
  const found = (text: string, imports: RegExp) => [...text.matchAll(imports)].map(([, name]) => String(name))
  const chunks = readdirSync(join(copy, 'shared')).filter((name) => name.endsWith('.js'))
  const ending = chunks.map(read).find((text) => text.includes('shutdown signal received')) ?? ''
  const needed = new Set(found(ending, /\bimport\("\.\/(.+?)"/g))
  expect(needed.size).toBeGreaterThan(5)
  for (const name of needed) for (const other of found(read(name), /\b(?:from|import) "\.\/(.+?)"/g)) needed.add(other)
  await expect.poll(() => [...needed].filter((name) => !core.output.includes(name))).toEqual([])

  await removeFolder(copy)
  core.child.disconnect()
  expect(await core.exited).toEqual({ code: 0, signal: null })
  expect(core.output).not.toMatch(/Cannot find module \S+ imported from \S+\/shutdown-/)
})

test('without a user it serves and logs below the application-data folder', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'core-'))
  const entry = join(import.meta.dirname, 'index.ts')
  const child = spawn(process.execPath, [entry, '--port', '0'], { env: { ...process.env, APPDATA: folder } })
  onTestFinished(async () => {
    const exit = once(child, 'exit')
    if (child.kill('SIGKILL')) await exit
    await removeFolder(folder)
  })
  const log = () => readFile(join(folder, 'strivo', 'logs', 'note.log'), 'utf8').catch(() => '')
  await expect.poll(log).toContain('服务已经启动')
})
