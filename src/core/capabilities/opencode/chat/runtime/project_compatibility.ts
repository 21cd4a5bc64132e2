import { existsSync } from 'node:fs'
import { cp, mkdir, symlink } from 'node:fs/promises'
import { join } from 'node:path'
import type { AssistantLogger } from '../../common/assistant_logger.ts'

const PROJECT_OPENCODE_COMPAT_SOURCE_DIR = '.strivo'
export const PROJECT_OPENCODE_COMPAT_RUNTIME_DIR = '.opencode'
const PROJECT_OPENCODE_COMPAT_DIR_MAPPINGS = { commands: 'commands', plugins: 'plugins', agents: 'agents' }

/** Shows the working folder's commands, plug-ins and agents to the server under the name it knows. Never fails. */
export async function prepareProjectCompatibility(cwd: string, logger: AssistantLogger): Promise<void> {
  const runtimeDir = join(cwd, PROJECT_OPENCODE_COMPAT_RUNTIME_DIR)
  for (const [from, to] of Object.entries(PROJECT_OPENCODE_COMPAT_DIR_MAPPINGS)) {
    const source = join(cwd, PROJECT_OPENCODE_COMPAT_SOURCE_DIR, from)
    const target = join(runtimeDir, to)
    if (!existsSync(source) || existsSync(target)) continue
    try {
      await mkdir(runtimeDir, { recursive: true })
      await symlink(source, target, 'junction').catch(() => cp(source, target, { recursive: true, force: true }))
    } catch (error) {
      logger.warn('[opencode-chat] project folder not mirrored', { source, target, error })
    }
  }
}
