/** Puts skills into the user's skill root and takes them out. A failed install leaves the former skill. */
import { removeLeftover, renameWhenFree } from '../../../../base/node/whole_file.ts'
import { existsSync } from 'node:fs'
import { cp, mkdir, mkdtemp, readFile, realpath, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { basename, dirname, extname, join, resolve, sep } from 'node:path'
import type { Outcome, SkillInstall } from '../../../../base/assistant/assistant_settings.ts'
import { KeyedQueue } from '../../../../base/async.ts'
import { errorMessage, systemReason } from '../../../../base/error_message.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { trimText } from '../common/text_utils.ts'
import { isSameOrInsidePath } from '../../../../base/node/path_inside.ts'
import { withCompleteFrontmatter } from './skill_document.ts'
import { SKILL_DOCUMENT_NAME, entriesOf } from './skill_files.ts'
import { extractSkillMeta } from './skill_listing.ts'
import { ensureOpenCodeSkillAgentConfig, readSkillDocumentMeta, resolveSkillRootPath } from './skill_utils.ts'
import { RefusedZipError, unzip } from '../../../../base/node/unzip.ts'

type Fields = Readonly<Record<string, unknown>>

const MAX_PACKAGE_SKILL_DEPTH = 3
const SKILL_UNINSTALL_MAX_RETRIES = 3
const SKILL_UNINSTALL_RETRY_DELAY_MS = 200
const BUSY_CODES = ['EACCES', 'EBUSY', 'ENOTEMPTY', 'EPERM']

/** One change of a skill root at a time: skills may lie inside each other. */
const changes = new KeyedQueue()

const refuse = (error: string) => ({ success: false, error }) as const
export const invalidPackage = (error: string) => ({ ...refuse(error), code: 'INVALID_SKILL_PACKAGE' }) as const

export async function installLocalSkill({ sourceDir, overwrite, targetName }: Fields): Promise<SkillInstall> {
  const source = trimText(sourceDir, 600)
  if (!source) return refuse('缺少技能目录')
  if (!existsSync(source)) return refuse('技能目录不存在')
  if (!holdsSkill(source)) return refuse('所选文件夹不是合法技能目录，缺少 SKILL.md')
  const given = trimText(targetName, 120).replace(/[\\/:*?"<>|]/g, '-') || basename(resolve(source))
  // The agent server does not look into hidden folders, and dots alone would name the root or its parent.
  const name = given.replace(/^[.\s]+/, '')
  if (!name) return refuse('技能目录名称无效')
  const root = resolveSkillRootPath()
  return changes.run(root, async (): Promise<SkillInstall> => {
    await mkdir(root, { recursive: true })
    const target = join(root, name)
    const [from, realRoot] = await Promise.all([realpath(source), realpath(root)])
    const isTaken = existsSync(target)
    if (isTaken && !overwrite) return { ...refuse('同名技能已存在，请开启“同名覆盖安装”后重试'), code: 'SKILL_EXISTS' }
    const to = isTaken ? await realpath(target) : join(realRoot, name)
    if (from !== to) {
      if (isSameOrInsidePath(from, to) || isSameOrInsidePath(to, from))
        return refuse('所选文件夹与安装位置互相包含，无法安装')
      await replaceFolder(join(realRoot, name), from)
    }
    await ensureOpenCodeSkillAgentConfig(target)
    return { success: true, skill: await extractSkillMeta(target, 'custom') }
  })
}

export async function reinstallSkill(skillLocation: unknown): Promise<SkillInstall> {
  const sourceDir = trimText(skillLocation, 800)
  return existsSync(sourceDir) ? installLocalSkill({ sourceDir, overwrite: true }) : refuse('技能目录不存在')
}

export async function installSkillFromPackage({ packagePath, overwrite, targetName }: Fields): Promise<SkillInstall> {
  const path = trimText(packagePath, 800)
  if (!path) return refuse('请选择技能 ZIP 包')
  if (!existsSync(path)) return refuse('技能包不存在')
  if (extname(path).toLowerCase() !== '.zip') return refuse('仅支持 ZIP 技能包')
  let work: string | undefined
  try {
    work = await mkdtemp(join(tmpdir(), `opencode-skill-${Date.now()}-`))
    // A skill at the top whose document names none is called after this folder.
    const top = join(work, 'extract', basename(path, extname(path)).replace(/^\.*$/, 'skill'))
    await mkdir(top, { recursive: true })
    await unzip(path, top).catch((error: unknown) => {
      if (error instanceof RefusedZipError || systemReason(errorMessage(error))) throw error
      throw new Error('解压技能 ZIP 包失败，请确认文件未损坏', { cause: error })
    })
    const sourceDir = findSkillDir(top, MAX_PACKAGE_SKILL_DEPTH)
    if (!sourceDir) return invalidPackage('压缩包中未找到 SKILL.md，请选择合法的技能 ZIP 包')
    const ownName = sourceDir === top ? (await readSkillDocumentMeta(top)).name : ''
    return await installLocalSkill({ sourceDir, overwrite, targetName: trimText(targetName, 120) || ownName })
  } catch (error) {
    return invalidPackage(errorMessage(error) || '技能 ZIP 包安装失败')
  } finally {
    if (work) await removeLeftover(work)
  }
}

export async function uninstallLocalSkill(skillLocation: unknown): Promise<Outcome> {
  const given = trimText(skillLocation, 800)
  if (!given) return refuse('缺少 skillLocation')
  const [location, root] = [resolve(given), resolve(resolveSkillRootPath())]
  const outside = refuse('只允许删除本地 skills 目录中的技能')
  if (!location.startsWith(root + sep)) return outside
  return changes.run(root, async (): Promise<Outcome> => {
    if (!existsSync(location)) return refuse('技能目录不存在')
    try {
      // A link on the way would lead the removal out of the root.
      if (!isSameOrInsidePath(await realpath(dirname(location)), await realpath(root))) return outside
      const retries = { maxRetries: SKILL_UNINSTALL_MAX_RETRIES, retryDelay: SKILL_UNINSTALL_RETRY_DELAY_MS }
      await rm(location, { recursive: true, force: true, ...retries })
      return { success: true }
    } catch (error) {
      const code = trimText(fieldsOf(error).code, 80)
      assistantLogger.warn('[opencode-skill] 卸载本地技能失败', { location, code, message: errorMessage(error) })
      if (!BUSY_CODES.includes(code)) return refuse('卸载技能失败，请稍后重试')
      return refuse('技能目录正在被占用或没有访问权限，请关闭占用它的程序后重试')
    }
  })
}

/** Copies beside the skill root, where the agent server does not look, and then swaps. */
async function replaceFolder(target: string, source: string): Promise<void> {
  const stage = await mkdtemp(join(dirname(dirname(target)), '.skill-install-'))
  const [next, former] = [join(stage, 'next'), join(stage, 'former')]
  try {
    await cp(source, next, { recursive: true, verbatimSymlinks: true })
    await completeDocument(source, next, basename(target))
    if (existsSync(target)) await renameWhenFree(target, former)
    await renameWhenFree(next, target)
  } catch (error) {
    // If this fails too, the stage stays: it holds the only copy of the former skill.
    if (existsSync(former)) await renameWhenFree(former, target)
    await removeLeftover(stage)
    throw error
  }
  await removeLeftover(stage)
}

/** Changes only the copy, also where its document is a link. */
async function completeDocument(source: string, copy: string, name: string): Promise<void> {
  const document = await readFile(join(source, SKILL_DOCUMENT_NAME), 'utf8')
  const complete = withCompleteFrontmatter(document, name)
  if (complete === document) return
  await rm(join(copy, SKILL_DOCUMENT_NAME))
  await writeFile(join(copy, SKILL_DOCUMENT_NAME), complete)
}

function findSkillDir(folder: string, depth: number): string | undefined {
  if (holdsSkill(folder)) return folder
  for (const entry of depth ? entriesOf(folder) : []) {
    const found = entry.isDirectory() && findSkillDir(join(folder, entry.name), depth - 1)
    if (found) return found
  }
  return undefined
}

const holdsSkill = (folder: string): boolean => existsSync(join(folder, SKILL_DOCUMENT_NAME))
