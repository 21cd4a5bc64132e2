/**
 * The real agent server with a scripted model, driven from the test's own process. A start takes seconds and 300 MB:
 * share one harness in a file, and take a new session for each case.
 */
import type { PermissionRequest, ToolPart } from '@redizozeza-ai/sdk/v2/client'
import { type ScriptStep, script } from '../../../dev/model/scripted_model.ts'
import { delay } from '../../base/async.ts'
import {
  type RuntimeBootstrap,
  type RuntimeBootstrapOptions,
  type RuntimeRef,
  createRuntimeBootstrap,
} from '../capabilities/opencode/chat/runtime/runtime_bootstrap.ts'
import { BUILTIN_RUNTIME_PROXY_PLACEHOLDER_BASE_URL } from '../capabilities/opencode/common/builtin_provider.ts'
import { parseModelRef } from '../capabilities/opencode/common/model_utils.ts'
import { serializeLogParams } from '../platform/logging/serialize_log_params.ts'
import { AssistantHome } from './assistant_home.ts'

const ASK_POLL_MS = 50

export interface AgentHarness {
  readonly home: AssistantHome
  readonly bootstrap: RuntimeBootstrap
  /** What the bootstrap has logged, before any masking. */
  readonly log: string[]
  close(): Promise<void>
}

/** Points this test file's environment and user at new folders. The server starts at the first `ensureRuntime`. */
export async function openAgentHarness(options: Partial<RuntimeBootstrapOptions> = {}): Promise<AgentHarness> {
  const home = await AssistantHome.create()
  Object.assign(process.env, home.env)
  await home.signIn('u1')
  const log: string[] = []
  const write = (...values: unknown[]) => void log.push(serializeLogParams(values))
  const bootstrap = createRuntimeBootstrap({
    getActivePendingCount: () => 0,
    logger: { info: write, warn: write, error: write },
    onRuntimeDisposed: () => {},
    onRuntimeReady: () => {},
    resolveBuiltinRuntimeBaseURL: ({ deferProxy }) =>
      deferProxy ? BUILTIN_RUNTIME_PROXY_PLACEHOLDER_BASE_URL : home.model.url,
    cwd: home.cwd,
    ...options,
  })
  const close = () => bootstrap.stop('test', true).then(() => home.remove())
  return { home, bootstrap, log, close }
}

export interface ScriptedTurn {
  readonly text: string
  readonly tools: readonly ToolPart[]
  /** Every permission that was asked for, by sub-agents too. */
  readonly asks: readonly PermissionRequest[]
}

/** One turn in a new session, straight on the server. Each ask gets `reply`, also those of other turns. */
export async function runScriptedTurn(
  { client, cwd: directory, defaultModel }: RuntimeRef,
  steps: readonly ScriptStep[],
  { reply = 'once', model = defaultModel }: { reply?: 'once' | 'reject'; model?: string } = {},
): Promise<ScriptedTurn> {
  const strict = { throwOnError: true } as const
  const sessionID = (await client.session.create({ directory }, strict)).data.id
  const { provider: providerID = '', model: modelID = '' } = parseModelRef(model) ?? {}
  const parts = [{ type: 'text', text: script(...steps) } as const]
  const prompt = client.session.prompt({ sessionID, directory, model: { providerID, modelID }, parts }, strict)
  const asks: PermissionRequest[] = []
  while (!(await Promise.race([prompt, delay(ASK_POLL_MS)]))) {
    for (const ask of (await client.permission.list({ directory }, strict)).data) {
      asks.push(ask)
      await client.permission.reply({ requestID: ask.id, directory, reply }, strict)
    }
  }
  const messages = (await client.session.messages({ sessionID, directory }, strict)).data
  return {
    text: (await prompt).data.parts.map((part) => (part.type === 'text' ? part.text : '')).join(''),
    tools: messages.flatMap((message) => message.parts).filter((part) => part.type === 'tool'),
    asks,
  }
}

/** What the model was told by a tool: its output or its error. */
export const outputOf = (part: ToolPart | undefined): string =>
  part?.state.status === 'completed' ? part.state.output : part?.state.status === 'error' ? part.state.error : ''
