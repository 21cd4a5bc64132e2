/** Where a Python interpreter may lie. Only on Windows and macOS does the program bring one of its own. */
import { existsSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, isAbsolute, join } from 'node:path'
import type { PythonRuntimeSource } from '../../../../base/assistant/assistant_turn_routes.ts'
import {
  collectRuntimeRootCandidates,
  distinctPaths,
  resolveRuntimeResourcesPath,
} from '../common/path/runtime_path_resolver.ts'
import { STRIVO_SKILL_HOME_DIR, resolveHomeDir } from '../common/path/strivo_paths.ts'

const PYTHON_RUNTIME_DIR = 'python-runtime'
const PLATFORM_RESOURCE_DIR = 'platform'
const PYTHON_RESOURCE_DIR = 'python'
const PYTHON_ARCHIVE_RESOURCE_DIR = 'python-runtime-archives'
const PLATFORM_DIRS: Readonly<Record<string, string>> = { win32: 'win', darwin: 'mac' }
const MAC_INTERPRETERS = [
  '/opt/homebrew/bin/python3',
  '/usr/local/bin/python3',
  '/Library/Frameworks/Python.framework/Versions/Current/bin/python3',
  '/usr/bin/python3',
]

export interface PythonHost {
  readonly platform?: string
  readonly arch?: string
  readonly homeDir?: string
  readonly resourcesPath?: string
}

interface PythonCandidate {
  readonly source: PythonRuntimeSource
  readonly pythonDir: string
  readonly pythonExe: string
  readonly pythonArgs: readonly string[]
}

/** Candidates in the order in which they are tried; paths that do not exist are left out. */
export function locatePython(host: PythonHost) {
  const { platform = process.platform, arch = process.arch, resourcesPath = resolveRuntimeResourcesPath() } = host
  const platformKey = `${platform}-${arch}`
  const home = host.homeDir || process.env.STRIVO_PYTHON_RUNTIME_HOME || resolveHomeDir() || tmpdir()
  const managedDir = join(home, STRIVO_SKILL_HOME_DIR, PYTHON_RUNTIME_DIR, platformKey)
  const platformDir = PLATFORM_DIRS[platform]
  const keys = platform === 'darwin' ? [platformKey, 'darwin-universal'] : [platformKey]
  const packaged = distinctPaths(resourcesPath ? [dirname(resourcesPath), resourcesPath] : [])
  const development = collectRuntimeRootCandidates().filter((root) => !packaged.includes(root))
  const below = (roots: readonly string[], folder: string) =>
    platformDir
      ? roots.flatMap((root) => keys.map((key) => join(root, PLATFORM_RESOURCE_DIR, platformDir, folder, key)))
      : []
  const inFolder = (source: PythonRuntimeSource) => (pythonDir: string) => {
    const pythonExe = join(pythonDir, platform === 'win32' ? 'python.exe' : 'bin/python3')
    return { source, pythonDir, pythonExe, pythonArgs: [] }
  }
  const candidates: PythonCandidate[] = [
    ...(platform === 'win32' ? [ofSystem('system-py', 'py', '-3')] : []),
    ...(platform === 'darwin' ? MAC_INTERPRETERS.map((path) => ofSystem('system-python3', path)) : []),
    ofSystem('system-python3', 'python3'),
    ofSystem('system-python', 'python'),
    ...(platformDir ? [managedDir] : []).map(inFolder('managed')),
    ...below(packaged, PYTHON_RESOURCE_DIR).map(inFolder('bundled')),
    ...below(development, PYTHON_RESOURCE_DIR).map(inFolder('bundled-dev')),
  ]
  const archives = below([...packaged, ...development], PYTHON_ARCHIVE_RESOURCE_DIR).map((path) => `${path}.zip`)
  return {
    platformKey,
    managedDir,
    archivePath: archives.find((path) => existsSync(path)) ?? '',
    candidates: candidates.filter(({ pythonExe }) => !isAbsolute(pythonExe) || existsSync(pythonExe)),
    unzipPrograms: [
      ...[...development, ...packaged]
        .map((root) => join(root, PLATFORM_RESOURCE_DIR, 'win', 'unzip.exe'))
        .filter((path) => existsSync(path)),
      'unzip',
    ],
  }
}

const ofSystem = (source: PythonRuntimeSource, pythonExe: string, ...pythonArgs: string[]): PythonCandidate => ({
  source,
  pythonDir: '',
  pythonExe,
  pythonArgs,
})
