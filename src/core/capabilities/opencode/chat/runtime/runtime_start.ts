/** From a configuration to a server that is known to answer. */
import type { OpencodeClient } from '@redizozeza-ai/sdk/v2/client'
import type { AssistantLogger } from '../../common/assistant_logger.ts'
import { BUILTIN_RUNTIME_PROVIDER_ID } from '../../common/builtin_provider.ts'
import type { RuntimeProvider } from '../../common/opencode_runtime_config_builder.ts'
import { prepareProjectCompatibility } from './project_compatibility.ts'
import { MENTRA_PRIMARY_AGENT_NAME } from './runtime_agent_config.ts'
import { type BuiltRuntimeConfig, type RuntimeConfig, buildConfigSignature } from './runtime_config.ts'
import {
  type RuntimeLifecycleRecord,
  createRuntimeLifecycleMetadata,
  markRuntimeLifecycleHealthy,
} from './runtime_lifecycle.ts'
import { connectToServer } from './server_client.ts'
import {
  type LaunchOptions,
  OPENCODE_SERVER_START_TIMEOUT_MS,
  type OpencodeServer,
  startOpencodeServer,
} from './server_launcher.ts'
import { verifyStrivoFunctionToolsRegistration } from './strivo_function_tools_runtime_plugin.ts'

/** What a turn needs of the running agent server. */
export interface RuntimeRef {
  readonly client: OpencodeClient
  /** A plain request to `server.url` needs the header `server.authorization`. */
  readonly server: OpencodeServer
  /** Session and event requests send it as `directory`. */
  readonly cwd: string
  readonly defaultModel: string
  /** Holds API keys: never log it. */
  readonly configSignature: string
  readonly promptLayerVersion: string
  readonly stablePromptHash: string
  readonly closeSdkFetch: () => Promise<void>
  lifecycle: RuntimeLifecycleRecord
  /** The "provider/model" references that a prompt may name; this server knows no others. */
  readonly models: ReadonlySet<string>
}

interface RuntimeStart extends LaunchOptions {
  readonly built: BuiltRuntimeConfig
  readonly builtinProvider: RuntimeProvider
  readonly cwd: string
  readonly signal: AbortSignal
  readonly logger: AssistantLogger
}

export async function startRuntime(start: RuntimeStart): Promise<RuntimeRef> {
  const { built, builtinProvider, cwd, logger } = start
  await prepareProjectCompatibility(cwd, logger)
  const { config, runtimeRoot, openModelBaseUrl, defaultModel, selectedModel, promptLayerVersion, stablePromptHash } =
    built
  const { read, external_directory } = built.builtinAgents[MENTRA_PRIMARY_AGENT_NAME].permission
  const fileAccess = { read, external_directory }
  const server = await startOpencodeServer({ ...start, config, fileAccess, runtimeRoot, openModelBaseUrl })
  const { client, close: closeSdkFetch } = connectToServer(server, logger)
  try {
    const signal = AbortSignal.any([start.signal, AbortSignal.timeout(OPENCODE_SERVER_START_TIMEOUT_MS)])
    await assertConfigAccepted(client, server, config, { cwd, signal })
    const { executablePath, executableVersion: version } = server
    await verifyStrivoFunctionToolsRegistration(
      () => client.tool.ids({ directory: cwd }, { signal, throwOnError: true }),
      { executablePath, version, runtimeRoot, openModelBaseUrl },
      logger,
      config.browser,
    )
    start.signal.throwIfAborted()
    if (server.hasEnded) throw new Error('OpenCode 进程异常退出')
  } catch (error) {
    await stopRuntime({ server, closeSdkFetch })
    throw error
  }
  const runtimeRef = { server, cwd, defaultModel, promptLayerVersion, stablePromptHash }
  const providers = [[BUILTIN_RUNTIME_PROVIDER_ID, builtinProvider] as const, ...Object.entries(config.provider)]
  return {
    client,
    ...runtimeRef,
    configSignature: buildConfigSignature(built),
    closeSdkFetch,
    lifecycle: markRuntimeLifecycleHealthy(
      createRuntimeLifecycleMetadata({ runtimeRef, selectedModel, pid: server.pid }),
    ),
    models: new Set(providers.flatMap(([id, { models }]) => Object.keys(models).map((model) => `${id}/${model}`))),
  }
}

export async function stopRuntime({ server, closeSdkFetch }: Pick<RuntimeRef, 'server' | 'closeSdkFetch'>) {
  await Promise.all([closeSdkFetch(), server.close()])
}

/** A bad configuration shows late: the server gets ready and then refuses every call, or every prompt. */
async function assertConfigAccepted(
  client: OpencodeClient,
  server: OpencodeServer,
  { default_agent }: RuntimeConfig,
  { cwd, signal }: { cwd: string; signal: AbortSignal },
): Promise<void> {
  const { data, error, response } = await client.app.agents({ directory: cwd }, { signal })
  if (!response) throw error
  if (data?.some(({ name, mode, hidden }) => name === default_agent && mode !== 'subagent' && !hidden)) return
  const why = data ? `no primary agent ${default_agent}` : server.redact(JSON.stringify(error)).slice(0, 1200)
  throw new Error(`OpenCode 配置无效：${why}`)
}
