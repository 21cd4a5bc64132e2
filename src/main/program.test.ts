import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createServer as createHttpServer } from 'node:http'
import { type AddressInfo, type Server, createServer } from 'node:net'
import { setTimeout } from 'node:timers/promises'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { type RunningCloud, startCloud } from '../../dev/cloud/cloud.ts'
import { LAST_SAVE_EVENT } from '../base/last_save.ts'
import type { LoginSessionRecord } from '../base/page_records.ts'
import { ProgramProcess } from './testing/program_process.ts'
import { signIn as signInTo } from './testing/sign_in.ts'

let cloud: RunningCloud
let program: ProgramProcess
let taken: Server
let first: LoginSessionRecord

beforeEach(async () => {
  cloud = await startCloud()
  // two copies side by side may look for ports from the same start; then the other one has taken it already
  while (!(await takePort((program = new ProgramProcess(cloud.url)).folders.corePorts.first))) await program.remove()
  program.start()
  first = await signIn('13800000001')
})

afterEach(async () => {
  await program?.remove()
  taken?.close()
  await cloud?.close()
})

async function takePort(port: number): Promise<boolean> {
  taken = createServer().listen(port, '127.0.0.1')
  return once(taken, 'listening').then(
    () => true,
    () => false,
  )
}

const signIn = (mobile: string) =>
  signInTo(program, cloud, cloud.control.createAccount({ mobile, password: 'secret1' }).userId)

/** A page's request to the core, signed as its client does it. */
const callCore = (route: string, form = '') => program.evaluate('main', callText(route, form))

const callText = (route: string, form: string) =>
  `(async () => {
    const request = { method: 'POST', path: '${route}', body: '${form}' }
    const signature = await shell.signCoreRequest(request)
    const headers = { ...signature, 'Content-Type': 'application/x-www-form-urlencoded' }
    const answer = await fetch('http://127.0.0.1:' + shell.port() + '${route}', { ...request, headers })
    return answer.json()
  })()`

/** Keeps what the main page hears on a channel, to be read later. */
const listen = (channel: string) =>
  program.evaluate(
    'main',
    `heard = []; shell.removeAllIPCListeners('${channel}'); shell.on('${channel}', (_event, message) => heard.push(message)); 1`,
  )
const heard = async (name: string) =>
  ((await program.evaluate('main', 'heard')) as { event: string; data: { kind?: string } }[]).filter(
    ({ event }) => event === name,
  )

const core = () => program.processes().filter(({ command }) => command.includes('core/index'))

test('signing in leads from the login window to the notes, past a taken port, and shows no secret', async () => {
  expect(core()).toHaveLength(1)
  expect(core()[0]?.command).toContain(`--port ${program.folders.corePorts.first + 1} --user ${first.userId} `)

  const browsers = program.processes().filter(({ command }) => command.includes('chrom'))
  expect(browsers.length).toBeGreaterThan(2)
  const environments = browsers.map(({ pid }) => readFileSync(`/proc/${pid}/environ`, 'utf8'))
  const commands = program.processes().map(({ command }) => command)
  const files = ['offline_info', 'log/app.log', 'log/note.log'].map((name) => program.readFile(name))
  const seen = [program.output, ...environments, ...commands, ...files].join('\n')
  for (const secret of [first.token, first.userToken, first.refreshToken]) expect(seen).not.toContain(secret)
  expect(seen).not.toMatch(/CORE_AUTH_|Bearer /)
})

