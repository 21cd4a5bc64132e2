/** The desktop program's first process: owns the windows, the core and every message between them. */
import { initLog, logger } from '../base/node/logger.ts'
import { startProgram } from './program.ts'

initLog()
try {
  await startProgram()
} catch (error) {
  logger.error('Failed create window:', error)
  console.error(error instanceof Error ? error.message : error)
  process.exit(1)
}
