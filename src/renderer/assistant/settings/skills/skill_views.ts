/** What the cards of skills show. */
import type { GlobalConfigView, SkillView } from '../../../../base/assistant/assistant_settings.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import type { MentraVidiIconName } from '../../../icons/mentra_vidi_icon.ts'
import { resolveSkillPermission, type SkillPermission } from '../../asks/skill_permission.ts'

export interface ShownSkill extends SkillView {
  readonly title: string
  readonly icon: MentraVidiIconName
  readonly permission: SkillPermission
  readonly sourceLabel: '官方技能' | '自定义技能'
}

export const PERMISSIONS: Readonly<Record<SkillPermission, { label: string; tone: string }>> = {
  allow: { label: '已允许', tone: 'is-good' },
  ask: { label: '询问', tone: 'is-warn' },
  deny: { label: '禁止', tone: 'is-bad' },
}

const ICONS: readonly (readonly [RegExp, MentraVidiIconName])[] = [
  [/新闻|资讯|热榜|热点|trend|news/, 'newspaper'],
  [/日程|会议|提醒|calendar|schedule/, 'calendar-check'],
  [/团队|协作|群|成员|users|team/, 'users'],
  [/文档|文件|笔记|report|doc|file/, 'file-text'],
  [/业务|运营|商务|office|work|crm/, 'briefcase'],
  [/联网|网络|搜索|web|network/, 'network'],
]

export function chooseSkillIcon(title: string, description: string): MentraVidiIconName {
  const text = `${title} ${description}`.toLowerCase()
  return ICONS.find(([words]) => words.test(text))?.[1] ?? 'sparkles'
}

export function showSkills(skills: readonly SkillView[], config: GlobalConfigView): ShownSkill[] {
  const stored = fieldsOf(config.permission).skill
  return skills
    .filter(({ hidden }) => !hidden)
    .map((skill) => {
      const title = skill.displayName || skill.name
      return {
        ...skill,
        title,
        icon: chooseSkillIcon(title, skill.description),
        permission: resolveSkillPermission(skill, stored),
        sourceLabel: skill.builtin ? '官方技能' : '自定义技能',
      }
    })
}

export function filterSkills(skills: readonly ShownSkill[], search: string): readonly ShownSkill[] {
  const wanted = search.trim().toLowerCase()
  return skills.filter(({ name, title, description, directoryName, location, sourceLabel }) =>
    [name, title, description, directoryName, location, sourceLabel].some((text) =>
      text.toLowerCase().includes(wanted),
    ),
  )
}
