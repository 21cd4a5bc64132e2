/** The one agent server of the core: started at its first use, shared, restarted after a change, stopped when idle. */
import { onAssistantStop } from '../../assistant_stop.ts'
import type { AssistantLogger } from '../../common/assistant_logger.ts'
import type { BuiltinBaseUrlResolver } from '../../common/builtin_provider.ts'
import { isBuiltinSseModelCode } from '../../common/model_utils.ts'
import { type ModelOverrides, buildBuiltinProvider } from '../../common/opencode_runtime_config_builder.ts'
import { serializeErrorForLog } from '../../common/text_utils.ts'
import { type BuiltRuntimeConfig, buildConfigSignature, buildRuntimeConfig } from './runtime_config.ts'
import { createRuntimeLifecycleDiagnostic, markRuntimeLifecycleTerminated } from './runtime_lifecycle.ts'
import { type RuntimeRef, startRuntime, stopRuntime } from './runtime_start.ts'
import type { LaunchOptions } from './server_launcher.ts'
import { isListening } from './server_ports.ts'

export type { RuntimeRef }

const OPENCODE_RUNTIME_IDLE_SHUTDOWN_MS = 600_000

export interface RuntimeBootstrapOptions {
  /** The number of turns that have not settled. */
  readonly getActivePendingCount: () => number
  readonly logger: AssistantLogger
  /** The current runtime is gone, for whatever reason. */
  readonly onRuntimeDisposed: () => void
  /** Waited for; its failure fails the start. */
  readonly onRuntimeReady: (runtime: RuntimeRef) => Promise<void> | void
  readonly resolveBuiltinRuntimeBaseURL: BuiltinBaseUrlResolver
  /** The agent's working folder; by default the core's. */
  readonly cwd?: string
  readonly idleShutdownMs?: number
  readonly launch?: LaunchOptions
}

/** Ends a use of the server; only its first call counts. */
export type EndActivity = () => void

interface EnsureRuntimeOptions extends ModelOverrides {
  /** The caller's own use. A restart waits for all uses but those that are waiting for the server themselves. */
  readonly activity?: EndActivity
}

export const createRuntimeBootstrap = (options: RuntimeBootstrapOptions): RuntimeBootstrap => {
  const bootstrap = new RuntimeBootstrap(options)
  onAssistantStop((stop) => bootstrap.stop(stop.reason, stop.isFinal))
  return bootstrap
}

export class RuntimeBootstrap {
  private readonly options: RuntimeBootstrapOptions
  private readonly cwd: string
  private readonly activities = new Set<EndActivity>()
  private readonly waiting = new Set<EndActivity>()
  private readonly usedBuiltinCodes = new Set<string>()
  private current?: RuntimeRef
  private inFlight?: Promise<RuntimeRef>
  /** Fulfilled when the servers before the current one have ended. */
  private stopped: Promise<unknown> = Promise.resolve()
  private starts = new AbortController()
  private idleTimer?: NodeJS.Timeout

  constructor(options: RuntimeBootstrapOptions) {
    this.options = options
    this.cwd = options.cwd ?? process.cwd()
  }

  /** Starts nothing but, without `deferBuiltinProxy`, the built-in models' proxy. */
  buildRuntimeConfig(overrides: ModelOverrides = {}): Promise<BuiltRuntimeConfig> {
    const { resolveBuiltinRuntimeBaseURL } = this.options
    return buildRuntimeConfig(overrides, { resolveBuiltinRuntimeBaseURL, cwd: this.cwd })
  }

  /** Until the answered function is called, the server is neither stopped for idleness nor restarted. */
  beginRuntimeActivity(_reason: string): EndActivity {
    const end = () => {
      if (this.activities.delete(end) && this.activities.size === 0) this.rearmIdleTimer()
    }
    this.activities.add(end)
    clearTimeout(this.idleTimer)
    return end
  }

  /** Fulfilled when the current server has ended. A start in flight goes on. */
  async disposeRuntime(reason = 'manual'): Promise<void> {
    const runtime = this.forget()
    await this.stopped
    if (runtime) this.options.logger.info('[opencode-chat] OpenCode 服务已关闭', { reason, pid: runtime.server.pid })
  }

  /**
   * A running server with the configuration for these options; while others use a server with an older one, that one.
   * With `deferBuiltinProxy` any running server will do.
   */
  async ensureRuntime({ activity, ...overrides }: EnsureRuntimeOptions = {}): Promise<RuntimeRef> {
    const { signal } = this.starts
    if (activity) this.waiting.add(activity)
    try {
      while (this.inFlight) {
        const shared = await this.inFlight
        if (overrides.deferBuiltinProxy) return shared
      }
      signal.throwIfAborted()
      this.inFlight = this.reuseOrStart(overrides, signal).finally(() => (this.inFlight = undefined))
      return await this.inFlight
    } finally {
      if (activity) this.waiting.delete(activity)
    }
  }

  getRuntime(): RuntimeRef | undefined {
    return this.current
  }

