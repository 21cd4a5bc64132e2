import type { AssistantHandlers } from './assistant_handler.ts'

export const SKILL_ROUTES = {
  'POST /skills/install/git': () => ({ success: false, error: '当前版本暂不支持从 git 安装技能' }),
  'POST /skills/install/command': () => ({ success: false, error: '当前版本暂不支持命令安装技能' }),
} satisfies Partial<AssistantHandlers>
