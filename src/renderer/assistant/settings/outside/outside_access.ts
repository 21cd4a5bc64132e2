/** Whether agents of other makers may read and change the user's notes, schedules and books. */
import type { GlobalConfigView } from '../../../../base/assistant/assistant_settings.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import type { OpenModelConfig } from '../../../../base/page_records.ts'
import {
  applySkillPermission,
  fetchOpenModelConfig,
  fetchRuntimeConfig,
  storeOpenModelConfig,
} from '../../opencode_bridge/assistant_service.ts'

const SKILLS = ['strivo', 'mojian'] as const
const FEATURES = ['note', 'schedule', 'book'] as const

export async function readOutsideAccess(): Promise<boolean> {
  const [config, features] = await Promise.all([fetchRuntimeConfig(), fetchOpenModelConfig()])
  return isAllOpen(config, features)
}

/** Data closes before the skills do, and opens after them. Answers what holds now. */
export async function changeOutsideAccess(isGranted: boolean): Promise<boolean> {
  // Office documents follow the switch, but do not count for what it shows.
  const switches = Object.fromEntries([...FEATURES, 'office'].map((feature) => [feature, { enabled: isGranted }]))
  const closed = isGranted ? undefined : await storeOpenModelConfig(switches)
  let config: GlobalConfigView | undefined
  for (const skill of SKILLS) {
    const answer = await applySkillPermission(skill, isGranted ? 'allow' : 'deny')
    if (!answer.success) throw new Error(answer.error || '更新授权状态失败')
    ;({ config } = answer)
  }
  const features = closed ?? (await storeOpenModelConfig(switches))
  return config ? isAllOpen(config, features) : isGranted
}

function isAllOpen({ permission }: GlobalConfigView, features: Partial<OpenModelConfig>): boolean {
  const stored = fieldsOf(fieldsOf(permission).skill)
  return (
    SKILLS.every((skill) => stored[skill] !== 'deny') &&
    FEATURES.every((feature) => features[feature]?.enabled !== false)
  )
}
