/** The desktop program's first process: owns the windows, the core and every message between them. */
import { enableCompileCache } from 'node:module'
import { errorMessage } from '../base/error_message.ts'
import { initLog, logger } from '../base/node/logger.ts'
import { compileCacheFolder } from './program_files.ts'

initLog()
enableCompileCache(compileCacheFolder())
try {
  const { startProgram } = await import('./program.ts')
  await startProgram()
} catch (error) {
  logger.error('Failed create window:', error)
  const { reportExit } = await import('./lifecycle/report_exit.ts')
  await reportExit(errorMessage(error))
  process.exit(1)
}
