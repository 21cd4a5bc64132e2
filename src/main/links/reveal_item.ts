import { spawn } from 'node:child_process'
import { isMac } from '../../base/env.ts'
import { logger } from '../../base/node/logger.ts'
import { showInFolder } from '../shell/links.ts'

const REVEAL_SCRIPT = `on run argv
  set theFile to POSIX file (item 1 of argv) as alias
  tell application "Finder"
    reveal theFile
    activate
  end tell
end run`

/** Shows a file in the system's file manager. Nobody waits for it. */
export function revealItem(path: string): void {
  if (isMac) revealItemInFinder(path)
  else setImmediate(() => show(path))
}

function revealItemInFinder(path: string): void {
  const runner = spawn('osascript', ['-e', REVEAL_SCRIPT, path], { detached: true, stdio: 'ignore' })
  runner.once('error', () => show(path))
  runner.once('exit', (code) => {
    if (code) show(path)
  })
  runner.unref()
}

function show(path: string): void {
  showInFolder(path).catch((error: unknown) => logger.error('[window] a file could not be shown', error))
}
