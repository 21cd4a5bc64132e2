import { fieldsOf } from '../../../../base/is_record.ts'

/** How many tokens a model takes in and gives out. */
export interface ModelLimit {
  readonly context: number
  readonly input?: number
  readonly output: number
  readonly source: string
}

export interface ModelIdentity {
  readonly providerId: string
  readonly modelId: string
  readonly modelRef: string
}

export const DEFAULT_MODEL_CONTEXT_LIMIT = 60_000
export const DEFAULT_MODEL_OUTPUT_LIMIT = 4096
const LEGACY_CONFIG_K_TOKEN_UNIT = 1000

/** The limit that the model's entry in the settings gives, else the defaults. */
export async function resolveModelLimitForRuntime(entry: unknown, _model: ModelIdentity): Promise<ModelLimit> {
  const { limit, maxInputLength } = fieldsOf(entry)
  const given = fieldsOf(limit)
  const input = tokens(given.input) || tokens(maxInputLength, LEGACY_CONFIG_K_TOKEN_UNIT)
  const configured = tokens(given.context) || input
  const context = configured || DEFAULT_MODEL_CONTEXT_LIMIT
  const output = tokens(given.output) || DEFAULT_MODEL_OUTPUT_LIMIT
  return { context, input: input || context, output, source: configured ? 'configured' : 'default' }
}

function tokens(value: unknown, unit = 1): number {
  const count = Math.floor(Number(value) * unit)
  return Number.isFinite(count) && count > 0 ? count : 0
}
