import { type IPCServer, ipcServer } from '../../../../base/ipc/ipc_server.ts'
import { once } from '../../../../base/once.ts'
import { FileDownloadManager, FileUploadManager } from './transfer_managers.ts'

/** The transfers that the core runs for pages: the cloud drive's, the avatar, the feedback's log. */
export const registerTransferEvents = once((server: IPCServer = ipcServer) => {
  const fileDownloadManager = new FileDownloadManager((notice) => server.send('download_progress', notice))
  const fileuploadManager = new FileUploadManager((notice) => server.send('upload_progress', notice))
  server.on('download_file', (request) => void fileDownloadManager.addTask(request))
  server.on('download_cancel', ({ taskId }) => fileDownloadManager.cancel(taskId))
  server.on('upload_file', (request) => void fileuploadManager.addTask(request))
  server.on('upload_cancel', ({ taskId }) => fileuploadManager.cancel(taskId))
})
