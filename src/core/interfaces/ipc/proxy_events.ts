import { type IPCServer, ipcServer } from '../../../base/ipc/ipc_server.ts'
import { once } from '../../../base/once.ts'
import { initProxyInfo } from '../../platform/runtime/proxy_context.ts'

/** The user has changed the proxy: the next cloud call uses the new one. */
export const registerProxyEvents = once((server: IPCServer = ipcServer) => {
  server.on('update_proxy', initProxyInfo)
})
