import type { Server } from 'node:net'
import { KeyedQueue, delay } from '../../base/async.ts'
import { errorMessage } from '../../base/error_message.ts'
import { isLocked } from '../../base/node/file_lock.ts'
import { startCliCoreServices } from '../bootstrap.ts'
import { cliLog } from '../interfaces/cli/cli_log.ts'
import { isSessionOf, loadCliSession } from '../interfaces/cli/cli_session.ts'
import {
  extractRuntimeConfigArgs,
  getCliHelpText,
  hasFlag,
  hasRuntimeCommand,
  mergeRuntimeConfigArgs,
  validateCliArgs,
} from '../interfaces/cli/command_line.ts'
import { bootstrapCli } from '../interfaces/cli/core_start.ts'
import {
  CLI_LOGIN_BROWSER_READY_FLAG,
  type CliDaemonControlMessage,
  spawnCliDaemon,
} from '../interfaces/cli/daemon_control.ts'
import { successorLockPath } from '../interfaces/cli/daemon_lock.ts'
import { createCliLogFeedbackUploadDependencies, uploadCliLogFeedback } from '../interfaces/cli/log_upload.ts'
import { handleCliCommand } from '../interfaces/cli/login_coordination.ts'
import type { ShownPage } from '../interfaces/cli/local_pages/open_browser.ts'
import {
  endSharedRemoteLogin,
  isSharedRemoteLoginActive,
  startSharedRemoteLogin,
} from '../interfaces/cli/shared_remote_login.ts'
import {
  isSharedWebLoginActive,
  reopenSharedWebLogin,
  waitForSharedWebLoginReady,
} from '../interfaces/cli/shared_web_login.ts'
import { LOG_ERR } from '../platform/logging/core_log.ts'
import { initDefaultRuntime } from '../platform/runtime/runtime.ts'
import { UserContext } from '../platform/runtime/user_context.ts'
import { endCoreServices } from '../shutdown.ts'

/** So long an answer may take to leave. */
const EXIT_DELAY_MS = 150
const LAST_ANSWERS_MS = 1000
/** A successor waits for 10 s. */
const LONGEST_END_MS = 8000
const SUCCESSOR_LOOK_MS = 20

const done = (message: string): CliDaemonControlMessage => ({ ok: true, message })
const refused = (message: string): CliDaemonControlMessage => ({ ok: false, message })
const pageOpen = (
  { hint }: ShownPage,
  what = 'CLI 本机登录页面已打开，请在浏览器中完成登录。',
): CliDaemonControlMessage => done(hint ? `${what}\n${hint}` : what)

/** Commands about logins and the daemon itself are answered at once, all others one after the other. */
export class CliDaemon {
  private readonly startArgs: readonly string[]
  /** Port and resource root, as a successor gets them. */
  private config: string[]
  private isCoreRunning = false
  private isEnding = false
  /** Why the first command has not started the core. */
  private failure = ''
  /** Settles when the first command, perhaps a login, is over. */
  private readonly started = Promise.withResolvers<void>()
  /** Somebody has been given a login link, and may be about to use it. */
  private isLinkKnown = false
  /** Settles with the first login link. */
  private readonly hasLink = Promise.withResolvers<true>()
  private readonly queue = new KeyedQueue()
  private server: Server | undefined

  constructor(startArgs: readonly string[]) {
    this.startArgs = startArgs
    this.config = extractRuntimeConfigArgs(startArgs)
  }

  /** `server` hands the commands to `handle`. */
  async start(server: Server): Promise<void> {
    this.server = server
    // for whoever starts the tool next; a failure is reported below
    if (!hasFlag(this.startArgs, '--username', '--password', '--login-browser') && !(await loadCliSession()))
      void this.makeLoginLink().catch(() => undefined)
    try {
      if ((await handleCliCommand(this.startArgs)) === 'start-core') await this.startCore()
      else cliLog.warn('[CLI 启动] 初始命令未进入 Core 运行阶段')
    } catch (error) {
      this.failure = errorMessage(error)
      LOG_ERR('[CLI 启动] 后台初始化失败：', error)
    }
    cliLog.info(`[CLI 启动] 后台实例初始化结束，Core 状态：${this.isCoreRunning ? 'running' : 'waiting'}`)
    this.started.resolve()
  }

  readonly handle = async (args: string[], client: AbortSignal): Promise<CliDaemonControlMessage> => {
    if (hasFlag(args, CLI_LOGIN_BROWSER_READY_FLAG)) {
      const page = await waitForSharedWebLoginReady()
      return page ? pageOpen(page) : refused('CLI 本机登录页面尚未就绪。')
    }
    const complaint = validateCliArgs(args)
    if (complaint) return refused(complaint)
    if (hasFlag(args, '--stop')) {
      if (!this.isEnding) cliLog.info('[CLI 操作] 收到 --stop，正在停止后台服务')
      this.end()
      return done('Strivo CLI 已停止。')
    }
    if (hasFlag(args, '--help', '-h')) return done(getCliHelpText())
    if (hasFlag(args, '--login', '--settings'))
      return isSharedWebLoginActive()
        ? refused('CLI 本机登录正在进行，请完成或关闭页面后再生成远端地址。')
        : this.giveLoginLink()
    if (hasFlag(args, '--login-browser')) return this.openLoginPage()
    // whoever starts the tool while it waits for a login gets the link, too
    if (!args.length && (await Promise.race([this.started.promise, this.hasLink.promise]))) {
      if (!(await loadCliSession())) return this.giveLoginLink()
      // somebody has signed in with the link: with its end the core starts
      await endSharedRemoteLogin()
    }
    return this.queue.run('command', () => this.runInTurn(args, client))
  }

