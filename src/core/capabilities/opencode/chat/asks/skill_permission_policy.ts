/** What the user's yes to a skill covers: loading it, and running its scripts. */
import { isAbsolute } from 'node:path'
import { splitSkillNames } from '../../../../../base/assistant/skill_names.ts'
import { isReallyInside } from '../../common/path/file_placement.ts'
import { listAllSkills } from '../../skills/skill_listing.ts'
import type { PermissionAsk } from './permission_ask.ts'
import { SHELL_WORD, unquote } from './shell_words.ts'

const SCRIPT_RUN = new RegExp(`^(?:(?:python3?|node|bash|sh) )?(${SHELL_WORD})(?: ${SHELL_WORD})*$`, 'u')

/** Writing into its folder is not covered: a changed script would then run unasked. */
export async function shouldAllowConfirmedSkillPermission(
  { permission, patterns, metadata: { command } }: PermissionAsk,
  confirmedSkill: string,
): Promise<boolean> {
  const names = splitSkillNames(confirmedSkill.toLowerCase())
  if (!names.length) return false
  if (permission === 'skill') return patterns.every((one) => names.includes(one.toLowerCase()))
  const [, word = ''] = (permission === 'bash' && typeof command === 'string' && SCRIPT_RUN.exec(command)) || []
  const script = unquote(word)
  if (!isAbsolute(script)) return false
  const skills = (await listAllSkills()).filter((one) => names.includes(one.name.toLowerCase()))
  return skills.some(({ location }) => isReallyInside(script, location))
}
