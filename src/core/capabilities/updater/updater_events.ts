import { type IPCServer, ipcServer } from '../../../base/ipc/ipc_server.ts'
import { once } from '../../../base/once.ts'
import { LOG_INF } from '../../platform/logging/core_log.ts'
import { AppUpdater } from './app_updater.ts'

/** The installer that a user downloads and starts by hand. */
export const registerUpdaterEvents = once((server: IPCServer = ipcServer) => {
  server.on('app_updater', ({ onLine }) => {
    LOG_INF('收到软件更新的通知')
    void AppUpdater.getInstance().doUpdate(onLine)
  })
  server.on('app_install', ({ pkgPath, isWin, onLine }) => {
    LOG_INF('收到安装软件的通知')
    void AppUpdater.getInstance().startUpdateZ(pkgPath, isWin, onLine)
  })
  server.on('app_cancel', () => {
    LOG_INF('收到软件取消下载的通知')
    AppUpdater.getInstance().cancelDown()
  })
})