  /** Like `disposeRuntime`, but gives up a start in flight too. After a final stop nothing starts any more. */
  async stop(reason: string, isFinal = false): Promise<void> {
    this.starts.abort(new Error('溪溪服务已关闭'))
    if (!isFinal) this.starts = new AbortController()
    await Promise.allSettled([this.inFlight, this.disposeRuntime(reason)])
  }

  private async reuseOrStart(overrides: ModelOverrides, signal: AbortSignal): Promise<RuntimeRef> {
    const { logger, getActivePendingCount } = this.options
    if (overrides.deferBuiltinProxy && (await this.dropIfStale()) && this.current) return this.reuse(this.current)
    // A server that is really started always gets the proxy's real address.
    const built = await this.buildRuntimeConfig({ ...overrides, deferBuiltinProxy: false })
    if (isBuiltinSseModelCode(built.selectedModel)) this.usedBuiltinCodes.add(built.selectedModel)
    await this.dropIfStale()
    if (this.current) {
      if (this.current.configSignature === buildConfigSignature(built)) return this.reuse(this.current)
      if (getActivePendingCount() > 0 || [...this.activities].some((one) => !this.waiting.has(one))) {
        logger.info('[opencode-chat] configuration changed; the restart waits until the server is unused')
        return this.reuse(this.current)
      }
      logger.info('[opencode-chat] configuration changed; restarting the server')
    }
    await this.disposeRuntime()
    return this.start(built, signal)
  }

  /** True when the current server still listens. */
  private async dropIfStale(): Promise<boolean> {
    const { current } = this
    if (!current) return false
    if (await isListening(current.server.url)) return true
    this.options.logger.warn('[opencode-chat] the server no longer listens', { pid: current.server.pid })
    await this.disposeRuntime('stale-server')
    return false
  }

  private reuse(runtime: RuntimeRef): RuntimeRef {
    this.rearmIdleTimer()
    return runtime
  }

  private async start(built: BuiltRuntimeConfig, signal: AbortSignal): Promise<RuntimeRef> {
    const { logger, launch, resolveBuiltinRuntimeBaseURL, onRuntimeReady } = this.options
    const baseURL = await resolveBuiltinRuntimeBaseURL({ deferProxy: false })
    const builtinProvider = await buildBuiltinProvider(baseURL, this.usedBuiltinCodes)
    const runtime = await startRuntime({ ...launch, built, builtinProvider, cwd: this.cwd, signal, logger })
    const { server, lifecycle } = runtime
    server.onUnexpectedExit = (process) => this.fail(runtime, 'process-exited', 'runtime-process-exited', { process })
    this.current = runtime
    try {
      await onRuntimeReady(runtime)
      signal.throwIfAborted()
    } catch (error) {
      this.fail(runtime, 'ensure-runtime-failed', 'runtime-failed', { error: serializeErrorForLog(error) })
      await this.stopped
      throw error
    }
    const healthy = createRuntimeLifecycleDiagnostic('info', 'runtime-healthy', lifecycle)
    logger.info('[opencode-chat] runtime lifecycle healthy', healthy)
    logger.info('[opencode-chat] OpenCode 服务已启动', {
      url: server.url,
      pid: server.pid,
      model: runtime.defaultModel,
      serveRoot: server.runtimeRoot,
      runtimeRoot: built.runtimeRoot,
      serveRootName: server.runtimeCandidateName,
      serveRootSource: server.runtimeCandidateSource,
      promptLayerVersion: runtime.promptLayerVersion,
      stablePromptHash: runtime.stablePromptHash,
    })
    return this.reuse(runtime)
  }

  private fail(runtime: RuntimeRef, reason: string, event: string, detail: object): void {
    if (this.current !== runtime) return
    runtime.lifecycle = markRuntimeLifecycleTerminated(runtime.lifecycle, reason, 'failed')
    const diagnostic = createRuntimeLifecycleDiagnostic('warn', event, runtime.lifecycle, detail)
    this.options.logger.warn('[opencode-chat] runtime lifecycle failed', diagnostic)
    this.forget()
  }

  /** Lets go of the current runtime and begins to stop it. */
  private forget(): RuntimeRef | undefined {
    const { current } = this
    clearTimeout(this.idleTimer)
    if (!current) return undefined
    this.current = undefined
    try {
      this.options.onRuntimeDisposed()
    } catch (error) {
      this.options.logger.warn('[opencode-chat] 关闭旧 OpenCode 服务失败', serializeErrorForLog(error))
    }
    this.stopped = Promise.all([this.stopped, stopRuntime(current)]).then(() => undefined)
    return current
  }

  private rearmIdleTimer(): void {
    const { idleShutdownMs = OPENCODE_RUNTIME_IDLE_SHUTDOWN_MS, getActivePendingCount, logger } = this.options
    clearTimeout(this.idleTimer)
    if (!this.current) return
    this.idleTimer = setTimeout(() => {
      const isBusy = getActivePendingCount() > 0 || this.activities.size > 0 || this.inFlight !== undefined
      logger.info(`[opencode-chat] ${isBusy ? 'idle stop delayed: the server is in use' : 'stopping the idle server'}`)
      if (isBusy) this.rearmIdleTimer()
      else void this.disposeRuntime('idle-timeout')
    }, idleShutdownMs).unref()
  }
}
