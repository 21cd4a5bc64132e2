import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { assistantLogger } from './common/assistant_logger.ts'
import { AGENT_RUNS_DIR, resolveOpencodeRuntimeRoot } from './common/path/strivo_paths.ts'

/** At the core's start: ends an agent server that a killed core has left, also when the assistant is not used again. */
export async function endAssistantLeftovers(): Promise<void> {
  const runtimeRoot = resolveOpencodeRuntimeRoot()
  // no folder: no server has ever run
  const runs = await readdir(join(runtimeRoot, AGENT_RUNS_DIR)).catch(() => [])
  if (!runs.length) return
  const { endLeftoverServerRuns } = await import('./chat/runtime/server_processes.ts')
  await endLeftoverServerRuns(runtimeRoot, assistantLogger)
}