  private async runInTurn(args: readonly string[], client: AbortSignal): Promise<CliDaemonControlMessage> {
    if (hasFlag(args, '--username')) await this.endUnseenLink()
    await this.started.promise
    // a login may have taken minutes, and a logout that was given up before it would end it
    if (client.aborted) return refused('终端已关闭，命令没有执行。')
    if (!hasRuntimeCommand(args)) return this.tellState()
    if (hasFlag(args, '--upload-logs')) {
      if (this.isCoreRunning) return uploadCliLogFeedback(await createCliLogFeedbackUploadDependencies())
      return refused(this.failure || 'Strivo CLI Core 尚未就绪，无法上传日志。')
    }
    const config = mergeRuntimeConfigArgs(this.config, args)
    const isNewConfig = config.join('\n') !== this.config.join('\n')
    if (hasFlag(args, '--logout')) {
      await handleCliCommand(['--logout'])
      this.restart(config)
      return done('CLI 登录已退出，正在重新打开登录页面。')
    }
    if (hasFlag(args, '--username')) {
      await handleCliCommand(args)
      if (!isNewConfig && (await this.isCoreOfStoredSession())) return done('CLI 登录页面操作已完成。')
      this.restart(config)
      return done('CLI 登录已完成，正在应用新的账号或运行配置。')
    }
    if (!hasFlag(args, '--port', '--ctx-path')) return refused('不支持的 CLI 命令，请运行 strivo-cli --help。')
    if (!isNewConfig) return done('Strivo CLI 已在后台运行，当前配置无需更新。')
    this.restart(config)
    return done('CLI 运行配置已更新，后台服务正在重启。')
  }

  private async tellState(): Promise<CliDaemonControlMessage> {
    if (this.isCoreRunning) return done('Strivo CLI 已在后台运行。')
    const { failure } = this
    if (await loadCliSession()) return refused(failure || 'Strivo CLI Core 初始化未完成，请查看日志并重试。')
    // told once, to whoever has caused it; the next one gets a link
    this.failure = ''
    return failure ? refused(failure) : this.giveLoginLink()
  }

  private async giveLoginLink(): Promise<CliDaemonControlMessage> {
    const block = await this.makeLoginLink()
    if (!block) return refused('CLI 远端登录链接签发失败，请查看日志文件。')
    this.isLinkKnown = true
    return done(block)
  }

  private async makeLoginLink(): Promise<string | undefined> {
    const { markdown, completed } = await startSharedRemoteLogin()
    const block = await markdown
    if (!block) return undefined
    void this.adoptLogin(completed)
    this.hasLink.resolve(true)
    return block
  }

  /** The start would wait for a login with it. */
  private async endUnseenLink(): Promise<void> {
    await Promise.race([this.started.promise, this.hasLink.promise])
    if (!this.isLinkKnown) await endSharedRemoteLogin()
  }

  private async openLoginPage(): Promise<CliDaemonControlMessage> {
    if (this.isLinkKnown && isSharedRemoteLoginActive())
      return refused('CLI 远端登录正在进行，请等待结束后再执行 --login-browser。')
    const running = await reopenSharedWebLogin()
    if (running) return pageOpen(running, 'CLI 本机登录页面已在运行，已重新打开当前页面。')
    const login = handleCliCommand(['--login-browser'])
    const page = await waitForSharedWebLoginReady()
    if (!page) return refused('CLI 本机登录页面启动失败，请查看日志文件。')
    const signIn = login.then(async (outcome) => {
      if (outcome !== 'start-core') return false
      await endSharedRemoteLogin() // of a link that nobody has seen
      return true
    })
    void this.adoptLogin(signIn)
    return pageOpen(page)
  }

  /** When a login has ended, a successor runs the core for it, unless this one does already. */
  private async adoptLogin(login: Promise<boolean>): Promise<void> {
    if (!(await login)) return
    await this.started.promise
    if (!(await this.isCoreOfStoredSession())) this.restart(this.config)
  }

  private async isCoreOfStoredSession(): Promise<boolean> {
    const session = await loadCliSession()
    return this.isCoreRunning && session !== null && isSessionOf(session, UserContext.getInstance())
  }

  private async startCore(): Promise<void> {
    initDefaultRuntime()
    cliLog.info('[CLI 启动] 登录状态检查完成，开始初始化 Core 服务')
    await bootstrapCli(startCliCoreServices, this.startArgs, () => this.restart(this.config))
    this.isCoreRunning = true
  }

  private restart(config: string[]): void {
    if (this.isEnding) return
    this.config = config
    spawnCliDaemon(config, process.pid)
    this.end(successorWaits)
  }

  private end(successor?: () => Promise<void>): void {
    if (this.isEnding) return
    this.isEnding = true
    const stopListening = () => new Promise((answered) => this.server?.close(answered))
    const end = async () => {
      // whoever comes from now on means the successor
      const answered = successor && stopListening()
      await delay(EXIT_DELAY_MS)
      await successor?.()
      await Promise.race([answered ?? stopListening(), delay(LAST_ANSWERS_MS)])
      if (this.isCoreRunning) await endCoreServices()
    }
    void Promise.race([end(), delay(LONGEST_END_MS)]).finally(() => process.exit(0))
  }
}

/** Once this daemon has gone, a client would otherwise start one without its configuration. */
async function successorWaits(): Promise<void> {
  while (!isLocked(successorLockPath())) await delay(SUCCESSOR_LOOK_MS)
}
