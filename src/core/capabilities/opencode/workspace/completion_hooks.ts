/** When a reply hands over a file, the helper scripts that its turn left in the workspace are removed. */
import { readdir, rm } from 'node:fs/promises'
import { basename } from 'node:path'
import { fileURLToPath } from 'node:url'
import { assistantLogger } from '../common/assistant_logger.ts'
import { decodeUri, trimText } from '../common/text_utils.ts'
import { isPathInsideDirectory, normalizeWorkspacePath } from './orvel_workspace.ts'

const MAX_SNAPSHOT_ENTRIES = 2000
const INTERMEDIATE_FILE = /\.(?:py|[mc]?js|tsx?|sh)$|^package(?:-lock)?\.json$/i
const DEPENDENCY_FOLDER = /^node_modules$/i

/** By path relative to the workspace. */
type Snapshot = ReadonlyMap<string, 'file' | 'directory' | 'other'>

const activeUses = new Set<WorkspaceUse>()

/** One turn's use of the workspace, from before its first copy until `ended` is aborted. */
export class WorkspaceUse {
  /** Another turn ran meanwhile, so a new file may be that turn's. */
  private isShared = false
  private before?: { readonly folder: string; readonly snapshot: Snapshot }

  constructor(ended: AbortSignal) {
    if (ended.aborted) return
    activeUses.add(this)
    if (activeUses.size > 1) for (const use of activeUses) use.isShared = true
    ended.addEventListener('abort', () => activeUses.delete(this))
  }

  /** Never fails. What lies in the folder by now, the turn's attachments included, is never removed. */
  async runOpencodeCompletionHooksBefore(folder: string): Promise<void> {
    try {
      const snapshot = await collectOrvelWorkspaceDailyFileSnapshot(folder)
      this.before = snapshot && { folder, snapshot }
    } catch (error) {
      assistantLogger.warn('[opencode-chat] completion hook beforeRun failed; skip hook state', error)
    }
  }

  /** Never fails. */
  async runOpencodeCompletionHooksAfter(reply: string): Promise<void> {
    if (!this.before) return
    const { folder, snapshot } = this.before
    try {
      const paths = await findIntermediatePaths(folder, snapshot, reply)
      if (!paths.length || this.isShared) return
      const removals = await Promise.allSettled(paths.map((path) => rm(path, { recursive: true, force: true })))
      for (const removal of removals)
        if (removal.status === 'rejected')
          assistantLogger.warn('[opencode-chat] OrvelWorkspace 中间文件清理失败', removal.reason)
      const removed = paths.filter((_path, place) => removals[place]?.status === 'fulfilled')
      assistantLogger.info('[opencode-chat] OrvelWorkspace 中间文件已清理', { folder, count: removed.length, removed })
    } catch (error) {
      assistantLogger.warn('[opencode-chat] completion hook afterRun failed; keep chat result', error)
    }
  }
}

/** The files that the reply hands over: lines that hold nothing but a file address. */
export function extractFileUriPathsFromReply(reply: string): string[] {
  return trimText(reply, 80_000)
    .split('\n')
    .map((line) => trimText(line, 3000))
    .filter((line) => /^file:\/\/\/\S*$/i.test(line))
    .flatMap((line) => {
      try {
        return [normalizeWorkspacePath(fileURLToPath(line))]
      } catch {
        return [] // no address of a local file
      }
    })
}

async function findIntermediatePaths(folder: string, before: Snapshot, reply: string): Promise<string[]> {
  const handsOverResult = extractFileUriPathsFromReply(reply)
    .filter((path) => path !== folder && isPathInsideDirectory(path, folder))
    .some((path) => !INTERMEDIATE_FILE.test(path.slice(folder.length + 1)))
  const after = handsOverResult ? await collectOrvelWorkspaceDailyFileSnapshot(folder) : undefined
  const text = `${reply}\n${reply.replace(/(?:%[\da-f]{2})+/gi, decodeUri)}`
  return [...(after ?? [])]
    .filter(([path, kind]) => (kind === 'directory' ? DEPENDENCY_FOLDER : INTERMEDIATE_FILE).test(path))
    .filter(([path, kind]) => kind !== 'other' && !before.has(path) && !text.includes(basename(path)))
    .map(([path]) => `${folder}/${path}`)
}

/** Undefined when the folder holds too much to be sure what is new. Links are not followed. */
async function collectOrvelWorkspaceDailyFileSnapshot(folder: string): Promise<Snapshot | undefined> {
  const snapshot = new Map<string, 'file' | 'directory' | 'other'>()
  const prefixes = ['']
  for (const prefix of prefixes) {
    for (const entry of await readdir(`${folder}/${prefix}`, { withFileTypes: true })) {
      const path = prefix + entry.name
      snapshot.set(path, entry.isDirectory() ? 'directory' : entry.isFile() ? 'file' : 'other')
      if (snapshot.size >= MAX_SNAPSHOT_ENTRIES) return undefined
      if (entry.isDirectory() && !DEPENDENCY_FOLDER.test(path)) prefixes.push(`${path}/`)
    }
  }
  return snapshot
}
