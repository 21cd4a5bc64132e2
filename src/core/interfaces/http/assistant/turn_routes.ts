/*
 * Serves what a turn needs around it: the workspace, the stored commands and the Python runtime.
 * Commands marked hidden are left out of the list. The two Python routes turn a failure into an
 * answer with `success: false`, through `refusal`.
 */
import { errorMessage } from '../../../../base/error_message.ts'
import {
  listLocalCommandPrompts,
  saveLocalCommandPrompt,
} from '../../../capabilities/opencode/chat/commands/command_files.ts'
import {
  ensurePythonRuntime,
  getPythonRuntimeStatus,
} from '../../../capabilities/opencode/python/python_runtime_manager.ts'
import { getOrvelWorkspaceView } from '../../../capabilities/opencode/workspace/orvel_workspace.ts'
import type { AssistantHandlers } from './assistant_handler.ts'

/**
 * `allowInstall` is true unless the body says exactly `false`. A runtime that is found unavailable
 * is also a failure, but keeps its `status` in the answer.
 */
export const TURN_ROUTES = {
  'GET /orvel-workspace': getOrvelWorkspaceView,
  'GET /commands': async () => ({
    success: true,
    commands: (await listLocalCommandPrompts()).filter(({ hidden }) => !hidden),
  }),
  'POST /commands': ({ body }) => saveLocalCommandPrompt(body),
  'GET /runtime/python/status': () =>
    getPythonRuntimeStatus().then(
      (status) => ({ success: true, status }) as const,
      refusal('获取 Python 运行时状态失败'),
    ),
  'POST /runtime/python/ensure': ({ body }) =>
    ensurePythonRuntime({ allowInstall: body.allowInstall !== false }).then(
      (status) =>
        status.available
          ? ({ success: true, status } as const)
          : ({
              success: false,
              status,
              error: status.error ?? 'Python 运行时不可用，请先安装或配置系统 Python',
            } as const),
      refusal('准备 Python 运行时失败'),
    ),
} satisfies Partial<AssistantHandlers>

/**
 * Builds the rejection handler for `then`. The message is cut to 400 characters, and `fallback` is
 * used only when it is empty.
 */
function refusal(fallback: string) {
  return (error: unknown) => ({ success: false, error: errorMessage(error).slice(0, 400) || fallback }) as const
}
