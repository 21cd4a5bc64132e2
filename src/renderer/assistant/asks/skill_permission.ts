/** Whether a skill may run, and the user's yes to one that has to ask. */
import type { SkillView } from '../../../base/assistant/assistant_settings.ts'
import { buildSkillUseConfirmMessage } from '../../../base/assistant/dialog_texts.ts'
import { OPENCODE_CHAT_STEP_COPY as COPY } from '../../../base/assistant/opencode_chat_step_copy.ts'
import { splitSkillNames } from '../../../base/assistant/skill_names.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { requestCore } from '../opencode_bridge/opencode_bridge.ts'
import AskDialog from './ask_dialog.vue'
import { openDialog } from './open_dialog.ts'

export type SkillPermission = 'allow' | 'ask' | 'deny'
type Skill = Pick<SkillView, 'name' | 'displayName' | 'source'>

/** The confirmed skills, or the empty text when none has to be confirmed. After "__cancel__" and "__deny__" nothing is sent. */
export type SkillUseDecision = string

/** `stored` is the table of the settings. Without an entry there, only the user's own skills ask. */
export function resolveSkillPermission(skill: string | Skill, stored: unknown): SkillPermission {
  const { name, source } = typeof skill === 'string' ? { name: skill, source: undefined } : skill
  const permission = fieldsOf(stored)[name]
  if (permission === 'allow' || permission === 'ask' || permission === 'deny') return permission
  return source === 'custom' ? 'ask' : 'allow'
}

/** Asked anew for each turn, once for all its skills. Fails when the settings cannot be read. */
export async function confirmSkillUse(
  skillNames: string,
  { onDenied }: { onDenied?: () => void } = {},
): Promise<SkillUseDecision> {
  const wanted = splitSkillNames(skillNames)
  if (!wanted.length) return ''
  const [config, skills] = await Promise.all([requestCore('GET /config'), listInstalledSkills()])
  const checked = wanted.map((name) => {
    const skill = skills.find((one) => one.name === name)
    const permission = resolveSkillPermission(skill ?? name, fieldsOf(config.permission).skill)
    shell.logger.info(`[mentra] skill ask check ${name} ${permission} ${skill?.source ?? 'unknown'}`)
    return { name, shownName: skill?.displayName || name, permission }
  })
  const denied = checked.find(({ permission }) => permission === 'deny')
  if (denied) {
    DoneMessage.warning(`技能「${denied.shownName}」已被禁用，请先在技能设置中调整权限`)
    onDenied?.()
    return '__deny__'
  }
  const asking = checked.filter(({ permission }) => permission === 'ask')
  if (!asking.length) return ''
  const isConfirmed = await openDialog<boolean>(AskDialog, {
    title: COPY.skillUseConfirmTitle,
    message: buildSkillUseConfirmMessage(asking.map(({ shownName }) => shownName)),
    confirmText: COPY.skillUseConfirmButton,
    cancelText: COPY.cancelButton,
  })
  return isConfirmed ? asking.map(({ name }) => name).join(', ') : '__cancel__'
}

/** None when they cannot be read. */
const listInstalledSkills = (): Promise<readonly Skill[]> =>
  requestCore('GET /skills').then(
    ({ skills }) => skills,
    () => [],
  )
