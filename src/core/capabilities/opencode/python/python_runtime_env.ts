/** Tells the agent's commands which Python to use. */
import { dirname, isAbsolute } from 'node:path'
import type { PythonRuntimeStatus } from '../../../../base/assistant/assistant_turn_routes.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { utf8Variables } from './python_command.ts'
import { ensurePythonRuntime, withFolderFirst } from './python_runtime_manager.ts'

/** Never fails: without Python the assistant still works. On Linux the search path serves as it is. */
export async function preparePythonRuntimeEnv(env: NodeJS.ProcessEnv): Promise<void> {
  if (process.platform !== 'win32' && process.platform !== 'darwin') return
  try {
    appendPythonRuntimeEnv(env, await ensurePythonRuntime())
  } catch (error) {
    assistantLogger.warn('[python-runtime] no python for the agent server', error)
  }
}

export function appendPythonRuntimeEnv(
  env: NodeJS.ProcessEnv,
  { pythonExe, pythonCommand }: PythonRuntimeStatus,
): void {
  if (!isAbsolute(pythonExe)) return
  const PATH = withFolderFirst(env.PATH, dirname(pythonExe))
  Object.assign(env, { STRIVO_PYTHON: pythonCommand, PYTHON: pythonExe, ...utf8Variables(env), PATH })
}
