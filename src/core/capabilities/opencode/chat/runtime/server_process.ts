/** One process of the agent server, from its spawn to the end of everything it has started. */
import { type ChildProcess, spawn } from 'node:child_process'
import { pathToFileURL } from 'node:url'
import { MASK } from '../../../../../base/log_mask.ts'
import { eraseStartEnvironment } from '../../../../../base/node/start_environment.ts'
import type { AssistantLogger } from '../../common/assistant_logger.ts'
import { buildMissingOpencodeExecutableMessage } from '../../common/path/executable_resolver.ts'
import { SECRET_SERVER_VARIABLES } from '../../common/server_variables.ts'
import { serializeErrorForLog } from '../../common/text_utils.ts'
import { OPENCODE_SERVER_HOST, isListening } from './server_ports.ts'
import { RUN_MARK_VARIABLE, beginServerRun, endServerRun, killOpencodeProcessTree } from './server_processes.ts'

const OPENCODE_PROCESS_OUTPUT_TAIL_LIMIT = 4000
const OPENCODE_POST_LISTENING_HEALTH_CHECK_DELAYS_MS = [5000, 15_000, 30_000]
const DISPOSE_TIMEOUT_MS = 200
const OUTPUT_EXCERPT_LENGTH = 1200
/** Only a whole line counts, or the port might lack digits. */
const READY_LINE = /opencode server listening[^\n]*?on\s+(https?:\/\/\S+)\s/

export class OpencodePreListeningStartError extends Error {
  override readonly name = 'OpencodePreListeningStartError'
  readonly reason: 'startup_timeout' | 'pre_listening_exit'
  readonly exitCode: number | null
  /** The beginning of the output. */
  readonly outputTail: string
  readonly hasListening = false

  constructor(message: string, details: Pick<OpencodePreListeningStartError, 'reason' | 'exitCode' | 'outputTail'>) {
    super(message)
    this.reason = details.reason
    this.exitCode = details.exitCode
    this.outputTail = details.outputTail
  }
}

interface TerminationRecord {
  readonly event: 'error' | 'exit'
  readonly pid: number
  readonly code: number | null
  readonly signal: string | null
  readonly port: number
  readonly hasListening: boolean
  readonly closeRequested: boolean
  readonly stdoutTail: string
  readonly stderrTail: string
  readonly error?: unknown
}

interface ServerAttempt {
  readonly entry: string
  readonly port: number
  readonly cwd: string
  readonly env: NodeJS.ProcessEnv
  readonly runtimeRoot: string
  /** The value of the header that every request to this server needs. */
  readonly authorization: string
  /** Never shown in a log or a message, whatever the server prints. */
  readonly secrets: readonly string[]
  readonly startTimeoutMs: number
  readonly signal: AbortSignal
  readonly logger: AssistantLogger
}

export class ServerProcess {
  /** From the ready line. */
  url = ''
  onUnexpectedExit?: (record: TerminationRecord) => void
  private readonly attempt: ServerAttempt
  private readonly mark: string
  private readonly child: ChildProcess
  private readonly tails = { stdout: '', stderr: '' }
  private readonly healthTimers: NodeJS.Timeout[] = []
  private startOutput = ''
  private termination?: TerminationRecord
  private closing?: Promise<void>

  /** Fulfilled at the ready line. After a failure no process of this attempt runs. */
  static async start(attempt: ServerAttempt): Promise<ServerProcess> {
    attempt.signal.throwIfAborted()
    const server = new ServerProcess(attempt, await beginServerRun(attempt.runtimeRoot))
    try {
      server.url = await server.waitForReadyLine()
    } catch (error) {
      await server.close()
      throw error
    }
    // The entry has handed them to the server, whose own copy our plug-in erases.
    if (!eraseStartEnvironment(server.pid, (name) => SECRET_SERVER_VARIABLES.includes(name)))
      attempt.logger.info("[opencode-chat] the server's start environment stays readable for this user")
    for (const delayMs of OPENCODE_POST_LISTENING_HEALTH_CHECK_DELAYS_MS)
      server.healthTimers.push(setTimeout(() => void server.checkHealth(delayMs), delayMs).unref())
    return server
  }