test('pages reach the core with a signature, hear its events, and frames in them reach nothing', async () => {
  await listen('CENTRE_MSG_DISTRIBUTE_R')
  await program.evaluate('main', `shell.send('CENTRE_MSG_SUBSCRIBE_R', { event: 'note-changed', on: true })`)
  expect(await callCore('/note/createNote', 'name=mine&dir=0')).toMatchObject({ code: 200 })
  // a sync may take the note up at once, and tells of that too
  const created = async () => (await heard('note-changed')).filter(({ data }) => data.kind === 'created')
  await expect.poll(created).toMatchObject([{ data: { source: 'local-save' } }])

  const many = `Promise.all(Array.from({ length: 50 }, (_, page) => api.getListInDirById('d' + page)))`
  const answers = (await program.evaluate('main', many)) as { code: number; data: unknown }[]
  expect(answers.filter(({ code, data }) => code === 200 && Array.isArray(data))).toHaveLength(50)

  const unsigned = `fetch('http://127.0.0.1:' + shell.port() + '/list/list', { method: 'POST' }).then((answer) => answer.json())`
  expect(await program.evaluate('main', unsigned)).toMatchObject({ code: 401 })
  const frame = `new Promise((resolve) => {
    const frame = document.createElement('iframe')
    frame.srcdoc = '<p>outside</p>'
    frame.onload = () => resolve([typeof frame.contentWindow.shell, typeof frame.contentWindow.__shell])
    document.body.append(frame)
  })`
  expect(await program.evaluate('main', frame)).toEqual(['undefined', 'undefined'])
})

test('a core that ends by itself is started again, and pages find the new one', async () => {
  const cores = () => program.processes().filter(({ command }) => command.includes('core/index.ts'))
  const [core] = cores()
  if (!core) throw new Error('no core runs')
  process.kill(core.pid, 'SIGKILL')
  await expect.poll(() => callCore('/list/list').catch(() => undefined)).toMatchObject({ code: 200 })
  expect(cores().map(({ pid }) => pid)).not.toContain(core.pid)
})

test('a push of the cloud reaches the main page', async () => {
  await listen('notify_main')
  await expect.poll(() => cloud.push.devices(first.userId)).toHaveLength(1)
  cloud.control.push({ userId: first.userId, body: { content: JSON.stringify({ type: 1 }) } })
  await expect
    .poll(() => heard('dadoz-message'))
    .toMatchObject([{ event: 'dadoz-message', data: { messageId: expect.any(Number), content: { type: 1 } } }])
})

test('a second start hands its link over and ends', async () => {
  await listen('notify_main')
  expect(await program.startAgain('STRIVO://Note/a%20b?x=1')).toBe(0)
  await expect
    .poll(() => heard('open-note__detail'))
    .toEqual([{ event: 'open-note__detail', data: { id: 'a b', url: 'STRIVO://Note/a%20b?x=1' } }])
})

test('pages and the running core take the proxy that the user sets, and its password is nowhere to be read', async () => {
  const asked: (string | undefined)[] = []
  const proxy = createHttpServer((request, answer) => {
    asked.push(request.url)
    answer.setHeader('access-control-allow-origin', '*')
    answer.end(`${request.url} ${request.headers['proxy-authorization']}`)
  }).listen(0, '127.0.0.1')
  proxy.on('connect', (request, socket) => {
    asked.push(request.url)
    socket.destroy()
  })
  await once(proxy, 'listening')
  onTestFinished(() => void proxy.close())
  const { port } = proxy.address() as AddressInfo
  const info = { userId: first.userId, type: 'HTTP', host: '127.0.0.1', port, username: 'me', password: 'pass-word-1' }
  expect(await program.evaluate('main', `shell.invoke('set_proxy', ${JSON.stringify(info)})`)).toBe(true)
  const answer = await program.evaluate('main', `fetch('http://outside.example/a').then((answer) => answer.text())`)
  expect(answer).toBe(`http://outside.example/a Basic ${btoa('me:pass-word-1')}`)
  const sync = { event: 'sync_all', data: { event: 'notes', source: 'manual' } }
  await program.evaluate('main', `shell.send('CENTRE_MSG_REQUEST_CLIENT', ${JSON.stringify(sync)})`)
  await expect.poll(() => asked.join()).toContain(new URL(cloud.url).host)
  expect(program.readFile('proxy_info') + program.readFile('log/app.log')).not.toContain('pass-word-1')
  await program.evaluate('main', `shell.send('remove_proxy')`)
  await expect.poll(() => program.exists('proxy_info')).toBe(false)
})

