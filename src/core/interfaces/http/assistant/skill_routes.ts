/*
 * Lists, installs and removes skills by passing requests on to the skill capabilities. The general
 * list leaves out skills marked hidden. Installing from git or by command is answered with a fixed
 * refusal, which arrives as an ordinary answer with `success: false`.
 */
import { installVozivAvoSkill } from '../../../capabilities/opencode/skills/opencode_vozivavo_install.ts'
import {
  installLocalSkill,
  installSkillFromPackage,
  reinstallSkill,
  uninstallLocalSkill,
} from '../../../capabilities/opencode/skills/skill_install.ts'
import { listAllSkills, listBuiltinSkillsView } from '../../../capabilities/opencode/skills/skill_listing.ts'
import type { AssistantHandlers } from './assistant_handler.ts'

/**
 * For a deletion `??` turns to the body only when the query has no `skillLocation`; an empty one
 * in the query still counts as given.
 */
export const SKILL_ROUTES = {
  'GET /skills': async () => ({ success: true, skills: (await listAllSkills()).filter((skill) => !skill.hidden) }),
  'GET /skills/builtin': async () => ({ success: true, skills: await listBuiltinSkillsView() }),
  'POST /skills/install/local': ({ body }) => installLocalSkill(body),
  'POST /skills/install/package': ({ body }) => installSkillFromPackage(body),
  'POST /skills/install/skills-hub': ({ body }) => installVozivAvoSkill(body),
  'POST /skills/install/git': () => ({ success: false, error: '当前版本暂不支持从 git 安装技能' }),
  'POST /skills/install/command': () => ({ success: false, error: '当前版本暂不支持命令安装技能' }),
  'POST /skills/reinstall': ({ body }) => reinstallSkill(body.skillLocation),
  'DELETE /skills': ({ query, body }) => uninstallLocalSkill(query.skillLocation ?? body.skillLocation),
} satisfies Partial<AssistantHandlers>
