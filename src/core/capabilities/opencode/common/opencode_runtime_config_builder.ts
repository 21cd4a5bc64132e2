/** The provider and skill sections of the agent server's configuration. The same inputs always give the same text. */
import { fieldsOf, isRecord } from '../../../../base/is_record.ts'
import type { OpenVidiConfig } from '../settings/account_settings.ts'
import { fileStamp, findSkillFiles } from '../skills/skill_files.ts'
import { resolveSkillPermissionEntries } from '../skills/skill_permissions.ts'
import {
  collectBuiltinSkillRootCandidates,
  ensureOpenCodeSkillCompatibilityForRoots,
  resolveSkillRootPath,
} from '../skills/skill_utils.ts'
import {
  BUILTIN_RUNTIME_INPUT_MODALITIES,
  BUILTIN_RUNTIME_PROVIDER_ID,
  BUILTIN_RUNTIME_PROXY_SECRET,
  type BuiltinBaseUrlResolver,
} from './builtin_provider.ts'
import { resolveModelLimitForRuntime } from './model_context_budget.ts'
import type { ModelLimit } from './model_limit.ts'
import {
  DEFAULT_BUILTIN_MODEL_CODE,
  type Modality,
  buildFallbackModelRef,
  isBuiltinSseModelCode,
  normalizeModelInputs,
  normalizeModelOutputs,
  parseModelRef,
} from './model_utils.ts'
import { buildSupportedSkillRootCandidatesFromKnownRoot } from './path/strivo_paths.ts'
import { OPENAI_COMPATIBLE_SDK_NPM, normalizeProviderSdkNpm, resolveProviderRuntimeApi } from './provider_protocol.ts'
import { ensureArray, trimText } from './text_utils.ts'

/** Else the agent server gives up on a model that has been silent for five minutes, and asks it anew. */
const PATIENT = { headerTimeout: false, chunkTimeout: false } as const

export const BUILTIN_DOCUMENT_ATTACHMENT_SKILLS: readonly string[] = ['docx', 'xlsx', 'pptx', 'pdf']

/** The server's own skill for its configuration. It offers itself for skills too, and names folders that are not read. */
const SERVER_SKILL = 'customize-opencode'

interface RuntimeModel {
  readonly name: string
  readonly limit: Omit<ModelLimit, 'source'>
  readonly modalities: { readonly input: readonly Modality[]; readonly output: readonly Modality[] }
}

export interface RuntimeProvider {
  readonly name: string
  readonly npm: string
  readonly api?: string
  readonly options: typeof PATIENT & { readonly baseURL: string; readonly apiKey: string }
  readonly models: Record<string, RuntimeModel>
}

export interface ModelOverrides {
  readonly selectedModelOverride?: string
  readonly fallbackModelOverride?: string
  /** The caller needs no model: the built-in models' proxy is not started for it. */
  readonly deferBuiltinProxy?: boolean
}

export async function buildOpencodeProviderConfig(
  settings: OpenVidiConfig,
  overrides: ModelOverrides,
  { resolveBuiltinRuntimeBaseURL }: { resolveBuiltinRuntimeBaseURL?: BuiltinBaseUrlResolver },
) {
  const providers = new Map<string, RuntimeProvider>()
  for (const [id, stored] of Object.entries(fieldsOf(fieldsOf(settings.models).providers)))
    if (isRecord(stored)) providers.set(id, await buildCustomProvider(id, stored))

  const { primary, fallbacks } = fieldsOf(fieldsOf(fieldsOf(settings.agents).defaults).model)
  const selectedModel =
    trimText(overrides.selectedModelOverride ?? primary, 180) ||
    buildFallbackModelRef(Object.fromEntries(providers)) ||
    DEFAULT_BUILTIN_MODEL_CODE
  const fallback = trimText(overrides.fallbackModelOverride ?? (Array.isArray(fallbacks) ? fallbacks[0] : ''), 180)

  const isBuiltin = isBuiltinSseModelCode(selectedModel)
  if (isBuiltin && resolveBuiltinRuntimeBaseURL) {
    const baseURL = await resolveBuiltinRuntimeBaseURL({ deferProxy: overrides.deferBuiltinProxy === true })
    providers.set(BUILTIN_RUNTIME_PROVIDER_ID, await buildBuiltinProvider(baseURL, [trimText(selectedModel, 120)]))
  }
  const reference = parseModelRef(selectedModel)
  const models = reference && providers.get(reference.provider)?.models
  if (reference && models) models[reference.model] ??= await buildModel(reference.provider, reference.model, {})

  const defaultModel = isBuiltin ? `${BUILTIN_RUNTIME_PROVIDER_ID}/${selectedModel}` : selectedModel
  const smallModel = parseModelRef(fallback) ? fallback : defaultModel
  return { defaultModel, providerConfig: Object.fromEntries(providers), selectedModel, smallModel }
}

