/** The memory as system text. Turns carry a snapshot of it, so that an open chat's system text stays the same. */
import { readFile } from 'node:fs/promises'
import { fieldsOf } from '../../../../base/is_record.ts'
import { readOpenVidiConfig } from '../settings/opencode_global_config_service.ts'
import { memoryRootCandidates } from './local_memory_entries.ts'
import { MEMORY_FILES, memoryPathOf } from './memory_files.ts'
import { bringOwnMemory } from './memory_owner.ts'
import { MAX_PROMPT_MEMORY_CHARS, sanitizeLocalMemoryContent } from './memory_text.ts'

const INTRODUCTION = [
  'The following content is verified Strivo local memory. Use it when it directly answers the user or provides relevant background.',
  'Do not claim no local record is available when these memory blocks directly answer the question.',
  '',
]
const HEADINGS = { general: 'OPENCODE LOCAL MEMORY', user: 'OPENCODE LOCAL USER MEMORY' }

/** The promise, not its text: of two refreshes the later one must win, or deleted memory could come back. */
let snapshot: Promise<string> | undefined

export const getLocalMemorySystemPromptSnapshot = (): Promise<string> => (snapshot ??= resolveLocalMemorySystemPrompt())

/** For a new chat, and at once when memory is deleted or switched off. */
export const refreshLocalMemorySystemPromptSnapshot = (): Promise<string> =>
  (snapshot = resolveLocalMemorySystemPrompt())

/** Empty while the memory is off. Never fails: what cannot be read is empty. */
async function resolveLocalMemorySystemPrompt(): Promise<string> {
  for (const [place, root] of memoryRootCandidates().entries()) {
    const { enabled } = fieldsOf((await readOpenVidiConfig(root)).memory)
    if (enabled === true && (await bringOwnMemory(root))) return buildSystemText(root)
    if (enabled === false && place === 0) break
  }
  return ''
}

async function buildSystemText(root: string): Promise<string> {
  const read = MEMORY_FILES.map(async (file) => {
    const content = await readFile(memoryPathOf(root, file), 'utf8').catch(() => '')
    const text = sanitizeLocalMemoryContent(content, MAX_PROMPT_MEMORY_CHARS)
    return text ? [`${HEADINGS[file.source]}\n\n${text}`] : []
  })
  const blocks = (await Promise.all(read)).flat()
  const none = 'OPENCODE LOCAL MEMORY\n\nNo existing local memory entries yet.'
  return [...INTRODUCTION, ...(blocks.length ? blocks : [none])].join('\n')
}
