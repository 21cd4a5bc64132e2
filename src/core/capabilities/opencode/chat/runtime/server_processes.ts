/**
 * Ends all processes of one run of the agent server. The agent's commands have process groups of their own, and a pid
 * may belong to a stranger later, so they are known by a random mark that they inherit in their environment. A file
 * per run tells the next core what a killed one has left.
 */
import { type ChildProcess, execFile } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { readFile, readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { limitConcurrency } from '../../../../../base/async.ts'
import type { AssistantLogger } from '../../common/assistant_logger.ts'
import { readJsonFile, writeJsonFile } from '../../common/json_file.ts'
import { AGENT_RUNS_DIR } from '../../common/path/strivo_paths.ts'

export const RUN_MARK_VARIABLE = 'STRIVO_AGENT_RUN'
const OPENCODE_PROCESS_KILL_FALLBACK_MS = 1500
/** A command may start another one while it is being ended. */
const SWEEP_ROUNDS = 5
const PROC_READS_AT_ONCE = 32

const run = promisify(execFile)
const isWindows = process.platform === 'win32'
const ownMarks = new Set<string>()

/** Answers the mark of a new run. It is on disk before a process has it. */
export async function beginServerRun(runtimeRoot: string): Promise<string> {
  const mark = randomUUID()
  ownMarks.add(mark)
  await writeJsonFile(runFile(runtimeRoot, mark), { corePid: process.pid })
  return mark
}

/** Kills whatever still carries the mark. Never fails; a run that could not be ended keeps its file. */
export async function endServerRun(runtimeRoot: string, mark: string, logger: AssistantLogger): Promise<void> {
  try {
    for (let round = 0; round < SWEEP_ROUNDS; round++) {
      const pids = await findMarkedProcesses(mark)
      if (!pids.length) return await rm(runFile(runtimeRoot, mark), { force: true })
      await Promise.all(pids.map((pid) => signalTree(pid, 'SIGKILL', logger)))
    }
  } catch (error) {
    logger.warn('[opencode-chat] processes of the agent server may be left', error)
  } finally {
    ownMarks.delete(mark)
  }
}

/** Ends the runs of cores that are gone. Those of a core that still runs are its own business. */
export async function endLeftoverServerRuns(runtimeRoot: string, logger: AssistantLogger): Promise<void> {
  const names = await readdir(join(runtimeRoot, AGENT_RUNS_DIR)).catch(() => [])
  for (const mark of names.flatMap((name) => /^([\da-f-]{36})\.json$/.exec(name)?.[1] ?? [])) {
    const { corePid } = fieldsOf(await readJsonFile(runFile(runtimeRoot, mark), {}))
    if (ownMarks.has(mark) || (corePid !== process.pid && isAlive(corePid))) continue
    logger.info('[opencode-chat] ending what an earlier core left of its agent server', { corePid })
    await endServerRun(runtimeRoot, mark, logger)
  }
}

/** Asks the child's process group to end, and forces it when it does not. */
export async function killOpencodeProcessTree(child: ChildProcess, logger: AssistantLogger): Promise<void> {
  for (const signal of ['SIGTERM', 'SIGKILL'] as const) {
    if (!child.pid || child.exitCode !== null || child.signalCode !== null) return
    const exit = once(child, 'exit', { signal: AbortSignal.timeout(OPENCODE_PROCESS_KILL_FALLBACK_MS) })
    await Promise.allSettled([exit, signalTree(child.pid, signal, logger)])
  }
}

async function signalTree(pid: number, signal: NodeJS.Signals, logger: AssistantLogger): Promise<void> {
  if (isWindows) return taskkill(pid, logger)
  for (const target of [-pid, pid]) {
    try {
      return void process.kill(target, signal)
    } catch (error) {
      if (fieldsOf(error).code !== 'ESRCH') logger.warn('[opencode-chat] signal failed', { target, signal, error })
    }
  }
}

async function taskkill(pid: number, logger: AssistantLogger): Promise<void> {
  try {
    await run('taskkill', ['/pid', String(pid), '/t', '/f'], { windowsHide: true })
  } catch (error) {
    if (fieldsOf(error).code === 'ENOENT')
      logger.warn('[opencode-chat] taskkill 不可用，无法按进程树关闭 OpenCode 服务')
    else logger.warn('[opencode-chat] taskkill 关闭 OpenCode 服务失败', error)
  }
}

async function findMarkedProcesses(mark: string): Promise<number[]> {
  const variable = `${RUN_MARK_VARIABLE}=${mark}`
  if (isWindows) {
    // Windows does not show environments. The entry has the mark on its command line, and taskkill takes its tree.
    const query = `Get-CimInstance Win32_Process | Where-Object { $_.ProcessId -ne $PID -and $_.CommandLine -like '*${mark}*' } | ForEach-Object ProcessId`
    const { stdout } = await run('powershell', ['-NoProfile', '-Command', query], { windowsHide: true })
    return (stdout.match(/\d+/g) ?? []).map(Number)
  }
  if (process.platform === 'darwin') {
    const { stdout } = await run('ps', ['-axEww', '-o', 'pid=,command='], { maxBuffer: Infinity })
    return stdout.split('\n').flatMap((line) => (line.includes(variable) ? [Number.parseInt(line, 10)] : []))
  }
  const pids: number[] = []
  const running = (await readdir('/proc')).map(Number).filter(Number.isInteger)
  await limitConcurrency(running, PROC_READS_AT_ONCE, async (pid) => {
    // Unreadable means that it has ended, or is another user's.
    const environment = await readFile(`/proc/${pid}/environ`).catch(() => undefined)
    if (environment?.includes(variable)) pids.push(pid)
  })
  return pids
}

function isAlive(pid: unknown): boolean {
  try {
    return typeof pid === 'number' && pid > 0 && process.kill(pid, 0)
  } catch {
    return false // gone, or by now another user's process
  }
}

const runFile = (runtimeRoot: string, mark: string): string => join(runtimeRoot, AGENT_RUNS_DIR, `${mark}.json`)
