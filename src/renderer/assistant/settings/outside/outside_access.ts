/** Whether agents of other makers may read and change the user's data. The program's own assistant does not ask here. */
import type { OpenModelConfig } from '../../../../base/page_records.ts'
import { fetchOpenModelConfig, storeOpenModelConfig } from '../../opencode_bridge/assistant_service.ts'

const FEATURES = ['note', 'schedule', 'book', 'office'] as const

export const readOutsideAccess = async (): Promise<boolean> => isAnyOpen(await fetchOpenModelConfig())

/** Answers what holds now. */
export async function changeOutsideAccess(isGranted: boolean): Promise<boolean> {
  const switches = Object.fromEntries(FEATURES.map((feature) => [feature, { enabled: isGranted }]))
  return isAnyOpen(await storeOpenModelConfig(switches))
}

/** "Off" promises that nothing is open, also where the file of the switches was changed by hand. */
const isAnyOpen = (config: Partial<OpenModelConfig>): boolean =>
  FEATURES.some((feature) => config[feature]?.enabled !== false)
