import { readFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import type { LocalMemoryList } from '../../../../base/assistant/assistant_settings.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { distinctPaths } from '../common/path/runtime_path_resolver.ts'
import { resolveOpenVidiRoot } from '../common/path/strivo_paths.ts'
import { readOpenVidiConfig } from '../settings/opencode_global_config_service.ts'
import { MEMORY_FILES, memoryPathOf } from './memory_files.ts'
import { bringOwnMemory } from './memory_owner.ts'
import { splitLocalMemoryEntries } from './memory_text.ts'

/** The entries of the first root that has settings or entries, whether the memory is on or off. */
export async function listLocalMemoryEntries(): Promise<LocalMemoryList> {
  for (const root of memoryRootCandidates()) {
    const settings = await readOpenVidiConfig(root)
    if (!(await bringOwnMemory(root))) continue
    const lists = MEMORY_FILES.map(async (file) => {
      const content = await readFile(memoryPathOf(root, file), 'utf8').catch(() => '')
      return splitLocalMemoryEntries(file.source, file.label, content)
    })
    const items = (await Promise.all(lists)).flat()
    if (Object.keys(settings).length || items.length)
      return { enabled: fieldsOf(settings.memory).enabled === true, root, items }
  }
  return { enabled: false, root: resolveOpenVidiRoot(), items: [] }
}

/** The runtime root, then where it lies unless the user has moved the data folder. */
export function memoryRootCandidates(): string[] {
  const { HOME = homedir(), APPDATA } = process.env
  return distinctPaths([
    resolveOpenVidiRoot(),
    process.platform === 'darwin' ? join(HOME, 'Library', 'Application Support', 'strivo', 'vidi') : '',
    process.platform === 'win32' && APPDATA ? join(APPDATA, 'strivo', 'vidi') : '',
  ])
}
