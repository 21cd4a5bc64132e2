import { execFile } from 'node:child_process'
import { chmodSync, existsSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { isLinux } from '../env.ts'
import { writeLog } from './log.ts'

const run = promisify(execFile)
const REQUIRED = ['libc.so.6', 'libm.so.6', 'libdl.so.2', 'libpthread.so.0']
const SYSTEM_FOLDERS = [
  '/usr/lib',
  '/usr/local/lib',
  '/usr/lib/arm-linux-gnueabihf',
  '/usr/lib/aarch64-linux-gnu',
  '/lib',
  '/lib/arm-linux-gnueabihf',
  '/lib/aarch64-linux-gnu',
]

/** What the programs of the `platform` folder need on Linux. Elsewhere there is nothing to do. */
export const LinuxARMEnvironment = {
  /** This process's environment, with the folders in which those programs find their libraries. */
  getEnvironmentForBinary(root: string): NodeJS.ProcessEnv {
    const environment = { ...process.env }
    if (!isLinux) return environment
    const own = ['lib', 'lib/arm', 'lib/arm64'].map((folder) => join(root, folder))
    const known = (environment['LD_LIBRARY_PATH'] ?? '').split(':').filter(Boolean)
    const folders = [
      ...known,
      ...[...SYSTEM_FOLDERS, ...own].filter((path) => !known.includes(path) && existsSync(path)),
    ]
    if (!folders.length) return environment
    environment['LD_LIBRARY_PATH'] = folders.join(':')
    writeLog('default', 'info', `LD_LIBRARY_PATH set to: ${environment['LD_LIBRARY_PATH']}`)
    return environment
  },

  async checkRequiredLibraries(): Promise<{ missing: string[]; present: string[] }> {
    if (!isLinux) return { missing: [], present: [] }
    // A system without that list counts as one without the libraries.
    const { stdout } = await run('ldconfig', ['-p']).catch(() => ({ stdout: '' }))
    return {
      missing: REQUIRED.filter((name) => !stdout.includes(name)),
      present: REQUIRED.filter((name) => stdout.includes(name)),
    }
  },

  async getBinaryDependencies(path: string): Promise<string[]> {
    if (!isLinux || !existsSync(path)) return []
    try {
      const { stdout } = await run('ldd', [path])
      return [...stdout.matchAll(/=> (.+?) \(/g)].map(([, library = '']) => library)
    } catch (error) {
      writeLog('default', 'warn', `Failed to get binary dependencies: ${String(error)}`)
      return []
    }
  },

  fixExecutablePermissions(path: string): boolean {
    if (!isLinux) return true
    if (!existsSync(path)) {
      writeLog('default', 'warn', `Binary not found: ${path}`)
      return false
    }
    try {
      if ((statSync(path).mode & 0o111) === 0) {
        chmodSync(path, 0o755)
        writeLog('default', 'info', `Fixed executable permission for: ${path}`)
      }
      return true
    } catch (error) {
      writeLog('default', 'error', `Failed to fix executable permissions: ${String(error)}`)
      return false
    }
  },
}