/** With the given codes and the default model. */
export async function buildBuiltinProvider(baseURL: string, codes: Iterable<string>): Promise<RuntimeProvider> {
  const models: RuntimeProvider['models'] = {}
  for (const code of new Set([...codes, DEFAULT_BUILTIN_MODEL_CODE]))
    models[code] = await buildModel(BUILTIN_RUNTIME_PROVIDER_ID, code, { input: BUILTIN_RUNTIME_INPUT_MODALITIES })
  const options = { baseURL, apiKey: BUILTIN_RUNTIME_PROXY_SECRET, ...PATIENT }
  return { name: 'Builtin SSE', npm: OPENAI_COMPATIBLE_SDK_NPM, options, models }
}

/** `skillDiscoverySignature` is no part of the configuration: it changes when a skill below the paths does. */
export async function buildOpencodeSkillRuntimeConfig(settings: OpenVidiConfig) {
  const ownRoots = buildSupportedSkillRootCandidatesFromKnownRoot(resolveSkillRootPath())
  const paths = [...new Set([...collectBuiltinSkillRootCandidates(), ...ownRoots])]
  const ownFiles = await ensureOpenCodeSkillCompatibilityForRoots(ownRoots)
  const builtinFiles = await Promise.all(paths.filter((path) => !ownRoots.includes(path)).map(findSkillFiles))
  const stored = fieldsOf(settings.permission).skill
  const entries = await resolveSkillPermissionEntries(stored, BUILTIN_DOCUMENT_ATTACHMENT_SKILLS)
  return {
    skills: { paths },
    permission: { skill: { ...Object.fromEntries(entries), [SERVER_SKILL]: 'deny' } },
    skillDiscoverySignature: [...paths, ...ownFiles, ...builtinFiles.flat()].map(fileStamp).toSorted(),
  }
}

async function buildCustomProvider(id: string, stored: Record<string, unknown>): Promise<RuntimeProvider> {
  const models: RuntimeProvider['models'] = {}
  for (const entry of Array.isArray(stored.models) ? stored.models.map(fieldsOf) : []) {
    const modelId = trimText(entry.id, 120)
    if (modelId) models[modelId] = await buildModel(id, modelId, entry)
  }
  const npm = normalizeProviderSdkNpm(stored.npm)
  const api = resolveProviderRuntimeApi(npm, stored.api)
  const options = { baseURL: trimText(stored.baseUrl, 600), apiKey: trimText(stored.apiKey, 1500), ...PATIENT }
  return { name: trimText(stored.name, 120) || id, npm, ...(api ? { api } : {}), options, models }
}

async function buildModel(providerId: string, modelId: string, entry: Record<string, unknown>): Promise<RuntimeModel> {
  const identity = { providerId, modelId, modelRef: `${providerId}/${modelId}` }
  const { source: _source, ...limit } = await resolveModelLimitForRuntime(entry, identity)
  const output = ensureArray(entry.output).length ? entry.output : fieldsOf(entry.modalities).output
  return {
    name: trimText(entry.name, 120) || modelId,
    limit,
    modalities: { input: normalizeModelInputs(entry.input, modelId), output: normalizeModelOutputs(output) },
  }
}
