/** Looks up a model's token limits. The first that has the model counts: cloud, built-in table, settings. */
import { fieldsOf } from '../../../../base/is_record.ts'
import { assistantLogger } from './assistant_logger.ts'
import { type BudgetMap, resolveModelContextBudgetMap } from './model_budget_map.ts'
import {
  DEFAULT_MODEL_OUTPUT_TOKENS,
  type ModelLimit,
  normalizeModelKey,
  resolveModelLimitView,
} from './model_limit.ts'
import { parseModelRef } from './model_utils.ts'

interface ModelIdentity {
  readonly providerId?: string
  readonly modelId?: string
  readonly modelRef?: string
}

/** `entry` is the model's record in the settings. */
export async function resolveModelLimitForRuntime(
  entry: unknown,
  identity: ModelIdentity,
  budgets: Promise<BudgetMap> = resolveModelContextBudgetMap(),
): Promise<ModelLimit> {
  const keys = buildModelCandidates(entry, identity)
  const published = await budgets
  const budget = keys.map((key) => published.get(key)).find((one) => one && one.input > 0)
  if (budget) return { context: budget.input + budget.output, ...budget, source: 'dictionary-cache' }
  const table = await getBuiltinSnapshotLimitMap()
  const listed = keys.map((key) => table.get(key)).find(Boolean)
  const { limit, maxInputLength } = fieldsOf(entry)
  return listed ?? { ...resolveModelLimitView(entry), source: limit || maxInputLength ? 'configured' : 'default' }
}

export async function resolveModelMaxInputTokens(id: string, identity: ModelIdentity = {}): Promise<number> {
  const { context, input, output, source } = await resolveModelLimitForRuntime({ id }, identity)
  const tokens = input ?? Math.max(context - output, 0)
  assistantLogger.info(`[opencode-context-budget] model=${id || '(empty)'} source=${source} maxInputTokens=${tokens}`)
  return tokens
}

function buildModelCandidates(entry: unknown, { providerId, modelId, modelRef }: ModelIdentity): string[] {
  const { id, name } = fieldsOf(entry)
  const primary = [modelRef, modelId, id, name].find(normalizeModelKey)
  const split = parseModelRef(primary) ?? parseModelRef(modelRef)
  const references = [split && `${split.provider}/${split.model}`, providerId && modelId && `${providerId}/${modelId}`]
  return [primary, modelId, modelRef, split?.model, ...references, id, name].map(normalizeModelKey).filter(Boolean)
}

let index: Promise<ReadonlyMap<string, ModelLimit>> | undefined

/** The table is half a megabyte, so it is loaded by the first lookup that gets this far. */
const getBuiltinSnapshotLimitMap = () =>
  (index ??= import('./models_snapshot.ts').then(({ snapshot }) => indexSnapshot(snapshot)))

/** By "provider/model", and by a bare id or name where only one row has it. */
function indexSnapshot(snapshot: string): Map<string, ModelLimit> {
  const limits = new Map<string, ModelLimit>()
  const bare = new Map<string, { key: string; limit: ModelLimit }>()
  const ambiguous = new Set<string>()
  for (const row of snapshot.trim().toLowerCase().split('\n')) {
    const [provider = '', id = '', name = '', context, input, output] = row.split('|')
    const key = `${provider}/${id}`
    const limit: ModelLimit = {
      context: Number(context),
      ...(input ? { input: Number(input) } : {}),
      output: Number(output) || DEFAULT_MODEL_OUTPUT_TOKENS,
      source: 'builtin-snapshot',
    }
    limits.set(key, limit)
    for (const word of name ? [id, name] : [id]) {
      const first = bare.get(word)
      if (!first) bare.set(word, { key, limit })
      else if (first.key !== key) ambiguous.add(word)
    }
  }
  for (const [word, { limit }] of bare) if (!ambiguous.has(word)) limits.set(word, limit)
  const counts = `budgetCount=${limits.size} ambiguousBareCount=${ambiguous.size}`
  assistantLogger.info(`[opencode-context-budget] builtin snapshot loaded ${counts}`)
  return limits
}
