/** Looks where the agent server finds its skills, and describes them for the settings window. */
import { readFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import type { SkillView } from '../../../../base/assistant/assistant_settings.ts'
import { limitConcurrency } from '../../../../base/async.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { buildSupportedSkillRootCandidatesFromKnownRoot } from '../common/path/strivo_paths.ts'
import { trimText } from '../common/text_utils.ts'
import { SKILL_DOCUMENT_NAME, findSkillFiles, timeSlices } from './skill_files.ts'
import {
  collectBuiltinSkillRootCandidates,
  listBuiltinSkillDirs,
  readSkillDocumentMeta,
  resolveSkillRootPath,
} from './skill_utils.ts'

const HIDDEN_MARK = /^\s*(?:(?:hidden|internal):\s*true|visibility:\s*hidden)\s*$/i
const OPEN_FILES = 16

/** Of several skills with one name the built-in one counts, then the user's own. Hidden skills are included. */
export async function listAllSkills(): Promise<SkillView[]> {
  const userRoot = resolveSkillRootPath()
  const otherRoots = [
    ...collectBuiltinSkillRootCandidates(),
    ...buildSupportedSkillRootCandidatesFromKnownRoot(userRoot),
  ]
  const builtinDirs = listBuiltinSkillDirs()
  const otherDirs = (await Promise.all(otherRoots.filter((root) => root !== userRoot).map(findSkillDirs)))
    .flat()
    .filter((folder) => !builtinDirs.includes(folder))
  const byName = new Map<string, SkillView>()
  for (const skill of [
    ...(await viewsOf(builtinDirs, 'builtin')),
    ...(await viewsOf(await findSkillDirs(userRoot), 'custom')),
    ...(await viewsOf(otherDirs, 'custom')).map((view) => ({ ...view, removable: false })),
  ])
    if (!byName.has(skill.name)) byName.set(skill.name, skill)
  return [...byName.values()].toSorted((a, b) => Number(b.builtin) - Number(a.builtin) || a.name.localeCompare(b.name))
}

export const listBuiltinSkillsView = async (): Promise<SkillView[]> =>
  (await viewsOf(listBuiltinSkillDirs(), 'builtin')).filter((skill) => !skill.hidden)

export async function extractSkillMeta(location: string, source: SkillView['source']): Promise<SkillView> {
  const directoryName = basename(location)
  const { name, displayName, description } = await readSkillDocumentMeta(location)
  const agentLines = firstLines(location, 'agents/openai.yaml', 64)
  const hidden = [...agentLines, ...firstLines(location, SKILL_DOCUMENT_NAME, 32)].some((line) =>
    HIDDEN_MARK.test(line),
  )
  return {
    id: `${source}:${directoryName}`,
    directoryName,
    name,
    displayName: valueOf(agentLines, /^\s*display_name:\s*(.+)$/i, 120) || displayName || name,
    description: valueOf(agentLines, /^\s*short_description:\s*(.+)$/i, 320) || description || 'No description',
    location,
    source,
    builtin: source === 'builtin',
    removable: source === 'custom' && !hidden,
    hidden,
  }
}

async function viewsOf(folders: readonly string[], source: SkillView['source']): Promise<SkillView[]> {
  const views: SkillView[] = []
  const pause = timeSlices()
  await limitConcurrency(folders.entries(), OPEN_FILES, async ([place, folder]) => {
    await pause()
    views[place] = await extractSkillMeta(folder, source)
  })
  return views.toSorted((a, b) => a.name.localeCompare(b.name))
}

async function findSkillDirs(root: string): Promise<string[]> {
  const documents = (await findSkillFiles(root)).filter((file) => basename(file) === SKILL_DOCUMENT_NAME)
  return documents.map((file) => dirname(file)).filter((folder) => folder !== root)
}

function firstLines(folder: string, file: string, count: number): string[] {
  try {
    return readFileSync(join(folder, file), 'utf8').split(/\r?\n/, count)
  } catch (error) {
    if (fieldsOf(error).code !== 'ENOENT')
      assistantLogger.warn(`[opencode-bridge] parse ${file} failed`, { folder, error })
    return []
  }
}

function valueOf(lines: readonly string[], pattern: RegExp, limit: number): string {
  const value = (lines.flatMap((line) => pattern.exec(line)?.[1] ?? []).at(-1) ?? '').trim()
  const text = value.startsWith('"') ? value.replace(/\\(["\\])/g, '$1') : value
  return trimText(text.replace(/^["']|["']$/g, ''), limit)
}
