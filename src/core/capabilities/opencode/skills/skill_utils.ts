/** A skill is a folder with a `SKILL.md` at its top. Reading and listing never fail. */
import { existsSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { basename, dirname, join, sep } from 'node:path'
import { readWholeFile } from '../../../../base/node/whole_file.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import {
  CORE_CODE_DIR,
  UNPACKED_APP_ARCHIVE,
  distinctPaths,
  resolveRuntimeAppPath,
  resolveRuntimeResourcesPath,
  toUnpackedTwin,
} from '../common/path/runtime_path_resolver.ts'
import {
  PRIMARY_USER_SKILL_RELATIVE_PATH,
  appendSupportedSkillRootCandidates,
  resolveHomeDir,
} from '../common/path/strivo_paths.ts'
import { trimText } from '../common/text_utils.ts'
import { type SkillDocumentMeta, parseSkillDocument } from './skill_document.ts'
import { SKILL_DOCUMENT_NAME, entriesOf, fileStamp, findSkillFiles } from './skill_files.ts'

const AGENT_FILE = join('agents', 'openai.yaml')

export const resolveSkillRootPath = (): string => join(resolveHomeDir() || tmpdir(), PRIMARY_USER_SKILL_RELATIVE_PATH)

/** Where skills that come with the program may lie, whether or not the folders exist. */
export function collectBuiltinSkillRootCandidates(): string[] {
  const app = resolveRuntimeAppPath()
  const resources = resolveRuntimeResourcesPath()
  const bases = [
    process.cwd(),
    CORE_CODE_DIR,
    ...(app ? [toUnpackedTwin(app), app].flatMap((folder) => [folder, dirname(folder)]) : []),
    ...(resources ? [resources, join(resources, 'app'), join(resources, UNPACKED_APP_ARCHIVE)] : []),
  ]
  const roots: string[] = []
  for (const base of bases) appendSupportedSkillRootCandidates(roots, base)
  return distinctPaths(roots)
}

export function listSkillDirsUnderRoot(root: string): string[] {
  return entriesOf(root)
    .filter((entry) => entry.isDirectory() && !entry.name.startsWith('.'))
    .map((entry) => join(root, entry.name))
    .filter((folder) => existsSync(folder + sep + SKILL_DOCUMENT_NAME))
    .toSorted((a, b) => a.localeCompare(b))
}

export const listBuiltinSkillDirs = (): string[] => collectBuiltinSkillRootCandidates().flatMap(listSkillDirsUnderRoot)

const metaCache = new Map<string, { stamp: string; meta: SkillDocumentMeta }>()

/** The document is read again only when it has changed. */
export async function readSkillDocumentMeta(folder: string): Promise<SkillDocumentMeta> {
  const path = folder + sep + SKILL_DOCUMENT_NAME
  const stamp = fileStamp(path)
  const cached = metaCache.get(path)
  if (cached?.stamp === stamp) return cached.meta
  try {
    const meta = parseSkillDocument((await readWholeFile(path))?.toString('utf8') ?? '', basename(folder))
    metaCache.set(path, { stamp, meta })
    return meta
  } catch (error) {
    assistantLogger.warn('[opencode-skill] 读取技能元信息失败', { folder, error })
    return parseSkillDocument('', basename(folder))
  }
}

/** Gives a skill that was made for another agent its agent file. True when it wrote one. */
export async function ensureOpenCodeSkillAgentConfig(folder: string): Promise<boolean> {
  const path = join(folder, AGENT_FILE)
  if (!existsSync(join(folder, SKILL_DOCUMENT_NAME)) || existsSync(path)) return false
  const meta = await readSkillDocumentMeta(folder)
  const description = meta.description || trimText(`本地技能 ${meta.name}`, 320)
  const lines = [
    '# 由 Strivo PC 自动生成，用于兼容只包含 SKILL.md 的 vozivavo/Codex 技能包。',
    '# 不修改原始 SKILL.md，避免覆盖用户维护的技能正文；OpenCode runtime 读取本文件用于菜单描述和自动路由提示。',
    'interface:',
    `  display_name: ${quoted(meta.displayName || meta.name)}`,
    `  short_description: ${quoted(description)}`,
    `  default_prompt: ${quoted(`Use $${meta.name}. ${description}`)}`,
  ]
  try {
    await mkdir(dirname(path), { recursive: true })
    await writeFile(path, `${lines.join('\n')}\n`, { flag: 'wx' })
    return true
  } catch (error) {
    assistantLogger.warn('[opencode-skill] 生成技能兼容 agent 元信息失败', { folder, error })
    return false
  }
}

/** Writes the missing agent files, and answers the describing files below the roots as they are afterwards. */
export async function ensureOpenCodeSkillCompatibilityForRoots(roots: readonly string[]): Promise<string[]> {
  const found: string[][] = []
  for (const root of distinctPaths(roots)) {
    const files = await findSkillFiles(root)
    const present = new Set(files)
    const lacking = files
      .filter((file) => file.endsWith(SKILL_DOCUMENT_NAME) && !file.includes(`${sep}.`, root.length))
      .map((file) => dirname(file))
      .filter((folder) => folder !== root && !present.has(folder + sep + AGENT_FILE))
    const written = await Promise.all(lacking.map(ensureOpenCodeSkillAgentConfig))
    found.push(written.includes(true) ? await findSkillFiles(root) : files)
  }
  return found.flat()
}

const quoted = (text: string): string => `"${trimText(text, 1200).replace(/\r?\n/g, ' ').replace(/[\\"]/g, '\\$&')}"`
