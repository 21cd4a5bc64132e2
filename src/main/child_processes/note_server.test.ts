import { type ChildProcess, fork } from 'node:child_process'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { appEvent } from '../../base/event/app_event.ts'
import { ipcCentre } from '../../base/ipc/ipc_centre.ts'
import { makeCoreSessionSecurity } from '../../base/node/core_request_signature.ts'
import { appFolders } from '../../base/node/app_folders.ts'
import { coreCommandLine } from './core_command_line.ts'
import { signCoreRequest } from './core_security.ts'
import { NoteServer } from './note_server.ts'
import { windowsLacks } from '../../../dev/testing/windows_lacks.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'note-server-'))
const session = (userId: string) => ({
  userId,
  token: 'token-1',
  secret: 'secret-1',
  userToken: 'user-token-1',
  sn: 'sn-1',
  refreshToken: 'refresh-1',
})

beforeAll(() => {
  process.env.APPDATA = folder
  process.env.STRIVO_TEMP = folder
  ipcCentre.useWindows({ on() {}, send() {} })
  // says that it is ready, and takes its time to end, which Windows asks for by a disconnection
  writeFileSync(
    join(folder, 'core.mjs'),
    `for (const end of ['SIGTERM', 'disconnect']) process.on(end, () => setTimeout(() => process.exit(), 300))
     const { createServer } = await import('node:net')
     createServer().listen(process.argv[4], '127.0.0.1', () => process.send({ event: process.argv[2], data: { port: 1 } }))`,
  )
})
afterAll(() => removeFolder(folder))

/** A server whose first starts fail with these errors; cores that start say `first`. */
function makeServer(codes: string[] = [], first = 'server_ready') {
  const children: ChildProcess[] = []
  const server = new NoteServer(appFolders(), (_script, args) => {
    const code = codes.shift()
    if (code) throw Object.assign(new Error(code), { code })
    const child = fork(join(folder, 'core.mjs'), [first, ...args], { execArgv: [] })
    children.push(child)
    return child
  })
  let ready = 0
  appEvent.only('server_ready', () => {
    ready++
  })
  onTestFinished(async () => {
    server.stopServer()
    await server.stopped()
  })
  return { server, children, ready: () => ready }
}

test('a busy start is tried again; pages can sign while the core runs, and not after', async () => {
  const { server, ready } = makeServer(['EBUSY', 'EBUSY', 'EBUSY'])
  expect(() => signCoreRequest({})).toThrow('core session security not initialized')
  await Promise.all([server.startServer(session('u1')), server.startServer(session('u1'))])
  await expect.poll(ready).toBe(1)
  expect(signCoreRequest({}).Authorization).toMatch(/^Bearer [0-9a-f]{48}$/)
  await server.startServer(session('u1'))
  expect(ready()).toBe(2)
  server.stopServer()
  expect(() => signCoreRequest({})).toThrow('core session security not initialized')
})

test.each([
  ['a fourth busy start', ['EBUSY', 'EBUSY', 'EBUSY', 'EBUSY']],
  ['any other failure', ['EACCES']],
])('%s fails, and the next start begins anew', async (_case, codes) => {
  const { server, children } = makeServer(codes)
  await expect(server.startServer(session('u1'))).rejects.toThrow(codes[0])
  await server.startServer(session('u1'))
  expect(children).toHaveLength(1)
})

test('a new core of the same user waits until the old one has written everything', async () => {
  const { server, children, ready } = makeServer()
  await server.startServer(session('u1'))
  await expect.poll(ready).toBe(1)
  server.stopServer()
  await server.startServer(session('u1'))
  expect(children.map(({ exitCode }) => exitCode)).toEqual([0, null])
  await expect.poll(ready).toBe(2)
  if (windowsLacks('signals')) return
  children[1]?.kill('SIGSTOP')
  server.stopServer()
  await server.startServer(session('u2'))
  expect(children.map(({ exitCode }) => exitCode)).toEqual([0, null, null])
  children[1]?.kill('SIGCONT')
  await expect.poll(() => children[1]?.exitCode).toBe(0)
  expect(server.getHistoryStorageContext()?.userId).toBe('u2')
})

test('a core that finds its port taken is stopped and reported, so that it can be started again', async () => {
  const { server, children } = makeServer([], 'server_port_error')
  const reported = new Promise((resolve) => appEvent.only('server_port_error', resolve))
  await server.startServer(session('u1'))
  expect(await reported).toEqual({ port: 1 })
  await server.startServer(session('u1'))
  expect(children.map(({ exitCode }) => exitCode)).toEqual([0, null])
})

test('the command line carries no secret, and its values keep their places', () => {
  const start = {
    session: { ...session('u1'), sn: 'gad-tn-7' },
    security: makeCoreSessionSecurity(),
    port: 46588,
    cacheRoot: '/cache',
    distributionFolder: '/dist',
    appPath: '/app',
    isOpenModelBlocked: true,
    proxy: { userId: 'u1', type: 'none', host: '', port: '', username: '', password: 'proxy-1' },
  }
  const { args, secrets } = coreCommandLine(start)
  expect(args.join('|')).toBe(
    '--port|46588|--user|u1|/cache|gad-tn-7|/dist|gad-tn-7|--app-path|/app|--resources-path||' +
      '--disable-open-model-service|--proxy|none|||',
  )
  expect(secrets).toMatchObject({ CORE_LOGIN_TOKEN: 'token-1', CORE_PROXY_PASSWORD: 'proxy-1' })
  const direct = coreCommandLine({ ...start, session: session('u1'), isOpenModelBlocked: false, proxy: undefined })
  expect(direct.args.slice(7)).toEqual(['jmq-pc_sn-1', '--app-path', '/app', '--resources-path', ''])
  expect(direct.secrets).not.toHaveProperty('CORE_PROXY_PASSWORD')
})
