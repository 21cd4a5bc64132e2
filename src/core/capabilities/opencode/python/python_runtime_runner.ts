import type { PythonRuntimeStatus } from '../../../../base/assistant/assistant_turn_routes.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { trimText } from '../common/text_utils.ts'
import { type CommandResult, runPythonCommand } from './python_command.ts'
import { NO_PYTHON_MESSAGE, ensurePythonRuntime } from './python_runtime_manager.ts'

const DEFAULT_TIMEOUT_MS = 20_000

type ScriptResult = CommandResult &
  (
    | { readonly unavailable: false; readonly runtimeStatus: PythonRuntimeStatus }
    | { readonly unavailable: true; readonly error: string }
  )

/** Never fails. */
export async function runPythonScript(
  code: string,
  { timeoutMs = 0, allowInstall = true }: { timeoutMs?: number; allowInstall?: boolean } = {},
): Promise<ScriptResult> {
  const unavailable = (error: string) => ({ ok: false, stdout: '', stderr: error, error, unavailable: true }) as const
  try {
    const runtimeStatus = await ensurePythonRuntime({ allowInstall })
    const { available, pythonExe, pythonArgs } = runtimeStatus
    if (!available) return unavailable(NO_PYTHON_MESSAGE)
    const limit = timeoutMs > 0 ? timeoutMs : DEFAULT_TIMEOUT_MS
    const result = await runPythonCommand(pythonExe, [...pythonArgs, '-c', code], limit)
    return { ...result, runtimeStatus, unavailable: false }
  } catch (error) {
    return unavailable(trimText(errorMessage(error), 400) || 'Python 运行时准备失败')
  }
}
