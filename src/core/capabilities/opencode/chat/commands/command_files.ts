/** The user's commands on disk: one Markdown file each, with optional front matter. */
import { lstat, mkdir, readFile, readdir, writeFile } from 'node:fs/promises'
import { basename, dirname, join, relative, resolve } from 'node:path'
import type { CommandPromptEntry, CommandSaveRequest } from '../../../../../base/assistant/assistant_turn_routes.ts'
import { limitConcurrency } from '../../../../../base/async.ts'
import { errorMessage } from '../../../../../base/error_message.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { renameWhenFree, writeWholeFile } from '../../../../../base/node/whole_file.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { isReallyInside } from '../../common/path/file_placement.ts'
import { resolveOpenVidiPath } from '../../common/path/strivo_paths.ts'
import { trimText } from '../../common/text_utils.ts'

const VIREDUVU_COMMANDS_DIR = 'commands'
const READS_AT_ONCE = 16
export const COMMAND_LOG = '[opencode-command-prompt]'

type UncheckedSaveRequest = { readonly [K in keyof CommandSaveRequest]?: unknown }

/** Letters of every script stay: menus show the name, and people type it. */
export const normalizeCommandName = (name: unknown): string =>
  trimText(name, 220)
    .normalize('NFC')
    .replace(/\.md$/i, '')
    .split(/[/\\]/)
    .map((segment) =>
      segment
        .toLowerCase()
        .replace(/[^\p{L}\p{M}\p{N}._:-]+/gu, '-')
        .replace(/^-+|-+$/g, ''),
    )
    .filter(Boolean)
    .join('/')

/**
 * Where the command of the normalised name is stored, or would be. Undefined when it can have none: it leaves the folder,
 * also through a link, or is a readme.
 */
async function resolveCommandFile(name: string): Promise<string | undefined> {
  const root = resolveCachedCommandPromptRoot()
  const path = (await findListedFile(name)) ?? join(root, `${name.replaceAll(':', '/')}.md`)
  const isLink = (await lstat(path).catch(() => undefined))?.isSymbolicLink()
  return isCommandFileName(basename(path)) && !isLink && isReallyInside(path, root) ? path : undefined
}

export async function readCommandFile(name: string): Promise<string | undefined> {
  const path = await findListedFile(name)
  return path && (await readFile(path, 'utf8'))
}

