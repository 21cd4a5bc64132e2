import type { ChildProcess } from 'node:child_process'

/** Asks a child process to end, and ends it when it has not done so in time. Fulfilled when it is gone. */
export async function endChild(child: ChildProcess, limitMs: number): Promise<void> {
  if (child.exitCode !== null || child.signalCode !== null || child.pid === undefined) return
  const exited = new Promise((resolve) => child.once('exit', resolve))
  child.kill('SIGTERM')
  const late = setTimeout(() => child.kill('SIGKILL'), limitMs)
  await exited
  clearTimeout(late)
}
