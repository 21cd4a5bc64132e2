import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { shutdownMentraVidiRuntime } from '../../capabilities/opencode/assistant_stop.ts'

let isRegistered = false

/** The user has switched the assistant off: whatever of it runs ends. */
export function registerMentraVidiEvents(server = ipcServer): void {
  if (isRegistered) return
  isRegistered = true
  server.on('mentra_vidi_stop_runtime', ({ reason }) => void shutdownMentraVidiRuntime(reason))
}
