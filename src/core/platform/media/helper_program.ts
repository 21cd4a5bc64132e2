/** Programs that do for the core what no library does: they come with the installation, or the system has them. */
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { FileUtils } from '../../../base/node/file_utils.ts'
import { LinuxARMEnvironment } from '../../../base/node/linux_arm_environment.ts'
import { LOG_ERR, LOG_INF } from '../logging/core_log.ts'
import { UserContext } from '../runtime/user_context.ts'

type HelperProgram = 'mobitool' | 'opus_mp3_tool'

const isArm = process.platform === 'linux' && process.arch.startsWith('arm')

/** The program's path; one that is nowhere is named in the log and in the failure. */
export function findHelperProgram(name: HelperProgram, root = UserContext.getInstance().ctxPath): string {
  const own = join(root, 'platform', folderOfSystem(), process.platform === 'win32' ? `${name}.exe` : name)
  const others = (process.env['PATH'] ?? '').split(delimiter).filter(Boolean)
  return existingProgram([own, ...others.map((folder) => join(folder, name))].find(existsSync) ?? own)
}

export function existingProgram(path: string): string {
  if (existsSync(path)) return path
  LOG_ERR('[helper_program] Binary file not found:', path)
  throw new Error(`Binary file not found: ${path}`)
}

function folderOfSystem(): string {
  if (process.platform === 'darwin') return 'mac'
  if (process.platform === 'linux') return isArm ? 'linux_arm' : 'linux'
  return 'win'
}

interface HelperOutput {
  readonly onOutput?: (text: string) => void
  readonly onErrorOutput?: (text: string) => void
  /** Ends the program, which counts as its failure. */
  readonly signal?: AbortSignal
}

/** Fulfilled when the program ends well. It is started directly, so no argument is read by a command shell. */
export async function runHelperProgram(
  name: HelperProgram,
  path: string,
  args: readonly string[],
  { onOutput, onErrorOutput, signal }: HelperOutput,
): Promise<void> {
  await FileUtils.ensureExecutable(path)
  LOG_INF(`[${name}] starts`, path, process.platform, process.arch)
  const env = isArm ? LinuxARMEnvironment.getEnvironmentForBinary(UserContext.getInstance().ctxPath) : process.env
  const { promise, resolve, reject } = Promise.withResolvers<void>()
  const child = spawn(path, args, { stdio: ['ignore', 'pipe', 'pipe'], env, ...(signal && { signal }) })
  child.stdout.setEncoding('utf8').on('data', (text: string) => {
    LOG_INF(`[${name}]`, text)
    onOutput?.(text)
  })
  child.stderr.setEncoding('utf8').on('data', (text: string) => {
    if (onErrorOutput) onErrorOutput(text)
    else LOG_ERR(`[${name}]`, text)
  })
  child.once('error', reject)
  child.once('close', (code) => {
    if (code === 0) resolve()
    else reject(new Error(`${name} process exited with code ${code}`))
  })
  return promise
}
