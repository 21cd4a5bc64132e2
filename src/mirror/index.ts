/** The mirror engine's process. The main process forks it when the mirror window opens, and ends it with the window. */
import { join } from 'node:path'
import type { MirrorCommand, MirrorEvent } from '../base/mirror.ts'
import { appFolders } from '../base/node/app_folders.ts'
import { fileLogSink, setLogSink } from '../base/node/log.ts'
import { logger } from '../base/node/logger.ts'
import { MirrorEngine } from './mirror_engine.ts'

setLogSink(fileLogSink({ default: { file: join(appFolders().cacheRoot, 'log', 'mirror.log') } }))
process.on('uncaughtException', (error) => logger.error('[mirror] uncaught exception', error))
process.on('unhandledRejection', (reason) => logger.error('[mirror] unhandled rejection', reason))

const { STRIVO_USB_FOLDER = '', STRIVO_MIRROR_HOST } = process.env
const engine = new MirrorEngine({
  usbFolder: STRIVO_USB_FOLDER,
  ...(STRIVO_MIRROR_HOST && { host: STRIVO_MIRROR_HOST, broadcast: STRIVO_MIRROR_HOST }),
})
let isEnding = false
const tell = (event: MirrorEvent) => {
  if (process.connected) process.send?.(event)
}
engine.on('event', tell)
process.on('message', (command: MirrorCommand) => {
  if (command.kind === 'touch') engine.touch(command)
  else void engine.close()
})
// a main process that was killed has no window any more either
process.on('disconnect', end)
process.on('SIGTERM', end)
await engine.start()

function end(): void {
  if (isEnding) return
  isEnding = true
  engine.stop().then(
    () => process.exit(0),
    (error: unknown) => {
      logger.error('[mirror] the end was not in order', error)
      process.exit(1)
    },
  )
}
