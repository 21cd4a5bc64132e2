import { ipcServer } from '../../../base/ipc/ipc_server.ts'
import { initProxyInfo } from '../../platform/runtime/proxy_context.ts'

let isRegistered = false

/** The user has changed the proxy: the next cloud call uses the new one. */
export function registerProxyEvents(server = ipcServer): void {
  if (isRegistered) return
  isRegistered = true
  server.on('update_proxy', initProxyInfo)
}