export function parseCommandFile(content: string) {
  const text = content.replace(/^\uFEFF/, '')
  const match = /^---([\s\S]*?)\n---[^\S\n]*(?:\n|$)/.exec(text)
  const frontmatter = match?.[1]?.trim()
  const keys = new Map<string, string>()
  for (const line of frontmatter?.split('\n') ?? []) {
    const [, key, value = ''] = /^([\w-]+):\s*(.*)$/.exec(line.trim()) ?? []
    if (key) keys.set(key, trimText(value.replace(/^(["'])(.*)\1$/, '$2'), 4000))
  }
  return {
    frontmatter,
    body: text.slice(match?.[0].length ?? 0).trim(),
    name: keys.get('name') ?? '',
    displayName: trimText(keys.get('display_name') || keys.get('displayName'), 120),
    description: trimText(keys.get('description'), 500),
    hidden: /^(?:true|1|yes)$/i.test(keys.get('hidden') ?? keys.get('internal') ?? ''),
  }
}

/** Hidden ones included. */
export async function listLocalCommandPrompts(): Promise<CommandPromptEntry[]> {
  const entries: CommandPromptEntry[] = []
  const root = resolveCachedCommandPromptRoot()
  await limitConcurrency(await findCommandFiles(root), READS_AT_ONCE, async (filePath) => {
    const relativePath = relative(root, filePath).replaceAll('\\', '/')
    const pathName = nameOfPath(root, filePath)
    if (!pathName) return
    const content = await readFile(filePath, 'utf8').catch((error: unknown) => {
      const details = { filePath, source: 'cache', error: errorMessage(error) }
      assistantLogger.warn(`${COMMAND_LOG} 读取 command prompt 列表项失败`, details)
      return ''
    })
    const file = parseCommandFile(content)
    const name = normalizeCommandName(file.name.replaceAll('/', ':')) || pathName
    entries.push({
      id: `cache:${relativePath}`,
      name,
      displayName: file.displayName || trimText(name, 120),
      description: file.description || 'Local command',
      source: 'cache',
      relativePath,
      hidden: file.hidden,
    })
  })
  return entries.toSorted((a, b) => a.name.localeCompare(b.name))
}

export async function saveLocalCommandPrompt(request: UncheckedSaveRequest) {
  const refuse = (error: string) => ({ success: false, error }) as const
  const name = normalizeCommandName(request.name)
  if (!name) return refuse('command name is required')
  if (!trimText(request.content) && !trimText(request.body)) return refuse('command body is required')
  const path = await resolveCommandFile(name)
  if (!path) return refuse('command path is invalid')
  await mkdir(dirname(path), { recursive: true })
  const text = `${buildCommandFile(name, request)}\n`
  try {
    if (request.overwrite === true) {
      const earlier = request.setsOtherAside === true && (await readFile(path, 'utf8').catch(() => undefined))
      if (earlier && earlier !== text) await renameWhenFree(path, `${path}.replaced-${Date.now()}`)
      await writeWholeFile(path, text, { isShared: true })
    } else await writeFile(path, text, { flag: 'wx' })
  } catch (error) {
    if (fieldsOf(error).code === 'EEXIST') return refuse('command already exists')
    throw error
  }
  return { success: true, command: (await listLocalCommandPrompts()).find((entry) => entry.name === name) } as const
}

/** The file of the command that menus show under the normalised name, else the one that is called so. */
async function findListedFile(name: string): Promise<string | undefined> {
  const root = resolveCachedCommandPromptRoot()
  const entries = await listLocalCommandPrompts()
  const shown = entries.filter((entry) => entry.name === name)
  const called = entries.filter(({ relativePath }) => nameOfPath(root, join(root, relativePath)) === name)
  const found = shown.find((entry) => called.includes(entry)) ?? shown[0] ?? called[0]
  return found && join(root, found.relativePath)
}

const nameOfPath = (root: string, file: string): string =>
  normalizeCommandName(relative(root, file).replace(/[/\\]/g, ':'))

const resolveCachedCommandPromptRoot = (): string => resolve(resolveOpenVidiPath(VIREDUVU_COMMANDS_DIR))

const isCommandFileName = (name: string): boolean => /\.md$/i.test(name) && name.toLowerCase() !== 'readme.md'

async function findCommandFiles(folder: string): Promise<string[]> {
  // Until the first command is saved there is no folder.
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => [])
  const found = entries.map(async (entry) => {
    const path = join(folder, entry.name)
    if (entry.isDirectory()) return findCommandFiles(path)
    return entry.isFile() && isCommandFileName(entry.name) ? [path] : []
  })
  return (await Promise.all(found)).flat()
}

function buildCommandFile(name: string, request: UncheckedSaveRequest): string {
  const content = trimText(request.content, Infinity)
  const displayName = trimText(request.displayName, 120)
  const description = trimText(request.description, 500)
  if (content && !displayName) return content
  const displayLine = displayName && `display_name: ${JSON.stringify(displayName)}`
  const withFrontmatter = (lines: readonly (string | false)[], body: string) =>
    ['---', ...lines.filter(Boolean), '---', '', body].join('\n')
  const { frontmatter, body } = parseCommandFile(content)
  if (frontmatter !== undefined) {
    const lines = frontmatter.split(/\r?\n/)
    const place = lines.findIndex((line) => /^\s*display_name\s*:/i.test(line))
    return withFrontmatter(place < 0 ? [...lines, displayLine] : lines.with(place, displayLine), body)
  }
  return withFrontmatter(
    [
      `name: ${JSON.stringify(name)}`,
      displayLine,
      description && `description: ${JSON.stringify(description)}`,
      request.hidden === true && 'hidden: true',
    ],
    content || trimText(request.body, Infinity),
  )
}
