import { spawn } from 'node:child_process'
import { randomInt } from 'node:crypto'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { type Socket, connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { text } from 'node:stream/consumers'
import { delay } from '../../base/async.ts'
import { buildStale } from '../../../scripts/build_stale.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const TOOL = resolve(import.meta.dirname, '../../../dist/core/cli/strivo-cli.js')
let building: Promise<void> | undefined

interface Outcome {
  readonly code: number | null
  /** Without the banner. */
  readonly out: string
  readonly err: string
}

/** The command-line tool as a user runs it, on a computer of its own. */
export class CliTool {
  readonly home = mkdtempSync(join(tmpdir(), 'cli-'))
  readonly folder = join(this.home, 'strivo', 'cli')
  readonly temp = join(this.home, 'tmp')
  /** Looked for from here on: below the range that the system uses for outgoing connections. */
  readonly firstPort = 12_000 + randomInt(20_000)
  readonly env: NodeJS.ProcessEnv

  constructor(cloud: string, env: NodeJS.ProcessEnv = {}) {
    mkdirSync(join(this.home, 'strivo'))
    mkdirSync(this.temp)
    writeFileSync(join(this.home, 'strivo', 'dev.config'), cloud)
    this.env = {
      ...process.env,
      HOME: this.home,
      APPDATA: this.home,
      TMPDIR: this.temp,
      STRIVO_CLI_PORT: `${this.firstPort}`,
      ...env,
    }
  }

  async run(...args: readonly string[]): Promise<Outcome> {
    await (building ??= buildStale(['processes']))
    const child = spawn(process.execPath, [TOOL, ...args], { env: this.env, cwd: this.home })
    const exit = new Promise<number | null>((ended) => child.once('exit', ended))
    const [out, err, code] = await Promise.all([text(child.stdout), text(child.stderr), exit])
    return { code, out: out.replace(/^\n[^]*--stop 停止服务\n\n/, '').trimEnd(), err: err.trimEnd() }
  }

  /** A connection to the running daemon. */
  connect(): Socket {
    return connect(join(this.folder, 'daemon.sock'))
  }

  /** Sends what a client may never send, and gives the answer as it comes. */
  async send(request: string): Promise<string> {
    const socket = this.connect()
    socket.write(request)
    return text(socket)
  }

  /** The port of the daemon's API. */
  get port(): number {
    const { port } = JSON.parse(readFileSync(join(this.home, 'strivo', 'open_model_config.json'), 'utf8')) as {
      port: number
    }
    return port
  }

  readLog(): string {
    const path = join(this.folder, 'log', 'note.log')
    return existsSync(path) ? readFileSync(path, 'utf8') : ''
  }

  /** How often a line with this text was logged. */
  logged = (line: string): number => this.readLog().split(line).length - 1

  /** The processes that are this tool's daemons. */
  daemons(): number[] {
    return readdirSync('/proc')
      .filter((name) => /^\d+$/.test(name))
      .map(Number)
      .filter((pid) => {
        try {
          const isOurs = readFileSync(`/proc/${pid}/environ`, 'utf8').includes(`APPDATA=${this.home}`)
          return isOurs && readFileSync(`/proc/${pid}/comm`, 'utf8').startsWith('strivo-cli')
        } catch {
          return false // it has ended meanwhile
        }
      })
  }

  async remove(): Promise<void> {
    // one that ends may just have started its successor
    for (let left = this.daemons(); left.length; left = this.daemons()) {
      for (const pid of left) endAtOnce(pid)
      await delay(50)
    }
    await removeFolder(this.home)
  }
}

function endAtOnce(pid: number): void {
  try {
    process.kill(pid, 'SIGKILL')
  } catch {
    // it has just ended by itself
  }
}
