/** Finds a Python for skills and document reading, and installs the program's own when there is none. */
import { renameWhenFree } from '../../../../base/node/whole_file.ts'
import { existsSync } from 'node:fs'
import { mkdir, rm } from 'node:fs/promises'
import { delimiter, dirname, isAbsolute } from 'node:path'
import type { PythonRuntimeStatus } from '../../../../base/assistant/assistant_turn_routes.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { trimText } from '../common/text_utils.ts'
import { type RunCommand, runPythonCommand } from './python_command.ts'
import { PYTHON_PACKAGE_REQUIREMENTS, findMissingModules, installMissingPythonPackages } from './python_packages.ts'
import { type PythonHost, locatePython } from './python_runtime_config.ts'

export const NO_PYTHON_MESSAGE = '未找到可用的 Python 运行时'
const VERSION_PROBE_TIMEOUT_MS = 5000
const UNPACK_TIMEOUT_MS = 600_000

export class PythonRuntimeManager {
  private readonly host: PythonHost
  private readonly env: NodeJS.ProcessEnv
  private readonly run: RunCommand
  /** By interpreter: its packages are looked after once in the life of the core, whatever the outcome. */
  private readonly packageSteps = new Map<string, Promise<PythonRuntimeStatus>>()
  private installation?: Promise<void>

  constructor(options: PythonHost & { env?: NodeJS.ProcessEnv; execCommand?: RunCommand } = {}) {
    this.host = options
    this.env = options.env ?? process.env
    this.run = options.execCommand ?? runPythonCommand
  }

  /** The first interpreter that answers; one of the computer comes before the program's own. */
  async resolveStatus(): Promise<PythonRuntimeStatus> {
    const { candidates, platformKey, managedDir, archivePath } = locatePython(this.host)
    const common = { platformKey, managedDir, archivePath, installable: archivePath !== '' }
    for (const candidate of candidates) {
      const { pythonExe, pythonArgs } = candidate
      const { ok, stdout, stderr } = await this.run(pythonExe, [...pythonArgs, '--version'], VERSION_PROBE_TIMEOUT_MS)
      const version = ok && trimText(stdout || stderr, 200)
      const pythonCommand = [pythonExe, ...pythonArgs].join(' ')
      if (version) return { available: true, ...candidate, pythonCommand, version, ...common }
    }
    const nothing = { pythonDir: '', pythonExe: '', pythonArgs: [], pythonCommand: '', version: '' }
    return { available: false, source: 'unavailable', ...nothing, ...common, error: NO_PYTHON_MESSAGE }
  }

  /** Fails only when the installation of the program's own Python does. */
  async ensureAvailable({ allowInstall = true } = {}): Promise<PythonRuntimeStatus> {
    let status = await this.resolveStatus()
    if (!status.available && allowInstall && status.installable) {
      await (this.installation ??= this.installManagedRuntime().finally(() => (this.installation = undefined)))
      status = await this.resolveStatus()
    }
    this.setupEnvironment(status)
    if (!allowInstall || !status.source.startsWith('system-')) return status
    const step = this.packageSteps.get(status.pythonCommand) ?? this.ensureDocumentDependencies(status)
    this.packageSteps.set(status.pythonCommand, step)
    return step
  }

  /** Unpacks beside the folder and then swaps, so that a failure leaves the former interpreter. */
  private async installManagedRuntime(): Promise<void> {
    const { archivePath, managedDir, unzipPrograms } = locatePython(this.host)
    if (!archivePath) throw new Error('未找到可安装的 Python 运行时归档')
    const [fresh, former] = [`${managedDir}.new`, `${managedDir}.old`]
    const remove = (folder: string) => rm(folder, { recursive: true, force: true })
    let failure = '解压 Python 运行时失败'
    // Not our own unpacker, which leaves out links: `bin/python3` is one.
    for (const program of unzipPrograms) {
      await Promise.all([remove(fresh), remove(former)])
      await mkdir(fresh, { recursive: true })
      const { ok, stdout, stderr } = await this.run(program, ['-q', archivePath, '-d', fresh], UNPACK_TIMEOUT_MS)
      if (ok) {
        if (existsSync(managedDir)) await renameWhenFree(managedDir, former)
        await renameWhenFree(fresh, managedDir)
        return remove(former)
      }
      failure = trimText(stderr || stdout, 500) || failure
    }
    await remove(fresh)
    throw new Error(failure)
  }

  private async ensureDocumentDependencies(status: PythonRuntimeStatus): Promise<PythonRuntimeStatus> {
    const missing = await findMissingModules(status, Object.keys(PYTHON_PACKAGE_REQUIREMENTS), this.run)
    if (!missing.length) return status
    const { missingModules, failure } = await installMissingPythonPackages(status, missing, this.run)
    if (!missingModules.length) return status
    const error = failure
      ? `Python 文档解析依赖自动安装失败：${failure}`
      : `Python 文档解析依赖安装后仍缺少：${missingModules.join(', ')}`
    return { ...status, missingModules, error }
  }

  /** Puts the interpreter in front of the PATH that the core's child processes get. */
  private setupEnvironment({ pythonExe, source, version }: PythonRuntimeStatus): void {
    if (!isAbsolute(pythonExe)) return
    this.env.PATH = withFolderFirst(this.env.PATH, dirname(pythonExe))
    assistantLogger.info('[python-runtime] using python runtime', { source, pythonExe, version })
  }
}

export const withFolderFirst = (searchPath: string | undefined, folder: string): string =>
  [folder, ...(searchPath ?? '').split(delimiter).filter((other) => other && other !== folder)].join(delimiter)

const pythonRuntimeManager = new PythonRuntimeManager()

export const getPythonRuntimeStatus = () => pythonRuntimeManager.resolveStatus()
export const ensurePythonRuntime = (options?: { allowInstall?: boolean }) =>
  pythonRuntimeManager.ensureAvailable(options)
