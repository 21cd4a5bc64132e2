import { type IPCServer, ipcServer } from '../../../base/ipc/ipc_server.ts'
import { once } from '../../../base/once.ts'
import { shutdownMentraVidiRuntime } from '../../capabilities/opencode/assistant_stop.ts'
import { LOG_WRN } from '../../platform/logging/core_log.ts'

/** The user has switched the assistant off: whatever of it runs ends. */
export const registerMentraVidiEvents = once((server: IPCServer = ipcServer) => {
  server.on('mentra_vidi_stop_runtime', ({ reason }) => {
    stopWechatRuntime().catch((error: unknown) => LOG_WRN('[opencode-bridge] the wechat bridge runs on', error))
    void shutdownMentraVidiRuntime(reason)
  })
})

const stopWechatRuntime = async (): Promise<void> =>
  (await import('../../capabilities/wechat/remote_control_service.ts')).stopWechatWithAssistant()
