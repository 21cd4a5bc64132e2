/** The window out of which each run draws its delay, so that not all computers ask the cloud in the same second. */
import { randomInt } from 'node:crypto'
import type { AutoCycleWindow } from '../../../base/assistant/automation.ts'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { parseJson } from '../../../base/read_values.ts'
import { assistantLogger } from '../opencode/common/assistant_logger.ts'
import { readJsonFile, writeJsonFile } from '../opencode/common/json_file.ts'
import { resolveOpenVidiPath } from '../opencode/common/path/strivo_paths.ts'

export const AUTOMATION_AUTO_CYCLE_CONFIG_KEY = 'vidi_model_auto_cycle'

const file = () => resolveOpenVidiPath('config', 'vidi-model-auto-cycle.json')

export function normalizeAutomationAutoCycleConfig(value: unknown): AutoCycleWindow | null {
  const parsed = typeof value === 'string' ? parseJson(value) : value
  if (!isRecord(parsed)) return null
  const [a, b] = [parsed.min, parsed.max].map((bound) =>
    bound === undefined || bound === null || bound === '' ? NaN : Math.trunc(Number(bound)),
  )
  if (a === undefined || b === undefined || !Number.isFinite(a + b)) return null
  return { min: Math.min(a, b), max: Math.max(a, b) }
}

/** An invalid value changes nothing. */
export async function saveAutomationAutoCycleConfig(value: unknown): Promise<AutoCycleWindow | null> {
  const window = normalizeAutomationAutoCycleConfig(value)
  if (window) await writeJsonFile(file(), { key: AUTOMATION_AUTO_CYCLE_CONFIG_KEY, updatedAt: Date.now(), ...window })
  else assistantLogger.warn('[automation-task] skip save invalid vidi_model_auto_cycle config', { value })
  return window
}

export async function readAutomationAutoCycleConfig(): Promise<AutoCycleWindow | null> {
  const loggerMessage = '[automation-task] read vidi_model_auto_cycle config failed'
  const stored = fieldsOf(await readJsonFile(file(), {}, { loggerMessage }))
  return stored.key === AUTOMATION_AUTO_CYCLE_CONFIG_KEY ? normalizeAutomationAutoCycleConfig(stored) : null
}

/** Whole seconds, both bounds included. */
export const drawDelay = ({ min, max }: AutoCycleWindow): number => randomInt(min, max + 1)
