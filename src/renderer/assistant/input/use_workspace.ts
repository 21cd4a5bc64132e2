import { onActivated, onDeactivated, ref, shallowRef } from 'vue'
import type { OrvelWorkspaceInfo } from '../../../base/assistant/assistant_turn_routes.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { workspaceOutput } from '../conversation/workspace_output.ts'
import { fetchOrvelWorkspace } from '../opencode_bridge/assistant_service.ts'

/** The folder in which the assistant works, as long as there is one. */
export function useWorkspace() {
  const workspace = shallowRef<OrvelWorkspaceInfo>()
  const isOpening = ref(false)
  let asking: Promise<OrvelWorkspaceInfo> | undefined

  /** Fails with the core's reason when there is none. */
  const resolveWorkspace = (): Promise<OrvelWorkspaceInfo> =>
    (asking ??= fetchOrvelWorkspace()
      .then((answer) => {
        if (!answer.success) throw new Error(answer.error || 'OrvelWorkspace 目录不可用')
        return (workspace.value = answer)
      })
      .catch((error: unknown) => {
        workspace.value = undefined
        throw error
      })
      .finally(() => (asking = undefined)))

  /** Without a workspace its link is missing, which says enough. */
  const refresh = (): Promise<unknown> => resolveWorkspace().catch(() => {})

  async function openWorkspace(): Promise<void> {
    workspaceOutput.dismiss()
    const rootPath = workspace.value?.rootPath.trim()
    if (!rootPath) return DoneMessage.error('OrvelWorkspace 目录不可用')
    isOpening.value = true
    try {
      const problem = await shell.openPath(rootPath)
      if (problem) DoneMessage.error(problem)
    } catch (error) {
      DoneMessage.error(errorMessage(error) || '打开 OrvelWorkspace 失败')
    } finally {
      isOpening.value = false
    }
  }

  const onFocus = () => void refresh()
  onActivated(() => {
    workspaceOutput.loadForUser()
    onFocus()
    addEventListener('focus', onFocus)
  })
  onDeactivated(() => removeEventListener('focus', onFocus))

  return { workspace, isOpening, resolveWorkspace, refresh, openWorkspace }
}
