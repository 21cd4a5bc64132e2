/** The memory as system text. Turns carry a snapshot of it, so that an open chat's system text stays the same. */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { fieldsOf } from '../../../../base/is_record.ts'
import { readJsonFile } from '../common/json_file.ts'
import { VIREDUVU_CONFIG_FILE } from '../settings/opencode_global_config_service.ts'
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

const SWITCHED_OFF =
  '本地记忆目前是关闭的：你不知道用户以前要求记住的内容，这次说的话以后也不会知道。只有当用户明确要求你记住某事时，才调用 memory 工具，它会先问用户是否开启记忆；工具没有成功，就不得说“记住了”，而要说明没有记住，并告诉用户可以在“更多 → 记忆管理”中开启。'

/** While the memory is off, the text says so. Never fails: what cannot be read is empty. */
async function resolveLocalMemorySystemPrompt(): Promise<string> {
  for (const [place, root] of memoryRootCandidates().entries()) {
    const { enabled } = fieldsOf(fieldsOf(await readJsonFile(join(root, VIREDUVU_CONFIG_FILE), undefined)).memory)
    if (enabled === true && (await bringOwnMemory(root))) return buildSystemText(root)
    if (enabled === false && place === 0) break
  }
  return SWITCHED_OFF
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
