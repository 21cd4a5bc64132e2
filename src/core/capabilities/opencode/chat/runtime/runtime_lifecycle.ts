/** What the log says of an agent server's start and end. */
import { trimText } from '../../common/text_utils.ts'

export interface RuntimeLifecycleRecord {
  readonly state: string
  readonly host: string
  readonly port: number
  readonly baseURL: string
  readonly cwd: string
  readonly selectedModel: string
  readonly defaultModel: string
  readonly requestId?: string
  readonly pid?: number
  readonly promptLayerVersion?: string
  readonly stablePromptHash?: string
  readonly startedAt: number
  readonly healthyAt?: number
  readonly terminatedAt?: number
  readonly terminationReason?: string
}

interface LifecycleStart {
  readonly runtimeRef?: {
    readonly server?: { readonly url: string }
    readonly cwd?: string
    readonly defaultModel?: string
    readonly promptLayerVersion?: string
    readonly stablePromptHash?: string
  }
  readonly state?: string
  readonly selectedModel?: string
  readonly requestId?: string
  readonly pid?: number
  readonly now?: number
}

export function createRuntimeLifecycleMetadata(start: LifecycleStart = {}): RuntimeLifecycleRecord {
  const { runtimeRef = {}, state = 'starting', pid = 0, now = Date.now() } = start
  const baseURL = trimText(runtimeRef.server?.url, 600)
  const url = URL.parse(baseURL)
  const defaultModel = trimText(runtimeRef.defaultModel, 200)
  return {
    state,
    host: url?.hostname ?? '',
    port: url ? Number(url.port) || (url.protocol === 'https:' ? 443 : 80) : 0,
    baseURL,
    cwd: trimText(runtimeRef.cwd, 1200),
    selectedModel: trimText(start.selectedModel, 200) || defaultModel,
    defaultModel,
    requestId: trimText(start.requestId, 120) || undefined,
    pid: pid > 0 ? pid : undefined,
    promptLayerVersion: trimText(runtimeRef.promptLayerVersion, 120) || undefined,
    stablePromptHash: trimText(runtimeRef.stablePromptHash, 120) || undefined,
    startedAt: now,
  }
}

export function markRuntimeLifecycleHealthy(record: RuntimeLifecycleRecord, now = Date.now()): RuntimeLifecycleRecord {
  return { ...record, state: 'healthy', healthyAt: now }
}

export function markRuntimeLifecycleTerminated(
  record: RuntimeLifecycleRecord,
  reason: string,
  state = 'terminated',
  now = Date.now(),
): RuntimeLifecycleRecord {
  return { ...record, state, terminatedAt: now, terminationReason: trimText(reason, 300) }
}

export function createRuntimeLifecycleDiagnostic(
  level: string,
  event: string,
  metadata: RuntimeLifecycleRecord,
  detail: object = {},
  now = Date.now(),
) {
  return { level, event: trimText(event, 160), metadata, detail, at: now }
}
