import { type ChildProcess, execFileSync, fork, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { WAIT_MS } from '../../../dev/time_limits.ts'
import { type AppFolders, appFolders } from '../../base/node/app_folders.ts'
import { findBrowser } from '../shell/browser.ts'
import type { TestAnswer } from './entry.ts'

const root = resolve(import.meta.dirname, '../../..')
/** All copies share it, so that only the first start compiles the sources. */
const COMPILE_CACHE = join(root, '.run', 'compiled')

/** A copy of the whole program for a test: without a display, and with folders, sockets and ports of its own. */
export class ProgramProcess {
  readonly folders: AppFolders
  output = ''
  private child: ChildProcess | undefined
  private readonly children = new Set<ChildProcess>()
  private readonly folder = mkdtempSync(join(tmpdir(), 'program-'))
  private readonly env: NodeJS.ProcessEnv
  private readonly waiting = new Map<number, PromiseWithResolvers<unknown>>()
  private readonly machine: readonly string[]
  private lastId = 0

  /**
   * `cloud` is the address of a development cloud. Only a first start shows the tip about the text size. `machine` is
   * what starts a program elsewhere, to be put before its command line.
   */
  constructor(
    cloud: string,
    { isFirstStart = false, machine = [] }: { isFirstStart?: boolean; machine?: readonly string[] } = {},
  ) {
    this.machine = machine
    const own = { APPDATA: join(this.folder, 'app'), STRIVO_TEMP: join(this.folder, 'temp') }
    this.env = {
      ...process.env,
      ...own,
      STRIVO_HEADLESS: '1',
      STRIVO_MIRROR_HOST: '127.0.0.1', // a test that opens the mirror window reaches nobody else's notebook
      NODE_COMPILE_CACHE: COMPILE_CACHE,
    }
    this.folders = appFolders(own)
    for (const path of [this.folders.cacheRoot, own.STRIVO_TEMP, COMPILE_CACHE]) mkdirSync(path, { recursive: true })
    symlinkSync(COMPILE_CACHE, join(this.folders.cacheRoot, 'compiled'), 'junction')
    writeFileSync(join(this.folders.cacheRoot, 'dev.config'), cloud)
    if (isFirstStart) return
    const settings = join(this.folders.cacheRoot, 'browser', 'config')
    mkdirSync(settings, { recursive: true })
    writeFileSync(join(settings, 'font_size.config.json'), JSON.stringify({ level: 'medium' }))
  }

  /** Holds for the starts that follow. */
  setVariable(name: string, value: string | undefined): void {
    this.env[name] = value
  }

  /** Puts a small program of the test's own beside the copy's data; gives its path. */
  installScript(name: string, command: string): string {
    const file = join(this.folders.appData, name)
    writeFileSync(file, `#!/bin/sh\n${command}\n`, { mode: 0o755 })
    return file
  }

  addBrowserFlags(...flags: readonly string[]): void {
    const browser = this.installScript('browser', `exec '${findBrowser()}' ${flags.join(' ')} "$@"`)
    this.setVariable('CHROMIUM', browser)
  }

  start(...args: string[]): void {
    this.run(join(import.meta.dirname, 'entry.ts'), args)
  }

  /** The built program, as users get it: only its automation bridge tells what it shows. */
  startBuilt(): void {
    this.run(join(root, 'dist/main/index.js'), [])
  }

  private run(entry: string, args: readonly string[]): void {
    const [execPath, ...execArgv] = [...this.machine, process.execPath]
    const child = fork(entry, args, { env: this.env, silent: true, execPath, execArgv })
    this.child = child
    this.children.add(child)
    child.once('disconnect', () => {
      if (child !== this.child) return
      for (const answer of this.waiting.values()) answer.reject(new Error('the program has ended'))
      this.waiting.clear()
    })
    for (const stream of [child.stdout, child.stderr])
      stream?.on('data', (text: Buffer) => (this.output += text.toString('utf8')))
    child.on('message', ({ id, value, error }: TestAnswer) => {
      const waiting = this.waiting.get(id)
      this.waiting.delete(id)
      if (error === undefined) waiting?.resolve(value)
      else waiting?.reject(new Error(error))
    })
  }

  /** A further start of the same copy, as the user's double click; gives its exit code when it has ended. */
  startAgain(...args: string[]): Promise<number | null> {
    const child = spawn(process.execPath, [join(root, 'src/main/index.ts'), ...args], {
      env: this.env,
      stdio: 'ignore',
    })
    this.children.add(child)
    return new Promise((resolve) => child.once('exit', resolve))
  }

  /** "name" of each window, or "name (hidden)". */
  windows(): Promise<string[]> {
    return this.ask('', '') as Promise<string[]>
  }

  /** Runs the expression in the window's page. */
  evaluate(window: string, expression: string): Promise<unknown> {
    return this.ask(window, expression)
  }

  /** What the operating system knows of the program's processes, by their folder: pid and command line. */
  processes(): { pid: number; command: string }[] {
    return execFileSync('ps', ['-eo', 'pid=,args=', '-ww'], { encoding: 'utf8' })
      .split('\n')
      .filter((line) => line.includes(this.folder))
      .map((line) => ({ pid: Number.parseInt(line, 10), command: line.trim().replace(/^\d+ /, '') }))
  }

  exists(name: string): boolean {
    return existsSync(join(this.folders.cacheRoot, name))
  }

  writeFile(name: string, text: string): void {
    writeFileSync(join(this.folders.cacheRoot, name), text)
  }

  readFile(name: string): string {
    return readFileSync(join(this.folders.cacheRoot, name), 'utf8')
  }

  /** As the end of the user's session does. */
  stop(): void {
    this.child?.kill('SIGTERM')
  }

  /** As a closed terminal does, which tells all that it has started. */
  hangUp(): void {
    const { pid: own = 0 } = this.child ?? {}
    const groupOf = (pid: number) => execFileSync('ps', ['-o', 'pgid=', '-p', String(pid)], { encoding: 'utf8' })
    const started = this.processes().filter(({ pid }) => groupOf(pid) === groupOf(own))
    for (const pid of [own, ...started.map((one) => one.pid)]) process.kill(pid, 'SIGHUP')
  }

  /** As a crash would. */
  kill(): void {
    this.child?.kill('SIGKILL')
  }

  async exited(): Promise<number | null> {
    const { child } = this
    if (child && isRunning(child)) await once(child, 'exit')
    return child?.exitCode ?? null
  }

  get isRunning(): boolean {
    return this.child !== undefined && isRunning(this.child)
  }

  /** Ends every start of this copy, by force if need be, and whatever they have left running. */
  async remove(): Promise<void> {
    const running = [...this.children].filter(isRunning)
    const force = setTimeout(() => running.forEach((child) => child.kill('SIGKILL')), WAIT_MS)
    for (const child of running) child.kill('SIGTERM')
    await Promise.all(running.map((child) => once(child, 'exit')))
    clearTimeout(force)
    for (const { pid } of this.processes()) killLeftover(pid)
    rmSync(this.folder, { recursive: true, force: true, maxRetries: 20, retryDelay: 200 })
  }

  private ask(window: string, expression: string): Promise<unknown> {
    const id = ++this.lastId
    const answer = Promise.withResolvers<unknown>()
    this.waiting.set(id, answer)
    if (this.child?.connected) this.child.send({ id, window, expression }, (error) => error && answer.reject(error))
    else answer.reject(new Error('the program does not run'))
    return answer.promise
  }
}

const isRunning = (child: ChildProcess): boolean => child.exitCode === null && child.signalCode === null

function killLeftover(pid: number): void {
  try {
    process.kill(pid, 'SIGKILL')
  } catch {
    // it has ended by itself meanwhile
  }
}
