import type { ChildProcess } from 'node:child_process'

/**
 * Asks a child process to end, and ends it when it has not done so in time. Fulfilled when it is gone. Windows has no
 * signals: there any of them would cut the process off in its last writes, so it is told by the end of its messages.
 */
export async function endChild(child: ChildProcess, limitMs: number, platform = process.platform): Promise<void> {
  if (child.exitCode !== null || child.signalCode !== null || child.pid === undefined) return
  const exited = new Promise((resolve) => child.once('exit', resolve))
  if (platform === 'win32' && child.connected) child.disconnect()
  else child.kill('SIGTERM')
  const late = setTimeout(() => child.kill('SIGKILL'), limitMs)
  await exited
  clearTimeout(late)
}