  private constructor(attempt: ServerAttempt, mark: string) {
    const { entry, port, cwd, env } = attempt
    this.attempt = attempt
    this.mark = mark
    const script = `import(${JSON.stringify(pathToFileURL(entry).href)}) // ${mark}`
    const serve = ['serve', '--hostname', OPENCODE_SERVER_HOST, '--port', String(port)]
    this.child = spawn(process.execPath, ['-e', script, ...serve, '--print-logs', '--log-level', 'WARN'], {
      cwd,
      env: { ...env, [RUN_MARK_VARIABLE]: mark },
      detached: process.platform !== 'win32',
      windowsHide: true,
      stdio: ['ignore', 'pipe', 'pipe'],
    })
    for (const stream of ['stdout', 'stderr'] as const)
      this.child[stream]?.setEncoding('utf8').on('data', (text: string) => {
        this.tails[stream] = this.redact(this.tails[stream] + text).slice(-OPENCODE_PROCESS_OUTPUT_TAIL_LIMIT)
        if (!this.url) this.startOutput += text
      })
    this.child.on('error', (error) => this.handleTermination('error', error))
    this.child.on('exit', () => this.handleTermination('exit'))
  }

  get pid(): number {
    return this.child.pid ?? 0
  }

  get authorization(): string {
    return this.attempt.authorization
  }

  get hasEnded(): boolean {
    return this.termination !== undefined
  }

  /** Fulfilled when the server and the agent's commands have ended. Never fails. */
  close(): Promise<void> {
    return (this.closing ??= this.endProcesses())
  }

  redact(text: string): string {
    return this.attempt.secrets.reduce((shown, secret) => shown.replaceAll(secret, MASK), text)
  }

  private waitForReadyLine(): Promise<string> {
    const { startTimeoutMs, signal } = this.attempt
    const { promise, resolve, reject } = Promise.withResolvers<string>()
    const excerpt = () => this.redact(this.startOutput).trim().slice(0, OUTPUT_EXCERPT_LENGTH)
    const fail = (message: string, reason: OpencodePreListeningStartError['reason'], exitCode: number | null) =>
      reject(new OpencodePreListeningStartError(message, { reason, exitCode, outputTail: excerpt() }))
    const look = () => {
      const url = READY_LINE.exec(this.startOutput)?.[1]
      if (url) resolve(url)
    }
    const abort = () => reject(signal.reason)
    const timer = setTimeout(
      () => fail(`启动 OpenCode 超时（${startTimeoutMs}ms）`, 'startup_timeout', null),
      startTimeoutMs,
    )
    const streams = [this.child.stdout, this.child.stderr]
    for (const stream of streams) stream?.on('data', look)
    signal.addEventListener('abort', abort)
    if (signal.aborted) abort()
    this.child.once('error', (error: NodeJS.ErrnoException) => {
      const missing = `${buildMissingOpencodeExecutableMessage()}；启动命令：${process.execPath}`
      reject(error.code === 'ENOENT' ? new Error(missing, { cause: error }) : error)
    })
    // At "exit" the output may still be incomplete.
    this.child.once('close', (code) =>
      fail(`OpenCode 进程异常退出(code=${code}): ${excerpt() || 'no output'}`, 'pre_listening_exit', code),
    )
    return promise.finally(() => {
      clearTimeout(timer)
      signal.removeEventListener('abort', abort)
      for (const stream of streams) stream?.off('data', look)
    })
  }

  private handleTermination(event: TerminationRecord['event'], error?: Error): void {
    if (this.termination) return
    const closeRequested = this.closing !== undefined
    this.termination = {
      event,
      ...this.describe(),
      hasListening: this.url !== '',
      closeRequested,
      ...(error ? { error: serializeErrorForLog(error) } : {}),
    }
    this.attempt.logger[closeRequested ? 'info' : 'warn']('[opencode-chat] server process ended', this.termination)
    if (closeRequested) return
    // The binary and the agent's commands outlive an entry that was killed.
    void this.close()
    this.onUnexpectedExit?.(this.termination)
  }

  private async endProcesses(): Promise<void> {
    const { runtimeRoot, authorization, logger } = this.attempt
    for (const timer of this.healthTimers) clearTimeout(timer)
    if (this.url && !this.hasEnded) {
      // Lets the server stop its commands in order. Whatever it does not stop in time is killed below.
      const request = { method: 'POST', headers: { authorization }, signal: AbortSignal.timeout(DISPOSE_TIMEOUT_MS) }
      await fetch(`${this.url}/global/dispose`, request).catch(() => undefined)
    }
    await killOpencodeProcessTree(this.child, logger)
    await endServerRun(runtimeRoot, this.mark, logger)
  }

  /** Only logs: whoever uses the server next checks it anyway. */
  private async checkHealth(delayMs: number): Promise<void> {
    if ((await isListening(this.url)) || this.closing) return
    this.attempt.logger.warn('[opencode-chat] server health check failed', { delayMs, ...this.describe() })
  }

  private describe() {
    const { exitCode: code, signalCode: signal } = this.child
    const [stdoutTail, stderrTail] = [this.tails.stdout.trim(), this.tails.stderr.trim()]
    return { pid: this.pid, code, signal, port: this.attempt.port, stdoutTail, stderrTail }
  }
}
