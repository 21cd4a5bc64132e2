/** Programs that do for the core what no library does: they come with the installation, or the system has them. */
import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { FileUtils } from '../../../base/node/file_utils.ts'
import { LinuxARMEnvironment } from '../../../base/node/linux_arm_environment.ts'
import { LOG_ERR, LOG_INF } from '../logging/core_log.ts'
import { UserContext } from '../runtime/user_context.ts'

type HelperProgram = 'mobitool' | 'opus_mp3_tool' | 'ffmpeg'

const isArm = process.platform === 'linux' && process.arch.startsWith('arm')

/** The program's path; one that is nowhere is named in the log and in the failure. */
export function findHelperProgram(name: HelperProgram): string {
  return existingProgram(locateHelperProgram(name) ?? ownPath(name))
}

/** Undefined when neither the installation nor the system has it. */
export function locateHelperProgram(name: HelperProgram): string | undefined {
  const others = (process.env['PATH'] ?? '').split(delimiter).filter(Boolean)
  return [ownPath(name), ...others.map((folder) => join(folder, fileName(name)))].find(existsSync)
}

const ownPath = (name: HelperProgram): string =>
  join(UserContext.getInstance().ctxPath, 'platform', folderOfSystem(), fileName(name))

const fileName = (name: HelperProgram): string => (process.platform === 'win32' ? `${name}.exe` : name)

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
  const child = spawn(path, args, {
    stdio: ['ignore', 'pipe', 'pipe'],
    env,
    windowsHide: true,
    ...(signal && { signal }),
  })
  child.stdout.setEncoding('utf8').on('data', (text: string) => {
    LOG_INF(`[${name}]`, text)
    onOutput?.(text)
  })
  child.stderr.setEncoding('utf8').on('data', (text: string) => {
    if (onErrorOutput) onErrorOutput(text)
    else LOG_ERR(`[${name}]`, text)
  })
  return endOf(name, child)
}

/** Fulfilled when the program ends well. */
export function endOf(name: HelperProgram, child: ChildProcess): Promise<void> {
  const { promise, resolve, reject } = Promise.withResolvers<void>()
  child.once('error', reject)
  child.once('close', (code) => {
    if (code === 0) resolve()
    else reject(new Error(`${name} process exited with code ${code}`))
  })
  return promise
}
