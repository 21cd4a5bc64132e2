import { fieldsOf } from '../../../../base/is_record.ts'
import { trimText } from './text_utils.ts'

/** In tokens. */
export interface ModelLimit {
  readonly context: number
  readonly input?: number
  readonly output: number
  readonly source: 'dictionary-cache' | 'builtin-snapshot' | 'configured' | 'default'
}

export const DEFAULT_MODEL_MAX_INPUT_TOKENS = 60_000
export const DEFAULT_MODEL_OUTPUT_TOKENS = 4096
const LEGACY_CONFIG_K_TOKEN_UNIT = 1000

export const normalizeModelKey = (name: unknown): string => trimText(name, 200).toLowerCase()

/** The limit that a model's entry in the settings gives, with defaults for what it leaves out. */
export function resolveModelLimitView(entry: unknown): { context: number; input: number; output: number } {
  const { limit, maxInputLength } = fieldsOf(entry)
  const given = fieldsOf(limit)
  const input = tokens(given.input) || tokens(maxInputLength, LEGACY_CONFIG_K_TOKEN_UNIT)
  const context = tokens(given.context) || input || DEFAULT_MODEL_MAX_INPUT_TOKENS
  return { context, input: input || context, output: tokens(given.output) || DEFAULT_MODEL_OUTPUT_TOKENS }
}

function tokens(value: unknown, unit = 1): number {
  const count = Math.floor(Number(value) * unit)
  return Number.isFinite(count) && count > 0 ? count : 0
}
