/** Runs one program without a shell, for a limited time. */
import { type ChildProcess, spawn } from 'node:child_process'
import { onAssistantStop } from '../assistant_stop.ts'
import { killOpencodeProcessTree } from '../chat/runtime/server_processes.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { trimText } from '../common/text_utils.ts'

export interface CommandResult {
  readonly ok: boolean
  readonly stdout: string
  readonly stderr: string
}

export type RunCommand = (command: string, args: readonly string[], timeoutMs: number) => Promise<CommandResult>

const running = new Set<ChildProcess>()
onAssistantStop(async () => {
  await Promise.all([...running].map(killTree))
})

/** Never fails. At the time limit the program and whatever it has started are killed. */
export const runPythonCommand: RunCommand = (command, args, timeoutMs) =>
  new Promise((resolve) => {
    const child = spawn(command, args, {
      env: { ...process.env, ...utf8Variables(process.env) },
      stdio: ['ignore', 'pipe', 'pipe'],
      windowsHide: true,
      // A process group of its own, so that the kill reaches its children.
      detached: process.platform !== 'win32',
    })
    running.add(child)
    let [stdout, stderr] = ['', '']
    child.stdout.setEncoding('utf8').on('data', (text: string) => (stdout += text))
    child.stderr.setEncoding('utf8').on('data', (text: string) => (stderr += text))
    const finish = (result: CommandResult) => {
      clearTimeout(timer)
      running.delete(child)
      resolve(result)
    }
    const timer = setTimeout(() => {
      void killTree(child)
      finish({ ok: false, stdout, stderr: stderr || `timeout after ${timeoutMs}ms` })
    }, timeoutMs)
    child.on('error', (error) => finish({ ok: false, stdout, stderr: trimText(error.message, 400) || stderr }))
    child.on('close', (code) => finish({ ok: code === 0, stdout, stderr }))
  })

export const utf8Variables = (env: NodeJS.ProcessEnv) => ({
  PYTHONUTF8: env.PYTHONUTF8 || '1',
  PYTHONIOENCODING: env.PYTHONIOENCODING || 'utf-8',
})

async function killTree(child: ChildProcess): Promise<void> {
  if (process.platform === 'win32') return killOpencodeProcessTree(child, assistantLogger)
  try {
    if (child.pid) process.kill(-child.pid, 'SIGKILL')
  } catch {
    // The whole group has ended meanwhile.
  }
}
