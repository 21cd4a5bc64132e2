/** Beginning and end: which browser, which instance, and what is left when something is killed. */
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { chmodSync, existsSync, mkdirSync, mkdtempSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { START_MS } from '../../../dev/time_limits.ts'
import { findBrowser } from './browser.ts'
import { launchBrowser } from './launch.ts'
import { Shell } from './shell.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'shell-'))
afterAll(() => removeFolder(folder))

/** Runs a program of its own and collects what it says. */
function run(script: string, ...args: readonly string[]): { child: ChildProcess; said: string[] } {
  const child = spawn(process.execPath, ['--input-type=module', '-e', script, '--', ...args], {
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  // one that outlives a failed test would keep the whole run's output open
  onTestFinished(() => void child.kill('SIGKILL'))
  const said: string[] = []
  createInterface(child.stdout).on('line', (line) => {
    // every process of the program begins by naming its mode
    if (!line.startsWith('runtimeMode')) said.push(line)
  })
  return { child, said }
}

const START = `
  import { Shell } from ${JSON.stringify(join(import.meta.dirname, 'shell.ts'))}
  const shell = await Shell.start({ profile: ${JSON.stringify(join(folder, 'profile'))},
    pages: ${JSON.stringify(folder)}, headless: true })
  const window = await shell.open({})
  window.on('closed', () => console.log('window closed'))
  shell.on('browser-gone', () => console.log('browser gone'))
  console.log(shell.browser.process.pid)`

function isRunning(pid: number): boolean {
  try {
    process.kill(pid, 0)
    // a killed process whose parent has not looked yet
    return !readFileSync(`/proc/${pid}/stat`, 'utf8').includes(') Z')
  } catch {
    return false
  }
}

async function start(): Promise<{ program: ChildProcess; said: string[]; browser: number }> {
  const { child: program, said } = run(START)
  await vi.waitFor(() => expect(said).toHaveLength(1), START_MS)
  const browser = Number(said.shift())
  expect(isRunning(browser)).toBe(true)
  return { program, said, browser }
}

test('a killed program leaves no browser, and starts again at once; a killed browser is noticed', async () => {
  const killed = await start()
  killed.program.kill('SIGKILL')
  await vi.waitFor(() => expect(isRunning(killed.browser)).toBe(false))
  const next = await start()
  process.kill(next.browser, 'SIGKILL')
  await vi.waitFor(() => expect(next.said).toEqual(['window closed', 'browser gone']))
  next.program.kill()
})

test('the first page is asked for nothing before its document is there, which a busy computer brings late', async () => {
  const server = createServer().listen(0, '127.0.0.1')
  onTestFinished(() => void server.close())
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  const options = { profile: join(folder, 'late'), headless: true, flags: [`--app=http://127.0.0.1:${port}/`] }
  const launched = await launchBrowser(options)
  const commands = vi.spyOn(launched.browser, 'command')
  const toPages = () => commands.mock.calls.filter(([, , session]) => session).map(([method]) => method)
  const request = once(server, 'request')
  const starting = Shell.start({ ...options, launched, pages: folder })
  const [, response] = (await request) as [unknown, ServerResponse]
  await vi.waitFor(() => expect(toPages()).not.toEqual([]), START_MS)
  const early = toPages()
  response.end('<!doctype html>')
  await (await starting).quit()
  expect(early).not.toContain('Runtime.evaluate')
})

test('the first start gets the arguments of the second, also after a killed one', async () => {
  const script = (home: string) => `
    import { isFirstInstance } from ${JSON.stringify(join(import.meta.dirname, 'instance.ts'))}
    const isFirst = await isFirstInstance(${JSON.stringify(home)}, (argv) => console.log(argv.at(-1)))
    console.log(isFirst ? 'first' : 'second')
    if (isFirst) setInterval(() => {}, 1000)`
  const home = join(folder, 'home')
  for (const round of ['1', '2']) {
    const first = run(script(home))
    await vi.waitFor(() => expect(first.said).toEqual(['first']))
    // no other user gets to where they meet
    expect([existsSync(join(home, 'instance.sock')), statSync(home).mode & 0o077]).toEqual([true, 0])
    const links = ['a', 'b', 'c'].map((id) => `strivo://note/${id}${round}`)
    const later = links.map((link) => run(script(home), link))
    await Promise.all(later.map(({ child }) => once(child, 'close')))
    expect(later.flatMap(({ said }) => said)).toEqual(['second', 'second', 'second'])
    await expect.poll(() => first.said.slice(1).toSorted()).toEqual(links)
    const other = run(script(join(folder, 'another copy')))
    await vi.waitFor(() => expect(other.said).toEqual(['first']))
    for (const { child } of [first, other]) child.kill('SIGKILL')
    await Promise.all([first, other].map(({ child }) => once(child, 'exit')))
  }
})

test('the browser is the one that was set, else the first on PATH, else one in the usual places', () => {
  const make = (path: string) => {
    mkdirSync(join(folder, path, '..'), { recursive: true })
    writeFileSync(join(folder, path), '')
    chmodSync(join(folder, path), 0o755)
    return join(folder, path)
  }
  const onPath = make('bin/google-chrome')
  const usual = make('opt/chrome')
  const set = make('set')
  const PATH = `${join(folder, 'empty')}:${join(folder, 'bin')}`
  expect(findBrowser(set, { PATH }, 'linux', [usual])).toBe(set)
  expect(findBrowser(undefined, { PATH }, 'linux', [usual])).toBe(onPath)
  expect(findBrowser(undefined, {}, 'linux', [join(folder, 'nothing'), usual])).toBe(usual)
  expect(() => findBrowser(join(folder, 'wrong'), { PATH }, 'linux', [usual])).toThrow(join(folder, 'wrong'))
  expect(() => findBrowser(undefined, { PATH: '' }, 'linux', [])).toThrow('请安装 Chromium')
})

test.each([
  ['[7:7:ERROR:zygote_host.cc(1)] No usable sandbox!', /install chromium-sandbox.*\nNo usable sandbox!$/],
  ['something new', /CHROMIUM.*\nsomething new$/],
])('a browser that cannot start says why, and what to do: %s', async (words, message) => {
  const browser = join(folder, 'broken-browser')
  writeFileSync(browser, `#!/bin/sh\necho '${words}' >&2\nexit 1\n`, { mode: 0o755 })
  const start = Shell.start({ browser, profile: join(folder, 'broken'), pages: folder, headless: true })
  await expect(start).rejects.toThrow(message)
})