test('closing the main window puts it away; a further start brings it back', async () => {
  await program.evaluate('main', 'setTimeout(close)')
  // a Linux desktop without a tray keeps it in the taskbar
  await expect.poll(() => program.windows()).toEqual([expect.stringMatching(/^main \((hidden|minimized)\)$/)])
  expect(await program.startAgain()).toBe(0)
  await expect.poll(() => program.windows()).toEqual(['main'])
})

test('after a logout only the login window is left, and the next account finds its own data alone', async () => {
  expect(await callCore('/note/createNote', 'name=mine&dir=0')).toMatchObject({ code: 200 })
  const [old] = core()
  await program.evaluate('main', `shell.send('logout')`)
  const second = await signIn('13800000002')
  expect(await callCore('/list/list')).toMatchObject({ code: 200, data: [] })
  expect(JSON.parse(program.readFile('offline_info'))).toMatchObject({ userId: second.userId })
  await expect.poll(core).toHaveLength(1)
  expect(core()[0]?.pid).not.toBe(old?.pid)
})

test('a logout while the core is still starting does not show the notes afterwards', async () => {
  await program.evaluate('main', `shell.send('logout')`)
  await expect.poll(() => program.windows()).toEqual(['login'])
  const coresReady = () => program.output.split('服务已经启动').length
  const before = coresReady()
  await program.evaluate('login', `shell.send('login_success', ${JSON.stringify(first)})`)
  await expect.poll(() => program.exists('offline_info')).toBe(true)
  await program.evaluate('login', `shell.send('logout')`)
  await expect.poll(coresReady).toBe(before + 1)
  await setTimeout(500)
  expect(await program.windows()).toEqual(['login'])
})

test('a start with --quit ends the program and everything that it started; a start meanwhile begins anew', async () => {
  const browsers = () => program.processes().filter(({ command }) => command.includes('--remote-debugging-pipe'))
  const [old] = browsers()
  expect(await program.startAgain('--quit')).toBe(0)
  // it passes its arguments on and ends, or, when it comes after the end, is the program itself
  const meanwhile = program.startAgain()
  expect(await program.exited()).toBe(0)
  await expect.poll(() => browsers().filter(({ pid }) => pid !== old?.pid)).toHaveLength(1)
  expect(await program.startAgain('--quit')).toBe(0)
  expect(await meanwhile).toBe(0)
  await expect.poll(() => program.processes()).toEqual([])
})

test('a start while the last words are still being saved begins anew', async () => {
  const held = `addEventListener('${LAST_SAVE_EVENT}', ({ detail }) =>
    detail.push(new Promise((resolve) => { finishSave = resolve })))`
  await program.evaluate('main', `finishSave = undefined; ${held}`)
  expect(await program.startAgain('--quit')).toBe(0)
  await expect.poll(() => program.evaluate('main', 'typeof finishSave')).toBe('function')
  const meanwhile = program.startAgain()
  // the program waits for a page only so long, and may be gone by now
  void meanwhile.then(() => program.evaluate('main', 'finishSave()')).catch(() => undefined)
  expect(await program.exited()).toBe(0)
  await expect
    .poll(() => program.processes().some(({ command }) => command.includes('--remote-debugging-pipe')))
    .toBe(true)
})

test('the last words are saved when the terminal is closed in which the program was started', async () => {
  const save = callText('/note/createNote', 'dir=0')
  await program.evaluate('main', `addEventListener('${LAST_SAVE_EVENT}', ({ detail }) => detail.push(${save}))`)
  program.hangUp()
  await program.exited()
  await expect.poll(() => program.processes()).toEqual([])
  program.start()
  const notes = () => callCore('/list/list').catch(() => undefined)
  await expect.poll(notes).toMatchObject({ data: [{ userId: first.userId }] })
})
