import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { readWholeFile, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { resolveOpenVidiRoot } from '../common/path/strivo_paths.ts'
import { trimText } from '../common/text_utils.ts'
import { refreshLocalMemorySystemPromptSnapshot } from './local_memory_system_prompt.ts'
import { MEMORY_FILES, memoryPathOf, withMemoryFileLock } from './memory_files.ts'
import { bringOwnMemory } from './memory_owner.ts'
import { splitLocalMemoryEntries, withoutMemoryEntry } from './memory_text.ts'

const ENTRY_GONE = '本地记忆条目不存在或已刷新，请重新打开设置页'

export async function clearLocalMemory() {
  const root = await ownMemoryRoot()
  const paths = [memoryPathOf(root, MEMORY_FILES[0]), memoryPathOf(root, MEMORY_FILES[1])] as const
  return withMemoryFileLock(paths[0], () =>
    withMemoryFileLock(paths[1], async () => {
      const clearedFiles = paths.filter((path) => existsSync(path)).length
      for (const path of paths) await writeWholeFile(path, '', { isShared: true })
      return { success: true as const, clearedFiles, files: MEMORY_FILES.map((file) => file.name) }
    }),
  ).finally(refreshLocalMemorySystemPromptSnapshot)
}

/** Ids are positions and the agent writes meanwhile: `digest` (SHA-256 of the listed text) says which text is meant. */
export async function deleteLocalMemoryEntry(request: { readonly id?: unknown; readonly digest?: unknown }) {
  const id = trimText(request.id, 80)
  const digest = trimText(request.digest, 80).toLowerCase()
  const file = MEMORY_FILES.find(({ source }) => id.startsWith(`${source}-`))
  if (!file) throw new Error(ENTRY_GONE)
  const path = memoryPathOf(await ownMemoryRoot(), file)
  await withMemoryFileLock(path, async () => {
    const content = (await readWholeFile(path))?.toString('utf8') ?? ''
    const position = splitLocalMemoryEntries(file.source, file.label, content).findIndex(
      (entry) => entry.id === id && (!digest || digest === createHash('sha256').update(entry.text).digest('hex')),
    )
    if (position < 0) throw new Error(ENTRY_GONE)
    await writeWholeFile(path, withoutMemoryEntry(content, position), { isShared: true })
  })
  await refreshLocalMemorySystemPromptSnapshot()
  return { success: true, deleted: true, id, file: file.name } as const
}

async function ownMemoryRoot(): Promise<string> {
  const root = resolveOpenVidiRoot()
  if (await bringOwnMemory(root)) return root
  throw new Error('本地记忆暂时无法使用，请稍后重试')
}
