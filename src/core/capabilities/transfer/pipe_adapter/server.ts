/** The transfer server's process. The main process forks it, and waits for its one message, which says where it listens. */
import { join } from 'node:path'
import { appFolders } from '../../../../base/node/app_folders.ts'
import { fileLogSink, setLogSink } from '../../../../base/node/log.ts'
import { eraseStartEnvironment } from '../../../../base/node/start_environment.ts'
import { PIPE_PATH } from '../../../../base/node/transfer_client.ts'
import { LOG_ERR, LOG_INF } from '../../../platform/logging/core_log.ts'
import { startPipeServer } from './pipe_server.ts'

const token = process.env.TRANSFER_TOKEN ?? ''
eraseStartEnvironment(process.pid, (name) => name === 'TRANSFER_TOKEN')
setLogSink(fileLogSink({ default: { file: join(appFolders().cacheRoot, 'log', 'transfer.log') } }))
process.on('uncaughtException', (error) => LOG_ERR('[transfer] uncaught exception', error))
process.on('unhandledRejection', (reason) => LOG_ERR('[transfer] unhandled rejection', reason))
// a main process that was killed must not leave the port taken
process.on('disconnect', () => process.exit(0))

LOG_INF('[transfer] start pipe server')
try {
  const { endpoint } = await startPipeServer(PIPE_PATH(), token)
  if (process.connected) process.send?.(endpoint)
  else process.exit(0)
} catch (error) {
  LOG_ERR('[transfer] cannot listen', error)
  process.exit(1) // the next transfer starts another one
}
